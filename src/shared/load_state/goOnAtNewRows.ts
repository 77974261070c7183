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
    if (!around) return
    const elements = () => [around, ...around.querySelectorAll<HTMLElement>('*')]
    const before = new Set(elements())
    void nextTick(() => {
      const added = elements().filter((one) => !before.has(one) && before.has(one.parentElement!))
      const row = list()!.isGoingUp ? added.at(-1) : added[0]
      if (row) lead(row)
    })
  })
}
