import { getCurrentScope, onScopeDispose, reactive } from 'vue'
import type { EffectScope } from 'vue'
import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { ApiError } from '../rest/client'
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

const { settings: { NOT_FOUND }, TOASTS_TYPES } = OV_CONSTANTS
/** No answer came, or one from somewhere before the platform: the change may have been made all the same. */
const LOST_ANSWERS = [-1, 0, 502, 504]
const TIME_TO_READ = 20_000
/** A second tap that comes right after an answer was lost means the first one. */
const SECOND_TAP = 500
const LONGEST_WAIT = 15_000
const PATIENCE_AT_SIGN_OUT = 5_000

type Text = string | Markup | undefined

interface Options {
  /** Gets what the platform refuses, each text under its field. Members hear of it when they change something there too late. */
  form?: { fields: object, lateChanges?: number, setError(name: string, text: string): void }
  /** Statuses that mean something of their own here, for whoever still looks. What comes back is shown as the failure. */
  outcomes?: Record<number, (error: ApiError) => Text | void>
  /** A second time changes nothing more, so that nobody has to look before they try again. */
  mayRepeat?: boolean
  /** Nothing is changed: whoever no longer waits may close the dialog, and hears no more of it. */
  isQuestion?: boolean
  /** Another service is asked, whose overload says nothing about the platform's. */
  isElsewhere?: boolean
  /** Given by a form that another page takes the place of for a while: what was lost before isn't sent once more after it. */
  lost?: LostTries
}
/** Tries whose answer was lost, until it is known whether they have worked. */
export type LostTries = Map<unknown, {
  entry?: string, found: () => Promise<unknown>, then: (found: never, isChanged?: true) => unknown, isHere: () => boolean
  /** How it ended, while nobody could look whether it has worked. */
  unseen?: ApiError
}>

/** Whoever waits for no answer can do with anything. */
type Fitting<Answer> = [Answer] extends [void] ? unknown : Answer

export interface Attempt<Answer, Found> {
  /** The row in question. Others may be sent meanwhile. */
  about?: unknown
  /**
   * Looks whether it has worked when the answer is lost. What it finds counts as the answer; nothing found, it goes out again.
   * `null`: nobody can tell.
   */
  found?: () => Promise<Found | null | undefined>
  /** What members have filled in, and may change before they try again. */
  entry?: unknown
  /**
   * An earlier try has worked, though its answer was lost, and members have changed the form since: saves these changes, too.
   * Without it, or where it answers nothing, they read that only what they sent first was saved.
   */
  correct?: (found: Found) => Promise<Answer> | undefined
  /** What somebody who has left by then hears of it. */
  success?: string | ((answer: Answer) => string | undefined)
  failure?: string | ((error: ApiError) => string)
  /** Keeps what they had filled in, when it hasn't worked: they haven't given it up. */
  keep?: (error: ApiError) => void
  /** Where to look when nobody knows whether it has worked. Nothing, if it can't have: then it has simply failed. */
  inDoubt?: () => string | undefined
}

/** Changes on their way to the platform. `<send-failure>` says what went wrong. */
export interface Sending {
  readonly isSending: boolean
  readonly isQuestion?: boolean
  /** Whether this row is on its way. */
  sends(about: unknown): boolean
  failure: Text
  /**
   * `change` is carried to its end, whoever looks, and a second call does nothing before that. `then` is what comes next on
   * this screen, and only happens while it is open.
   */
  send<Answer, Found extends Fitting<Answer> = Fitting<Answer>>(
    change: () => Promise<Answer>, then?: (answer: Answer) => unknown, attempt?: Attempt<Answer, Found>,
  ): Promise<void>
  /** Once more what has failed. */
  again(): Promise<void>
}

/** All that is being sent, each with whether it is only a question. */
const underWayAnywhere = new Map<Promise<unknown>, boolean>()
// What the last session has sent gets no answer any more.
forgetWithMember({ forget: () => underWayAnywhere.clear() })
/** Whether anything is on its way. Meanwhile no failed question leads away from the form that waits for it. */
export const isSendingAnything = () => underWayAnywhere.size > 0
/** Whether a page that ends now would take a change along. */
export const isChangingAnything = () => [...underWayAnywhere.values()].includes(false)
/**
 * Once all that is on its way now has arrived, or takes too long. Some changes take several requests of one member. False when
 * one of them has failed.
 */
export async function allSent(longestWait = LONGEST_WAIT): Promise<boolean> {
  const sent = await within(longestWait, Promise.allSettled(underWayAnywhere.keys()))
  return !sent?.some(({ status }) => status === 'rejected')
}
/** "Log Out" waits a moment, so that a switch that was pressed right before is saved. Then it goes on, whatever came of that. */
export const sentBeforeSignOut = () => allSent(PATIENCE_AT_SIGN_OUT)

/** For a list that opens before a change of it has arrived: asks again once it has. */
export function whenSent(ask: () => unknown) {
  if (isSendingAnything()) void whileHere()(Promise.allSettled(underWayAnywhere.keys())).then(ask)
}

/** It has to outlive the member who was sending. */
const cutOff = inTab<boolean>('cut_off', 'device')
/** The page is about to start anew: what takes several requests ends half-way. */
export function rememberCutOff() { if (isChangingAnything()) cutOff.set(true) }
export function tellCutOff() {
  if (!cutOff.get()) return
  cutOff.remove()
  notify(TOASTS_TYPES.alert, translate('Your last change may not have been saved'),
    translate('While it was being sent, another account was opened in another tab. Please check before you try again.'))
}

