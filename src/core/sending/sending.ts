import { getCurrentScope, onScopeDispose, reactive } from 'vue'
import type { EffectScope } from 'vue'
import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { ApiError } from '../rest/client'
import { endsSession } from '../rest/endsSession'
import { refusalsOf } from '../rest/refusals'
import { router } from '../router'
import { forgetWithMember } from '../storage/forgetWithMember'
import { sameSession } from '../storage/sameSession'
import { inTab } from '../storage/stored'
import type { Markup } from '../texts/markup'
import { plainText } from '../texts/plainText'
import { translate } from '../texts/texts'
import { within } from '../timers'
import { whileHere } from '../whileHere'

/*
  A change on its way to the platform: a press of "Save", "Book" or "Remove".

    vm.saving = sending(() => translate('Your changes could not be saved.'))
    vm.saving.send(() => gardenService.addPlant(plant), leadBack, { entry: plant, found: () => findPlant(plant) })

    sent         goes out once: further presses are ignored, and leaving the screen doesn't stop it
    refused      the reasons show under the fields of `form`, all else as `failure`, and the form stays as it is
    lost         no answer came, so the change may have been made all the same
    looked for   `found` looks for the record, right away and before the next try, which sends only what isn't there
    corrected    the record is there, but the form has changed since: `correct` saves that, too
    in doubt     nobody could look, so members read where to check (`inDoubt`)
*/

const { settings: { NOT_FOUND }, TOASTS_TYPES } = OV_CONSTANTS
/** Statuses of a lost answer: none came, or a proxy answered for the platform. */
const LOST_ANSWERS = [-1, 0, 502, 504]
const TIME_TO_READ = 20_000
/** A second tap this soon after a lost answer was meant for the first try, so it is ignored. */
const SECOND_TAP = 500
const LONGEST_WAIT = 15_000
const PATIENCE_AT_SIGN_OUT = 5_000

type Text = string | Markup | undefined

interface Options {
  /** The form that shows the platform's refusals under its fields. `lateChanges` counts what was typed after sending. */
  form?: { fields: object, lateChanges?: number, setError(name: string, text: string): void }
  /** Statuses with a meaning of their own on this screen. The returned text shows as the failure. */
  outcomes?: Record<number, (error: ApiError) => Text | void>
  /** Sending the change twice does no harm, so a lost answer needs no check before another try. */
  mayRepeat?: boolean
  /** The request changes nothing, so its dialog may close before the answer. A failure is then not reported. */
  isQuestion?: boolean
  /** The request goes to another service, so its overload doesn't count as the platform's. */
  isElsewhere?: boolean
  /** Lost tries of a form that is torn down and opened again, so the new one doesn't send them twice. */
  lost?: LostTries
}
/** Tries whose answer was lost, until it is known whether they worked. */
export type LostTries = Map<unknown, {
  entry?: string, found: () => Promise<unknown>, then: (found: never, isChanged?: true) => unknown, isHere: () => boolean
  /** The error of a lost try, set if `found` has failed, too. */
  unseen?: ApiError
}>

/** When `change` returns nothing, `found` may return anything. */
type Fitting<Answer> = [Answer] extends [void] ? unknown : Answer

export interface Attempt<Answer, Found> {
  /** The row that is changed. Other rows may be sent at the same time. */
  about?: unknown
  /**
   * Looks up whether a try with a lost answer worked. A record counts as its answer,
   * `undefined` lets the next try send it anew, and `null` means that nobody can tell.
   */
  found?: () => Promise<Found | null | undefined>
  /** What the member filled in, to notice changes before the next try. A function is asked again at the end, to notice changes made meanwhile. */
  entry?: unknown
  /**
   * Saves what the member changed in the form after a try that was lost but had worked. Without
   * it, or when it returns nothing, a notice says that only the first version was saved.
   */
  correct?: (found: Found) => Promise<Answer> | undefined
  /** Notice for a member who has left the screen by then. */
  success?: string | ((answer: Answer) => string | undefined)
  failure?: string | ((error: ApiError) => string)
  /** Keeps the filled-in form of a member who left before the change failed. */
  keep?: (error: ApiError) => void
  /** Says where to check when nobody knows whether the change was made. If it returns nothing, the change counts as failed. */
  inDoubt?: () => string | undefined
}

