import { onScopeDispose, ref } from 'vue'

export type Direction = 'left' | 'right'

/** Pixels after which a movement counts as a swipe; one that is noticed later than the second starts none. */
const START = { from: 10, to: 50 }
const PIXELS_PER_PERCENT = 5
const COMPLETE = 35
const SETTLE = 500

interface Pan {
  allows(direction: Direction, event: PointerEvent): boolean
  /** False comes a little after the end. */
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
    // Where the row can't go, an unsteady hand still presses it.
    if (!allows(way, event)) return
    // The row goes on following outside itself, and what lies under the finger at the end is not clicked.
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

  /** Another finger on the row may come and go. */
  const isOwn = ({ pointerId }: PointerEvent) => pointerId === start?.pointerId
  const letGo = (event: PointerEvent) => isOwn(event) ? end() : undefined

  // A row that goes away under the finger hears no more of it.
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
    // A press that is let go elsewhere is none.
    pointerleave: letGo,
    dragstart: (event: DragEvent) => event.preventDefault(),
  }
}
