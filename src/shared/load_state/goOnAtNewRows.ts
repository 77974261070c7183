import { nextTick, watch } from 'vue'
import type { ShallowRef } from 'vue'
import { lead } from '@/core/keepFocus'
import type { EndlessList } from '@/core/loading/endlessList'

/**
 * "Try Again" and "View more" go as they are pressed, and the focus waits in the place that they had beside the list. From there
 * it goes on to the first new row. Whoever has moved on meanwhile stays there.
 */
export function goOnAtNewRows(list: () => EndlessList<unknown> | undefined, ...places: Readonly<ShallowRef<HTMLElement | null>>[]) {
  watch(() => list()?.rows, () => {
    const around = places.find(({ value }) => value?.contains(document.activeElement))?.value?.parentElement
    if (around) leadToNewRows(around, list()!.isGoingUp)
  })
}

/** "Show all" stays below what it has brought, which would be missed. "Show less" brings nothing and keeps the focus. */
export function goOnAtAdded({ currentTarget }: Event) {
  leadToNewRows((currentTarget as HTMLElement).parentElement!)
}

function leadToNewRows(around: HTMLElement, isGoingUp = false) {
  const elements = () => [around, ...around.querySelectorAll<HTMLElement>('*')]
  const before = new Set(elements())
  void nextTick(() => {
    const added = elements().filter((one) => !before.has(one) && before.has(one.parentElement!))
    const row = isGoingUp ? added.at(-1) : added[0]
    // A tile is chosen by the button in it.
    if (row) lead((row as HTMLLabelElement).control ?? row)
  })
}
