import { onScopeDispose, watch } from 'vue'
import { Orvia } from './orvia'
import { router } from './router'
import { inTab } from './storage/stored'

/* "Back" closes a picker, a dialog or the menu, or undoes a step, before it leaves the page. The phone's back
   button works like this everywhere, the browser's only on pages and dialogs with steps. Such a page has two
   entries in the browser's history, with the same `page` number: one for the first step, one for all others.
   "Back" leads from the second entry to the first, where `popstate` undoes a step and adds the second entry again. */
interface Entry {
  page?: number
  isOfSteps?: boolean
  /** When the page was first shown. Later entries have larger numbers. */
  since?: number
}
const entry = () => (history.state ?? {}) as Entry

/** History entry and address of the page on the screen. */
let shown: Entry & { address?: string } = {}
export function noteShown() {
  // Two pages may open within one millisecond, so make sure that the number grows.
  if (!entry().since) history.replaceState({ ...entry(), since: Math.max(Date.now(), (shown.since ?? 0) + 1) }, '')
  shown = { ...entry(), address: location.href }
}
/**
 * Whether a link or a message has already changed the address to the
 * next page's, while this page still shows and may ask whether to leave.
 */
export const isAddressAhead = () => location.href !== shown.address
/** When the page of this history entry was first shown. Undefined for a new entry. */
export const shownSince = () => entry().since

/** How a page is opened. `opensAnew`: it starts at its beginning, even if it is open already. */
export interface Coming { leadsBack?: boolean, opensAnew?: boolean }
let isAnew = false
/**
 * History length and address when the app was left, to recognise a reload: a reload that
 * fails at first loses `history.state`. After a visit to another site the length differs.
 */
const leftAt = inTab<string>('left_at')
const here = () => `${history.length} ${location.href}`
addEventListener('pagehide', () => { leftAt.set(here()) })
/** Whether the page was opened anew, not by "Back" or a reload. If so, drop earlier choices, but keep what members have typed. */
export const isOpenedAnew = () => isAnew
router.transitionService.onSuccess({}, (change) => {
  const { leadsBack, opensAnew } = change.options().custom as Coming
  // A page that is opened again starts at its first step, so forget the step in this entry.
  if (opensAnew) history.replaceState(null, '')
  const since = shownSince()
  // A redirecting page gives its history entry to the next one, which counts as opened anew if the redirecting page did.
  const isLedOn = since === shown.since && change.from() !== change.to()
  // `noteInAddress` enters no state and opens no page, so `isAnew` stays as it is.
  const isReload = !change.from().name && leftAt.get() === here()
  if (change.entering().length) isAnew = !isReload && !leadsBack && (!since || (isLedOn && isAnew))
  noteShown()
})

interface Way { isFirst(): boolean, back(): void, dialog?: object }
/** Steps of the page and of its dialogs, the newest last. */
const ways: Way[] = []
const isBehindFirst = () => ways.some((way) => !way.isFirst())

/** Returns to the step before, on the page or in a dialog. False on the first one. */
export function stepBack(dialog?: object) {
  const way = ways.findLast((one) => one.dialog === dialog && !one.isFirst())
  way?.back()
  return !!way
}

/** Does what "Back" can do within the page. False if nothing is left but to leave it. */
export function backWithinPage() {
  const { rootScope, services: { modalService } } = Orvia
  if (rootScope.isAppFreezeModalOpened) return true
  // A field's suggestions aren't closed here: they go when the phone's keyboard does.
  const picker = document.querySelector('.picker:not(.type-ahead__list)')
  const dialog = modalService.stack.at(-1)
  if (picker) picker.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  else if (dialog) { if (!stepBack(dialog.instance)) void modalService.leaveTop() }
  else if (rootScope.toggle) rootScope.toggle = false
  else return stepBack()
  return true
}

function keepEntry() {
  // The browser may be on another page's entry already, while the member is asked whether to leave this one.
  if (entry().isOfSteps || !isBehindFirst() || location.href !== shown.address) return
  const page = entry().page ?? Date.now()
  history.replaceState({ ...entry(), page }, '')
  history.pushState({ page, isOfSteps: true }, '')
  noteShown()
}

/** The browser has moved on, but the member stays: restores the page's history entry. */
export function stayOnPage() {
  history.pushState(null, '', shown.address)
  noteShown()
  keepEntry()
}

addEventListener('popstate', () => {
  const { isOfSteps, page, since } = entry()
  if (!page || page !== shown.page) {
    if (location.href !== shown.address) return
    // Two entries in a row may show the same page, as when a list has replaced its record. "Back" then skips one of them.
    const isBefore = !!since && since < shown.since!
    noteShown()
    if (isBefore) history.back()
    return
  }
  // Restore the address before the router reads it.
  history.replaceState(history.state, '', shown.address)
  if (isOfSteps) return
  // Undo a step. At the first step there is none to undo, so go on to the page before.
  if (isBehindFirst() && backWithinPage()) keepEntry()
  else history.back()
})

/** Whether "Back" or "Forward" has led to a page that was left at a later step than its first. */
export const isBackAtStep = () => !!entry().isOfSteps

/** For a page, or a dialog, of several steps: "Back" leads to the step before, and from the first one away. */
export function backBySteps(isFirst: () => boolean, back: () => void, dialog?: object) {
  const way = { isFirst, back, dialog }
  ways.push(way)
  watch(isFirst, keepEntry, { immediate: true })
  onScopeDispose(() => { ways.splice(ways.indexOf(way), 1) })
}
