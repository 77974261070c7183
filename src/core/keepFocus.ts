const PLACES = 'main, .modal-dialog'
interface Place { within: HTMLElement, before: Node | null }

let focused: Node | undefined
/** True for the page, and for a dialog or row around it that has the focus in its place. */
const isAround = (control?: Node | null) =>
  document.activeElement === document.body || !!control && !!document.activeElement?.contains(control)
/** What has the focus, or had it until it was switched off. */
export const focusedControl = () => (isAround(focused) ? focused : document.activeElement) as HTMLElement | undefined

/**
 * A press can take away what it was made on: a removed row, a question that is answered, "Try Again". Reading and the Tab
 * key then go on at what took its place. Another page or dialog sees to its own beginning, and so does `focusPage`.
 * A control that is switched off until its answer comes gets the focus back.
 */
export function keepFocus() {
  addEventListener('focusin', ({ target }) => { focused = target as Node })
  // Safari focuses no button or link that is pressed.
  addEventListener('click', ({ target }) => {
    const pressed = (target as Element).closest('button, a, input, summary')
    if (isAround(pressed)) focused = pressed ?? undefined
  }, true)
  // Some browsers tell this of what is removed, too. Only whoever has left by themselves isn't led back.
  addEventListener('focusout', ({ target }) => {
    setTimeout(() => {
      if (focused === target && document.activeElement !== target && !(target as Element).matches(':disabled')) focused = undefined
    })
  })

  let place: Place | undefined
  /** What the focus was led to. As long as it stays there, what comes in the place later takes it over. */
  let led: HTMLElement | undefined
  new MutationObserver((changes) => {
    const isLost = () => focused && document.activeElement === document.body
    const isSwitched = changes.some(({ target, type }) => type === 'attributes' && target.contains(focused ?? null))
    if (isLost() && isSwitched) (focused as HTMLElement).focus({ preventScroll: true })
    if (isLost()) place = placeOf(focused!, changes)
    else if (document.activeElement !== led) place = undefined
    if (!place) return
    // A row that was only moved keeps it.
    const isMoved = focused !== led && focused?.isConnected
    led = isMoved ? focused as HTMLElement : elementAt(place)
    if (isMoved) place = undefined
    lead(led)
  }).observe(document.body, { attributeFilter: ['disabled'], childList: true, subtree: true })
}

/** Where something stood until these changes took it away. */
function placeOf(gone: Node, changes: MutationRecord[]): Place | undefined {
  let place: Place | undefined
  for (const { previousSibling, removedNodes, target } of changes) {
    const last = place?.within ?? gone
    if ([...removedNodes].some((node) => node.contains(last))) place = { within: target as HTMLElement, before: previousSibling }
  }
  return place?.within.closest(PLACES) ? place : undefined
}

/** A browser that translates the page puts its texts in elements, too. */
const isText = (element: Element) => element.matches('font')

function elementAt({ before, within }: Place) {
  // Another step of a dialog begins with its name.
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
