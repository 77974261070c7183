import { nextTick } from 'vue'
import { lead } from './keepFocus'

const TIME_TO_KNOW = 50

/**
 * Screen readers say nothing of what has the focus before they know it, so something new gets it a moment later. Until then it
 * stays where it was, or on the page or dialog around. Whoever moves on meanwhile stays there.
 */
export function focusNew(element: HTMLElement) {
  const around = element.parentElement?.closest<HTMLElement>('main, .modal')
  if (!around) return lead(element)
  if (document.activeElement === element || !around.contains(document.activeElement)) lead(around)
  const before = document.activeElement
  setTimeout(() => {
    // A button that was hidden by its own press has lost the focus to the body.
    if (document.activeElement === before || document.activeElement === document.body) {
      if (element.isConnected) lead(element)
      else focusPage()
    }
    // Safari would focus a page that can have the focus with each press on a button, and `keepFocus` would miss that it is gone.
    if (document.activeElement !== around && around.matches('main')) around.removeAttribute('tabindex')
  }, TIME_TO_KNOW)
}

/** Reading and the Tab key go on at the heading of the page. */
export function focusPage() {
  const heading = document.querySelector('h1') ?? document.querySelector<HTMLElement>('main')
  // A dialog that covers the page keeps the focus.
  const place = heading?.closest('[inert]') ? document.querySelector<HTMLElement>('.modal:not([inert]) > .modal-dialog') : heading
  if (place) focusNew(place)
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
