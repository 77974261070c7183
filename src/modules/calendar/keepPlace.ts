import { nextTick } from 'vue'

const parts = () => [...document.querySelectorAll<HTMLElement>('[data-in-view]')].filter((part) => part.offsetParent)
const bar = () => document.querySelector<HTMLElement>('.month-bar')
/** Where the bar ends that stays in sight. */
const barEnd = () => bar() ? parseFloat(getComputedStyle(bar()!).top) + bar()!.offsetHeight : 0

/** The day or month that is being read. */
export const partInView = () => parts().find((part) => part.getBoundingClientRect().bottom > barEnd())

/** Changes what stands above or below, while the part that members are reading stays where it is. */
export async function keepPlace(change: () => void) {
  const read = partInView()
  const before = read?.getBoundingClientRect().top ?? 0
  change()
  await nextTick()
  if (read?.isConnected) scrollBy({ top: read.getBoundingClientRect().top - before, behavior: 'instant' })
}

const GAP = 16
/** Leads to the first part, or to the last one. What comes before it is above, out of sight. */
export function leadTo(place: 0 | -1) {
  const part = parts().at(place)
  if (part) scrollBy({ top: part.getBoundingClientRect().top - barEnd() - GAP, behavior: 'instant' })
}
