export const parts = () => [...document.querySelectorAll<HTMLElement>('[data-in-view]')].filter((part) => part.offsetParent)
/** Lower edge of the bar, which stays in sight. */
function barEnd() {
  const bar = document.querySelector<HTMLElement>('.month-bar')
  return bar ? parseFloat(getComputedStyle(bar).top) + bar.offsetHeight : 0
}

const GAP = 16
/** The day or month that is being read. The end of the one before may still show. */
export const partInView = () => parts().find((part) => part.getBoundingClientRect().bottom > barEnd() + 2 * GAP)

/** Scrolls until the part begins right below the bar. */
export function leadTo(part: HTMLElement, behavior: ScrollBehavior = 'instant') {
  scrollBy({ top: part.getBoundingClientRect().top - barEnd() - GAP, behavior })
}
