import { onScopeDispose, ref } from 'vue'

export type Direction = 'left' | 'right'

/** In pixels: a swipe starts after `from`. If the first movement is already longer than `to`, the row stays in place. */
const START = { from: 10, to: 50 }
const PIXELS_PER_PERCENT = 5
const COMPLETE = 35
const SETTLE = 500

interface Pan {
  allows(direction: Direction, event: PointerEvent): boolean
  /** `isMoving` turns false a little after the end of the swipe. */
  changed(isMoving: boolean): void
  completed(direction: Direction): void
}

/** Follows a finger sideways. `offset` is how far the row goes with it, in percent of its width. */
export function usePan({ allows, changed, completed }: Pan) {
  const direction = ref<Direction>()
  const offset = ref(0)
  let start: PointerEvent | undefined
  let isMoving = false

  function begin(event: PointerEvent, moved: number) {
    isMoving = true
    changed(true)
    const way = moved < 0 ? 'left' : 'right'
    // Without an action in this direction, don't capture the pointer, so that an unsteady tap still presses the row.
    if (!allows(way, event)) return
    // Capture the pointer, so that the row follows the finger beyond its edges, and lifting the finger clicks nothing.
    const row = event.currentTarget as HTMLElement
    row.setPointerCapture(event.pointerId)
    if (Math.abs(moved) <= START.to) direction.value = way
  }

  function end() {
    if (isMoving) setTimeout(changed, SETTLE, false)
    const result = offset.value >= COMPLETE ? direction.value : undefined
    start = direction.value = undefined
    isMoving = false
    offset.value = 0
    return result
  }

  /** Other fingers on the row are ignored. */
  const isOwn = ({ pointerId }: PointerEvent) => pointerId === start?.pointerId
  const letGo = (event: PointerEvent) => isOwn(event) ? end() : undefined

  // A row that is removed under the finger gets no further events, so end the swipe here.
  onScopeDispose(end)
  return {
    direction,
    offset,
    pointerdown(event: PointerEvent) { if (event.isPrimary && event.button === 0) start = event },
    pointermove(event: PointerEvent) {
      if (!start || !isOwn(event)) return
      const moved = event.clientX - start.clientX
      if (!isMoving) {
        if (Math.abs(moved) < Math.max(START.from, Math.abs(event.clientY - start.clientY))) return
        begin(event, moved)
      }
      if (direction.value) offset.value = Math.max(0, direction.value === 'left' ? -moved : moved) / PIXELS_PER_PERCENT
    },
    pointerup(event: PointerEvent) {
      const way = letGo(event)
      if (way) completed(way)
    },
    pointercancel: letGo,
    pointerleave: letGo,
    dragstart: (event: DragEvent) => event.preventDefault(),
  }
}
