import { nextTick, watch } from 'vue'
import type { ShallowRef } from 'vue'
import { lead } from '@/core/keepFocus'
import type { EndlessList } from '@/core/loading/endlessList'

/**
 * "Try Again" and "View more" disappear when pressed, and their place beside the list gets
 * the focus. From there it moves to the first new row, unless the member has moved it.
 */
export function goOnAtNewRows(list: () => EndlessList<unknown> | undefined, ...places: Readonly<ShallowRef<HTMLElement | null>>[]) {
  watch(() => list()?.rows, () => {
    const around = places.find(({ value }) => value?.contains(document.activeElement))?.value?.parentElement
    if (around) leadToNewRows(around, list()!.isGoingUp)
  })
}

/** "Show all" stays below the rows that it adds, so the focus moves up to them. "Show less" adds none and keeps the focus. */
export function goOnAtAdded({ currentTarget }: Event) {
  leadToNewRows((currentTarget as HTMLElement).parentElement!)
}

function leadToNewRows(around: HTMLElement, isGoingUp = false) {
  const elements = () => [around, ...around.querySelectorAll<HTMLElement>('*')]
  const before = new Set(elements())
  void nextTick(() => {
    const added = elements().filter((one) => !before.has(one) && before.has(one.parentElement!))
    const row = isGoingUp ? added.at(-1) : added[0]
    // A tile is a label: focus the control in it.
    if (row) lead((row as HTMLLabelElement).control ?? row)
  })
}