/** The changes that one screen or dialog sends. `<send-failure>` shows what went wrong. */
export interface Sending {
  readonly isSending: boolean
  readonly isQuestion?: boolean
  sends(about: unknown): boolean
  failure: Text
  /**
   * Carries `change` to its end, even if the screen closes; further calls
   * are ignored until then. `then` runs only while the screen is open.
   */
  send<Answer, Found extends Fitting<Answer> = Fitting<Answer>>(
    change: () => Promise<Answer>, then?: (answer: Answer) => unknown, attempt?: Attempt<Answer, Found>,
  ): Promise<void>
  again(): Promise<void>
}

const written = (entry: unknown) => JSON.stringify(typeof entry === 'function' ? entry() : entry)

/** Every request of `sending` under way, with its `isQuestion`. */
const underWayAnywhere = new Map<Promise<unknown>, boolean>()
// Requests of an ended session get no answer any more, so they would count as under way for good.
forgetWithMember({ forget: () => underWayAnywhere.clear() })
/** Whether anything is being sent. While it is, a failed request for data opens no error page over the waiting form. */
export const isSendingAnything = () => underWayAnywhere.size > 0
/** Whether a reload now would cut off a change. */
export const isChangingAnything = () => [...underWayAnywhere.values()].includes(false)
/** Waits for all that is being sent, at most `longestWait`. False when one of them failed. */
export async function allSent(longestWait = LONGEST_WAIT): Promise<boolean> {
  const sent = await within(longestWait, Promise.allSettled(underWayAnywhere.keys()))
  return !sent?.some(({ status }) => status === 'rejected')
}
/** "Log Out" waits a moment for changes under way, but goes on even if they fail. */
export const sentBeforeSignOut = () => allSent(PATIENCE_AT_SIGN_OUT)

/** Loads a list again once the changes under way when it opened have arrived. */
export function whenSent(ask: () => unknown) {
  if (isSendingAnything()) void whileHere()(Promise.allSettled(underWayAnywhere.keys())).then(ask)
}

/** Whether a reload has lost something typed, or cut off a change. Kept for the device, not the member, as the page reloads when another account is opened. */
const cutOff = inTab<boolean>('cut_off', 'device')
export const rememberCutOff = () => cutOff.set(true)
export function tellCutOff() {
  if (!cutOff.get()) return
  cutOff.remove()
  notify(TOASTS_TYPES.alert, translate('Your last change may not have been saved'),
    translate('Another account was opened in another tab meanwhile. Please check before you try again.'))
}

const inScope = new WeakMap<EffectScope, Sending[]>()
export const isSendingFrom = (scope?: EffectScope) =>
  !!scope && !!inScope.get(scope)?.some(({ isQuestion, isSending }) => isSending && !isQuestion)

/**
 * Sends what members add, change, book or remove. A failure leaves the screen as it
 * was: the text from `failure` shows there, or in a notice if the member has left.
 */
