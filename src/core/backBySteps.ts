import { onScopeDispose, watch } from 'vue'
import { Orvia } from './orvia'
import { router } from './router'
import { inTab } from './storage/stored'

/*
  "Back" first undoes what lies on top: a list that a field has opened, a step, a dialog, the menu. Only then does it leave
  the page. The phone's own button always does so, the browser's wherever there are steps.

  For the browser one more entry in the history stands for all steps behind the first. Both entries belong to the page on the
  screen, even when it has noted something in its address meanwhile, or another page has taken its place.
*/
interface Entry {
  page?: number
  isOfSteps?: boolean
  /** When it came: later entries have larger numbers. */
  since?: number
}
const entry = () => (history.state ?? {}) as Entry

/** The entry on which the page on the screen was last seen. */
let shown: Entry & { address?: string } = {}
export function noteShown() {
  // Two pages may open within one millisecond.
  if (!entry().since) history.replaceState({ ...entry(), since: Math.max(Date.now(), (shown.since ?? 0) + 1) }, '')
  shown = { ...entry(), address: location.href }
}
/** A link or a message is to open another page, and the one on the screen may still ask whether it may be left. */
export const isAddressAhead = () => location.href !== shown.address
/** When the page of this entry in the history was first on the screen. Nothing while the entry is new. */
export const shownSince = () => entry().since

/** Whether a change of page leads back, or to the beginning of a page that may be open already. */
export interface Coming { leadsBack?: boolean, opensAnew?: boolean }
let isAnew = false
/**
 * Where the app was left. When a reload fails at first, the browser forgets what is noted in the entry of the page, but not this.
 * Whoever has been to another site meanwhile has a longer history.
 */
const leftAt = inTab<string>('left_at')
const here = () => `${history.length} ${location.href}`
addEventListener('pagehide', () => { leftAt.set(here()) })
/**
 * Whether the member has opened this page by themselves, and has neither come back to it nor reloaded it: they may be after
 * something else than last time. That alone is no sign that they have given up what they have typed.
 */
export const isOpenedAnew = () => isAnew
router.transitionService.onSuccess({}, (change) => {
  const { leadsBack, opensAnew } = change.options().custom as Coming
  // A page that was open already stands at its beginning, whichever of its steps this entry was for.
  if (opensAnew) history.replaceState(null, '')
  const since = shownSince()
  // A page that only leads on gives its place in the history to the next one.
  const isLedOn = since === shown.since && change.from() !== change.to()
  // A note in its own address opens no page.
  const isReload = !change.from().name && leftAt.get() === here()
  if (change.entering().length) isAnew = !isReload && !leadsBack && (!since || (isLedOn && isAnew))
  noteShown()
})

interface Way { isFirst(): boolean, back(): void, dialog?: object }
/** The newest lies on top. */
const ways: Way[] = []
const isBehindFirst = () => ways.some((way) => !way.isFirst())

/** To the step before, on the page or in a dialog. False on the first one. */
export function stepBack(dialog?: object) {
  const way = ways.findLast((one) => one.dialog === dialog && !one.isFirst())
  way?.back()
  return !!way
}

/** All that "Back" does before it leaves the page. False when nothing of it is left. */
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

/** The member would rather stay than follow the browser to another page. */
export function stayOnPage() {
  history.pushState(null, '', shown.address)
  noteShown()
  keepEntry()
}

addEventListener('popstate', () => {
  const { isOfSteps, page, since } = entry()
  if (!page || page !== shown.page) {
    if (location.href !== shown.address) return
    // A list that has taken the place of its record stands there twice, and is left at once.
    const isBefore = !!since && since < shown.since!
    noteShown()
    if (isBefore) history.back()
    return
  }
  // Before the router looks at it.
  history.replaceState(history.state, '', shown.address)
  if (isOfSteps) return
  // Without any steps the second entry is left over, and passed by.
  if (isBehindFirst() && backWithinPage()) keepEntry()
  else history.back()
})

/** The browser has led back to a page at the step on which it was left. */
export const isBackAtStep = () => !!entry().isOfSteps

/** For a page, or a dialog, of several steps: "Back" leads to the step before, and from the first one away. */
export function backBySteps(isFirst: () => boolean, back: () => void, dialog?: object) {
  const way = { isFirst, back, dialog }
  ways.push(way)
  watch(isFirst, keepEntry, { immediate: true })
  onScopeDispose(() => { ways.splice(ways.indexOf(way), 1) })
}
