import { nextTick } from 'vue'
import { lead } from './keepFocus'

const TIME_TO_KNOW = 50

/** Shaky hands press Enter twice. The pressed button may belong to the next step by now, so it ignores the second press. */
const ignoreEnter = (event: Event) => {
  if ((event as KeyboardEvent).key === 'Enter' && event.target === event.currentTarget) event.preventDefault()
}

/**
 * Focuses a new element after a moment: otherwise screen readers don't announce it. Until then the
 * focus stays in the page or dialog around it. If the member moves the focus meanwhile, it stays there.
 */
export function focusNew(element: HTMLElement) {
  const around = element.parentElement?.closest<HTMLElement>('main, .modal')
  if (!around) return lead(element)
  if (document.activeElement === element || !around.contains(document.activeElement)) lead(around)
  const before = document.activeElement
  before?.addEventListener('keydown', ignoreEnter)
  setTimeout(() => {
    before?.removeEventListener('keydown', ignoreEnter)
    // Leave the focus alone if the member has moved it. If the pressed button has disappeared, the focus is on the body.
    if (document.activeElement === before || document.activeElement === document.body) {
      if (element.isConnected) lead(element)
      else focusPage()
    }
    // Remove `tabindex`: with it Safari focuses `main` when a button is pressed, so `keepFocus` misses that the button is gone.
    if (document.activeElement !== around && around.matches('main')) around.removeAttribute('tabindex')
  }, TIME_TO_KNOW)
}

/** Focuses the page's heading, from where screen readers and the Tab key go on. */
export function focusPage() {
  const heading = document.querySelector('h1') ?? document.querySelector<HTMLElement>('main')
  // If a dialog covers the page, focus the dialog.
  const place = heading?.closest('[inert]') ? document.querySelector<HTMLElement>('.modal:not([inert]) > .modal-dialog') : heading
  if (place) focusNew(place)
}

/** Runs `focusPage` on a new page, unless the page has set the focus itself. */
export async function focusNewPage() {
  await nextTick()
  if (document.activeElement?.closest('main, .modal')) return
  focusPage()
  const main = document.activeElement
  if (main?.tagName !== 'MAIN') return
  // `main` has the focus until the heading is there, unless the member moves it meanwhile.
  const waiting = new MutationObserver(() => {
    if (document.activeElement === main && !document.querySelector('h1')) return
    waiting.disconnect()
    if (document.activeElement === main) focusPage()
  })
  waiting.observe(main, { childList: true, subtree: true })
}
