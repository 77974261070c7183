const LEAST = 10

/** Calls `pinched` after a pinch, with true when the fingers moved apart. */
export function usePinch(pinched: (isSpread: boolean) => void) {
  const fingers = new Map<number, PointerEvent>()
  let start = 0
  let latest = 0

  function distance() {
    const [one, other] = [...fingers.values()]
    return Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY)
  }
  function lift({ pointerId }: PointerEvent) {
    if (fingers.size === 2 && Math.abs(latest - start) > LEAST) pinched(latest > start)
    fingers.delete(pointerId)
  }
  return {
    pointerdown(event: PointerEvent) {
      if (event.pointerType !== 'touch') return
      fingers.set(event.pointerId, event)
      if (fingers.size === 2) start = latest = distance()
    },
    pointermove(event: PointerEvent) {
      if (!fingers.has(event.pointerId)) return
      fingers.set(event.pointerId, event)
      if (fingers.size === 2) latest = distance()
    },
    pointerup: lift,
    pointercancel: lift,
  }
}
