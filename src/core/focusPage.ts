import { nextTick } from 'vue'

/** Reading and the Tab key go on at the heading of the page. */
export function focusPage() {
  const heading = document.querySelector('h1') ?? document.querySelector<HTMLElement>('main')
  // A dialog that covers the page keeps the focus.
  const place = heading?.closest('[inert]') ? document.querySelector<HTMLElement>('.modal:not([inert]) > .modal-dialog') : heading
  if (!place) return
  place.tabIndex = -1
  place.focus({ preventScroll: true })
}

/** Once a new page shows, unless it has put the focus somewhere itself. */
export async function focusNewPage() {
  await nextTick()
  if (document.activeElement?.closest('main, .modal')) return
  focusPage()
  const main = document.activeElement
  if (main?.tagName !== 'MAIN') return
  // Its heading is still to come. Whoever has moved on by then stays there.
  const waiting = new MutationObserver(() => {
    if (document.activeElement === main && !document.querySelector('h1')) return
    waiting.disconnect()
    if (document.activeElement === main) focusPage()
  })
  waiting.observe(main, { childList: true, subtree: true })
}