export function sending(failure: (error: ApiError) => Text, {
  form, isElsewhere, isQuestion, lost = new Map() as LostTries, mayRepeat, outcomes = {},
}: Options = {}): Sending {
  const underWay = reactive(new Set<unknown>())
  let isOpen = true
  const worked = new Set<unknown>()
  const inDoubtSince = new Map<unknown, number>()
  let again = () => Promise.resolve()

  const part: Sending = reactive({
    get isSending() { return underWay.size > 0 },
    isQuestion,
    sends: (about: unknown) => underWay.has(about),
    failure: undefined as Text,
    send, again: () => again(),
  })
  const scope = getCurrentScope()
  if (scope) {
    inScope.set(scope, [...inScope.get(scope) ?? [], part])
    onScopeDispose(() => { isOpen = false })
  }

  async function send<Answer, Found>(
    change: () => Promise<Answer>, then?: (answer: Answer) => unknown, attempt: Attempt<Answer, Found> = {},
  ): Promise<void> {
    const { about, entry, success } = attempt
    const lateChanges = form?.lateChanges
    const filledIn = written(entry)
    const isLate = () => form?.lateChanges !== lateChanges || (typeof entry === 'function' && written(entry) !== filledIn)
    const next = (answer: Answer, isChanged = isLate()) => {
      if (isChanged) tellChangesLost()
      return isOpen ? then?.(answer)
        : notify(TOASTS_TYPES.success, translate('Success!'), typeof success === 'function' ? success(answer) : success)
    }
    const { globals } = router
    // The next page may still be loading, so another press would send the same change twice.
    // Without `then` nothing follows, as after a switch, and each press is a new change.
    if (then && worked.has(about) && globals.transition) return
    if (underWay.has(about) || Date.now() - (inDoubtSince.get(about) ?? 0) < SECOND_TAP) return
    underWay.add(about)
    for (const one of (scope && inScope.get(scope)) ?? [part]) one.failure = undefined
    const wasOnline = navigator.onLine
    const isSameSession = attempt.keep && sameSession()
    const sent = carryOut(change, next, attempt, wasOnline)
    underWayAnywhere.set(sent, !!isQuestion)
    let goOn: () => unknown
    try {
      goOn = await sent
      worked.add(about)
      inDoubtSince.delete(about)
    } catch (error) {
      worked.delete(about)
      again = () => send(change, then, attempt)
      // `keep` is dropped when the session has changed: the form belonged to another member.
      goOn = () => tell(error as ApiError, { ...attempt, keep: isSameSession?.() ? attempt.keep : undefined }, wasOnline)
    }
    underWayAnywhere.delete(sent)
    // If a page is opening, wait for it: only then is it clear whether the member has left this screen.
    while (globals.transition) await globals.transition.promise.catch(() => {})
    // Dialogs refuse to close while anything is under way, so this comes before `goOn`.
    underWay.delete(about)
    if (isOpen || !isQuestion) await goOn()
  }

  async function carryOut<Answer, Found>(
    change: () => Promise<Answer>, then: (answer: Answer, isChanged?: true) => unknown, { about, correct, entry, found }: Attempt<Answer, Found>,
    wasOnline: boolean,
  ) {
    const filledIn = written(entry)
    const before = lost.get(about)
    // If the look-up fails again, throw the error of the lost try.
    const made = (before && await before.found().catch((error: ApiError) => { throw before.unseen ?? error })) ?? undefined
    lost.delete(about)
    if (before && made !== undefined) {
      // Without an `entry` nothing counts as changed since the lost try.
      const isChanged = entry !== undefined && filledIn !== before.entry
      const correction = isChanged && correct?.(made as Found)
      if (!correction) return () => (before.isHere() ? before.then : then)(made as never, isChanged || undefined)
      // The record is there even if its correction fails, so remember it, with unknown contents.
      lost.set(about, { ...before, entry: undefined, found: async () => made })
      const answer = await correction
      lost.delete(about)
      return () => then(answer)
    }
    try {
      const answer = await change()
      return () => then(answer)
    } catch (error) {
      if (!(NOT_FOUND in outcomes) && isGoneAlready(error as ApiError)) return () => then(undefined as Answer)
      if (!found || !isLost(error as ApiError)) throw error
      const attempted = { entry: filledIn, found, then, isHere: () => isOpen, unseen: undefined as ApiError | undefined }
      lost.set(about, attempted)
      const answer = await found().catch(() => { if (wasOnline) attempted.unseen = error as ApiError })
      if (answer === undefined) throw error
      lost.delete(about)
      if (answer === null) throw error
      return () => then(answer as unknown as Answer)
    }
  }

  function tell(
    error: ApiError, { about, failure: farewell, inDoubt: whereToLook = inDoubt, keep }: Pick<Attempt<never, never>, 'about' | 'failure' | 'inDoubt' | 'keep'>,
    wasOnline: boolean,
  ) {
    const { commonUtils } = Orvia.services
    if (error.status === undefined) commonUtils.captureException(error)
    const isBusy = !isElsewhere && commonUtils.getExpectedExceptionStatusCodes().includes(error.status)
    // Repeating a POST could make the change twice. Members who have left the screen have no "Try Again".
    const mayTryAgain = isOpen && (mayRepeat || (error.response?.config.method ?? 'POST') !== 'POST')
    const attempted = lost.get(about)
    // If it is unknown whether a try has worked, it stays unknown when the next one fails offline.
    const mayHaveWorked = attempted ? attempted.unseen : wasOnline || inDoubtSince.has(about)
    const doubt = mayHaveWorked && isLost(error) && !mayTryAgain ? whereToLook() : undefined
    if (doubt && !attempted) inDoubtSince.set(about, Date.now())
    const text = () => {
      const own = doubt || (!isOpen && (typeof farewell === 'function' ? farewell(error) : farewell)) || failure(error)
      return own && !isOpen && endsSession(error) ? translate('Your session had ended, so this wasn’t sent. Please send it again.') : own
    }
    // `throttle` reports overloads and lost connections, unless this screen words the failure itself.
    const url = error.response?.config.url ?? ''
    const isTold = !isOpen || !!doubt || error.status in outcomes || (isBusy && Orvia.services.throttle.isQuiet(url))
    if (isBusy) Orvia.services.throttle.countFailedStatus(error.status, url, isTold, true)
    if (!isOpen) {
      if (!doubt) keep?.(error)
      const reasons = form ? Object.values(refusalsOf(error)).join(' ') : ''
      return notify(TOASTS_TYPES.alert, translate('Something went wrong'), reasons || text())
    }

    const outcome = outcomes[error.status]
    const refusals = form ? showRefusals(error) : undefined
    if (outcome) part.failure = outcome(error) || undefined
    else if (refusals) part.failure = refusals.join(' ') || undefined
    else if (isTold || !isBusy) part.failure = text()
  }

  /** Shows refusals under their fields and returns those without one. Nothing when the platform gave no reason. */
  function showRefusals(error: ApiError) {
    const refusals = Object.entries(refusalsOf(error))
    for (const [field, text] of refusals) form!.setError(field, text)
    return refusals.length ? refusals.filter(([field]) => !(field in form!.fields)).map(([, text]) => text) : undefined
  }

  return part
}

