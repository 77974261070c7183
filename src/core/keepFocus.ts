const PLACES = 'main, .modal-dialog'
interface Place { within: HTMLElement, before: Node | null }

let focused: Node | undefined
/** Whether the focus has fallen back to the page, or to a dialog or row around the control. */
const isAround = (control?: Node | null) =>
  document.activeElement === document.body || !!control && !!document.activeElement?.contains(control)
/** The focused control, or the one that had the focus until it was disabled. */
export const focusedControl = () => (isAround(focused) ? focused : document.activeElement) as HTMLElement | undefined

/**
 * A press may remove its own control: a deleted row, an answered question, "Try Again". The focus then moves to what took
 * its place. A control disabled until its answer comes gets the focus back. New pages and dialogs set the focus themselves.
 */
export function keepFocus() {
  addEventListener('focusin', ({ target }) => { focused = target as Node })
  // Safari doesn't focus pressed buttons and links, so note them here.
  addEventListener('click', ({ target }) => {
    const pressed = (target as Element).closest('button, a, input, summary')
    if (isAround(pressed)) focused = pressed ?? undefined
  }, true)
  // Some browsers fire `focusout` for removed elements, too. Only forget a control that the member has left.
  addEventListener('focusout', ({ target }) => {
    setTimeout(() => {
      if (focused === target && document.activeElement !== target && !(target as Element).matches(':disabled')) focused = undefined
    })
  })

  let place: Place | undefined
  /** The element that got the focus in place of a removed control. If a new one takes its place, the focus moves on to that. */
  let led: HTMLElement | undefined
  new MutationObserver((changes) => {
    const isLost = () => focused && document.activeElement === document.body
    const isSwitched = changes.some(({ target, type }) => type === 'attributes' && target.contains(focused ?? null))
    if (isLost() && isSwitched) (focused as HTMLElement).focus({ preventScroll: true })
    if (isLost()) place = placeOf(focused!, changes)
    else if (document.activeElement !== led) place = undefined
    if (!place) return
    // A row that was only moved keeps the focus.
    const isMoved = focused !== led && focused?.isConnected
    led = isMoved ? focused as HTMLElement : elementAt(place)
    if (isMoved) place = undefined
    lead(led)
  }).observe(document.body, { attributeFilter: ['disabled'], childList: true, subtree: true })
}

/** Where the removed control was, if that is within one of `PLACES`. */
function placeOf(gone: Node, changes: MutationRecord[]): Place | undefined {
  let place: Place | undefined
  for (const { previousSibling, removedNodes, target } of changes) {
    const last = place?.within ?? gone
    if ([...removedNodes].some((node) => node.contains(last))) place = { within: target as HTMLElement, before: previousSibling }
  }
  return place?.within.closest(PLACES) ? place : undefined
}

/** Browsers that translate the page wrap its texts in <font>. */
const isText = (element: Element) => element.matches('font')

function elementAt({ before, within }: Place) {
  // At a dialog's next step focus the dialog: its name is read first.
  if (within.matches('.modal-dialog')) return within
  let node = before?.isConnected ? before.nextSibling : within.firstChild
  while (node && !(node instanceof HTMLElement && !node.hidden && !isText(node))) node = node.nextSibling
  return (node ?? [...within.children].findLast((element) => !isText(element)) ?? within) as HTMLElement
}

export function lead(element: HTMLElement) {
  if (element === document.activeElement) return
  if (element.tabIndex < 0) element.tabIndex = -1
  element.focus({ preventScroll: true })
}
