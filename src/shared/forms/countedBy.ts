import { numberOf } from '@/core/texts/numberOf'

interface Steps { min?: string | number, max?: string | number, step?: string | number }

/** The number to which an arrow key leads, as in a browser's own number field. Undefined for other keys. */
export function countedBy(event: KeyboardEvent, typed: string, { max = Infinity, min = -Infinity, step = 1 }: Steps): number | undefined {
  const by = { ArrowUp: 1, ArrowDown: -1 }[event.key]
  if (!by) return
  event.preventDefault()
  const counted = Number(((numberOf(typed) ?? 0) + by * Number(step)).toFixed(9))
  return Math.min(Number(max), Math.max(Number(min), counted))
}