const inScope = new WeakMap<EffectScope, Sending[]>()
/** Whether a screen or dialog has a change under way. */
export const isSendingFrom = (scope?: EffectScope) =>
  !!scope && !!inScope.get(scope)?.some(({ isQuestion, isSending }) => isSending && !isQuestion)

/**
 * The one way to send what members add, change, book or remove. A failure leaves everything as it was, and `failure` words
 * it: on the screen, or in a notice for whoever has left.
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
    const { about, success } = attempt
    const lateChanges = form?.lateChanges
    const next = (answer: Answer, isChanged = form?.lateChanges !== lateChanges) => {
      if (isChanged) tellChangesLost()
      return isOpen ? then?.(answer)
        : notify(TOASTS_TYPES.success, translate('Success!'), typeof success === 'function' ? success(answer) : success)
    }
    const { globals } = router
    // The files of the next page may take a while, and until then another press would send the same once more. What leads
    // nowhere, such as a switch, is a new change each time.
    if (then && worked.has(about) && globals.transition) return
    if (underWay.has(about) || Date.now() - (inDoubtSince.get(about) ?? 0) < SECOND_TAP) return
    underWay.add(about)
    // Whoever does something else here has read what went wrong before.
    for (const one of (scope && inScope.get(scope)) ?? [part]) one.failure = undefined
    // Without a connection nothing can have gone out.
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
      // What is kept goes with its member, and nothing may come after them.
      goOn = () => tell(error as ApiError, { ...attempt, keep: isSameSession?.() ? attempt.keep : undefined }, wasOnline)
    }
    underWayAnywhere.delete(sent)
    // Whoever is on the way to another page gets there.
    while (globals.transition) await globals.transition.promise.catch(() => {})
    // A dialog closes only when nothing is under way.
    underWay.delete(about)
    if (isOpen || !isQuestion) await goOn()
  }

  async function carryOut<Answer, Found>(
    change: () => Promise<Answer>, then: (answer: Answer, isChanged?: true) => unknown, { about, correct, entry, found }: Attempt<Answer, Found>,
    wasOnline: boolean,
  ) {
    const filledIn = JSON.stringify(entry)
    const before = lost.get(about)
    // The answer is still the lost one when nobody can look now either.
    const made = (before && await before.found().catch((error: ApiError) => { throw before.unseen ?? error })) ?? undefined
    lost.delete(about)
    if (before && made !== undefined) {
      // The next step of the same screen brings nothing to compare.
      const isChanged = entry !== undefined && filledIn !== before.entry
      const correction = isChanged && correct?.(made as Found)
      if (!correction) return () => (before.isHere() ? before.then : then)(made as never, isChanged || undefined)
      // Should it fail, the record is there all the same, and nobody knows what it holds.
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
    // Whoever has left can't simply try again.
    const mayTryAgain = isOpen && (mayRepeat || (error.response?.config.method ?? 'POST') !== 'POST')
    const attempted = lost.get(about)
    // What went out before is still in doubt when the next press has no connection.
    const mayHaveWorked = attempted ? attempted.unseen : wasOnline || inDoubtSince.has(about)
    const doubt = mayHaveWorked && isLost(error) && !mayTryAgain ? whereToLook() : undefined
    // The next try from here looks first.
    if (doubt && !attempted) inDoubtSince.set(about, Date.now())
    const text = () => doubt || (!isOpen && (typeof farewell === 'function' ? farewell(error) : farewell)) || failure(error)
    // An overload or a lost connection is told by the app itself, where nothing else says it here.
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

  /** What concerns no field comes back, to stand beside the form; nothing where the platform gives no reason. */
  function showRefusals(error: ApiError) {
    const refusals = Object.entries(refusalsOf(error))
    for (const [field, text] of refusals) form!.setError(field, text)
    return refusals.length ? refusals.filter(([field]) => !(field in form!.fields)).map(([, text]) => text) : undefined
  }

  return part
}

export const inDoubt = () => translate('We got no answer, so this may have worked. Please check before you try again.')
export const isLost = ({ isUnsent, status }: ApiError) => !isUnsent && LOST_ANSWERS.includes(status)
/** Somebody has removed it meanwhile, or the first try did. */
const isGoneAlready = ({ response, status }: ApiError) => status === NOT_FOUND && response?.config.method === 'DELETE'

function notify(type: string, heading: string, body: Text) {
  // What isn't worded on the screen is told nowhere else.
  if (!body) return
  Orvia.rootScope.notification.next({
    type, heading, body: plainText(String(body)), displayTime: TIME_TO_READ, ...type === TOASTS_TYPES.alert && { icon: 'icon-caution' },
  })
}

const tellChangesLost = () => notify(
  TOASTS_TYPES.alert, translate('Your last changes weren’t saved'), translate('What you sent first was saved. What you changed after that was not.'))

/** For what the app sends by itself: nobody waits for it, and nobody hears of a failure. */
export function sendQuietly(change: Promise<unknown>) {
  change.catch((error: ApiError) => { if (error.status === undefined) Orvia.services.commonUtils.captureException(error) })
}