export const inDoubt = () => translate('We’re not sure your last request went through. Please check before you try again.')
export const isLost = ({ isUnsent, status }: ApiError) => !isUnsent && LOST_ANSWERS.includes(status)
/**
 * Sends a change that may be made twice, and sends it again if its answer is lost. Not from a page
 * that is closing: its timers have stopped.
 */
export async function withSecondTry<Answer>(change: () => Promise<Answer>): Promise<Answer> {
  try { return await change() } catch (error) {
    if (!isLost(error as ApiError)) throw error
    await new Promise((later) => { setTimeout(later) })
    return change()
  }
}
/** A 404 to a DELETE: the record was removed elsewhere, or by the first try. */
const isGoneAlready = ({ response, status }: ApiError) => status === NOT_FOUND && response?.config.method === 'DELETE'

function notify(type: string, heading: string, body: Text) {
  if (!body) return
  Orvia.rootScope.notification.next({
    type, heading, body: plainText(String(body)), displayTime: TIME_TO_READ, ...type === TOASTS_TYPES.alert && { icon: 'icon-caution' },
  })
}

export const tellChangesLost = () => notify(
  TOASTS_TYPES.alert, translate('Your last changes weren’t saved'), translate('We saved an earlier version. Please open it and make your last changes again.'))

/** For changes that the app sends by itself: members hear of no failure. */
export function sendQuietly(change: Promise<unknown>) {
  change.catch((error: ApiError) => { if (error.status === undefined) Orvia.services.commonUtils.captureException(error) })
}
