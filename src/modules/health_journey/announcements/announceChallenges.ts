/*
 * Announces the challenges that wait in `rootScope.completedChallenges`, as a feedback dialog, a
 * run of toasts or one shared dialog. Two events lead to `decide`, which picks the form and takes
 * the whole list at once. If it can't announce yet, it leaves the list as it is, and the next
 * event tries again. `isToastingOut` holds back toasts and the shared dialog until
 * `waitForAnotherModal` comes with a falsy value.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { pathOpens } from '@/core/guard/pathOpens'
import { openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { plainText } from '@/core/texts/plainText'
import type { MemberStageChallenge } from '../journeysService'

const {
  CHALLENGE_COMPLETED_MIXPANEL_TEXT, CHALLENGE_COMPLETION_TOASTER_STATES, DONE, MANUAL_COMPLETION_PROCESS, QUIZ_COMPLETION_PROCESS,
  SHOW_CHALLENGE_TOASTER_PARAM, TOASTS_TYPES, USER_INTERACTIONS: { SHOW_CHALLENGES_EXPLAINER_MODAL },
} = OV_CONSTANTS
const ASKS_FOR_OPINION = [QUIZ_COMPLETION_PROCESS, MANUAL_COMPLETION_PROCESS]

/** A toast shows, or is about to. Later challenges wait until it closes. */
let isToastingOut = false

/** Whether toasts announce all challenges. Set by a query parameter of the page on which the app opens, and kept until a reload. */
let asksForToasts = false

/** Announces completed challenges on any page: several at once, and never over another dialog. */
export function installChallengeAnnouncements() {
  // `invokeLimit: 1` reads the parameter on the first successful transition alone, so later pages
  // can't change the choice.
  router.transitionService.onSuccess({}, () => {
    asksForToasts = !!Orvia.services.commonUtils.findParam(router.globals.params, SHOW_CHALLENGE_TOASTER_PARAM)
  }, { invokeLimit: 1 })
  Orvia.listen('newChallengeCompleted', () => void decide())
  Orvia.listen('waitForAnotherModal', (waits) => {
    if (waits) return
    isToastingOut = false
    void decide()
  })
}

// The flag has to be reset too: left at true, it would hold back the next member's toasts.
forgetWithMember({ forget() {
  isToastingOut = false
  Object.assign(Orvia.rootScope, { completedChallenges: [], hasCompletedChallenge: undefined })
} })

/** Empties the list before its announcement opens. Challenges completed meanwhile get their own. */
function takeBatch() {
  const batch = Orvia.rootScope.completedChallenges ?? []
  Orvia.rootScope.completedChallenges = []
  return batch
}
/**
 * Dates are compared as strings, and a missing one counts as the earliest: '2027-01-05' wins over
 * '2027-01-04' and over none. On a tie the earlier entry stays. `reduce` has no start value and
 * throws on an empty list, so check the length first.
 */
const latestOf = (batch: MemberStageChallenge[]) => batch.reduce((latest, one) =>
  (one.completed_date ?? '') > (latest.completed_date ?? '') ? one : latest)

async function decide() {
  const { rootScope: { completedChallenges: waiting = [] }, services: { commonUtils, modalService } } = Orvia
  if (!waiting.length || modalService.stack.length) return
  const latest = latestOf(waiting)
  // The latest challenge alone decides whether to ask for an opinion. This comes before the check
  // of `isToastingOut`, so the feedback dialog also opens while toasts show.
  if (ASKS_FOR_OPINION.includes(latest.completion_process!)) {
    takeBatch()
    return commonUtils.openFeedbackModal(plainText(latest.challenge.name), latest.points ?? 0, latest.id)
  }
  if (isToastingOut) return
  if (wantsToasts(waiting)) await toast(takeBatch())
  else await openDialog(takeBatch())
}

/**
 * One reason is enough, and it holds for the whole batch: a single challenge with `show_toaster`
 * turns all of them into toasts.
 */
const wantsToasts = (batch: MemberStageChallenge[]) => asksForToasts || Orvia.rootScope.openToasterOnChallengeComplete
  || batch.some(({ challenge }) => challenge.show_toaster) || CHALLENGE_COMPLETION_TOASTER_STATES.includes(router.globals.current.name!)

const track = ({ challenge: { name }, id: challengeId, level, stage }: MemberStageChallenge) =>
  Orvia.services.mixPanelService.trackEvent(CHALLENGE_COMPLETED_MIXPANEL_TEXT, { name, challengeId, other: `Level: ${level}, Stage:${stage}` })

async function toast(batch: MemberStageChallenge[]) {
  const { rootScope, services: { userInteractionService } } = Orvia
  // Set before the first `await`, or an event arriving during the request could start a second run
  // of toasts.
  isToastingOut = true
  batch.forEach(track)
  // For the first completion ever, one toast with `firstChallenge` stands for the whole batch. If
  // the request fails, it counts as not the first, and each challenge gets its toast.
  const isFirstEver = await userInteractionService.markInteractionComplete(SHOW_CHALLENGES_EXPLAINER_MODAL).catch(() => false)
  for (const { challenge, name, ...one } of isFirstEver ? batch.slice(0, 1) : batch) {
    rootScope.notification.next({
      ...one, name: plainText(name || challenge.name), type: TOASTS_TYPES.challenge, ...isFirstEver && { firstChallenge: true },
    })
  }
}

async function openDialog(batch: MemberStageChallenge[]) {
  const { services: { commonUtils } } = Orvia
  const last = batch.at(-1)!
  const modal = await commonUtils.openChallengeCompleteModal(batch, last.my_health_journey_id)
  modal.result.then((journeyId) => {
    batch.forEach(track)
    commonUtils.handleChallengeCompleteModalRedirection(last, journeyId)
  }, (reason) => {
    // The first challenge in the batch whose address opens for this member decides where "done"
    // leads.
    const next = batch.find(({ done_button_redirect_url: path }) => path && pathOpens(path))
    if (reason === DONE && next) openPath(next.done_button_redirect_url!)
  })
}
