/*
 * Tests the journey helpers by calling them directly, and the announcements of completed
 * challenges by way of fake services. The announcement tests share the spies, the `stack` of open
 * dialogs and `Orvia.rootScope`, with the listeners installed once for all of them. Each puts
 * challenges on the root scope, broadcasts, and then looks at which spy was called. The hooks
 * around them reset the stack and the recorded calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { installChallengeAnnouncements } from './announcements/announceChallenges'
import { groupAnswers } from './challenge_answers/ChallengeAnswersCtrl'
import { rankProgress } from './journey_detail/progress'
import type { MemberStageChallenge } from './journeysService'
import { linkOutside } from './linkOutside'

const { MANUAL_COMPLETION_PROCESS: BY_HAND } = OV_CONSTANTS
const rank = (points: number) => ({ level_name: 'Level 3', rank_name: 'Guide', points })

// Between ranks both numbers count from the current rank: 200 - 150 = 50 achieved of 500 - 150 =
// 350. At the top nothing is subtracted, so 200 stands against 150. The last row has a next rank
// without points, which must count as the top too.
test.each([
  ['before the first rank', null, rank(500), { achieved: 200, target: 500 }],
  ['between two ranks', rank(150), rank(500), { achieved: 50, target: 350 }],
  ['at the top', rank(150), null, { achieved: 200, target: 150 }],
  ['at the top, whose next rank comes empty,', rank(150), { level_name: null, points: null } as never, { achieved: 200, target: 150 }],
])('%s progress counts from where the member stands', (_, current_level, next_level, progress) => {
  expect(rankProgress({ current_level, next_level, total_earned_points: 200 })).toMatchObject(progress)
})

test('where the platform knows no ranks, there is no progress to show', () => {
  expect(rankProgress(null)).toBeUndefined()
})

test('right answers of one question stand together, in the order of the questions', () => {
  const row = (id: number, answer: string) => ({
    question: { id, question: `Question ${id}` }, is_correct: false, no_correct_answer: false, correct_answer: { answer },
  })
  // An opinion question has no right answer, yet its row has to stay in the result with an empty
  // text.
  const opinion = { ...row(9, ''), no_correct_answer: true, correct_answer: null }
  expect(groupAnswers([opinion, null, row(7, 'a'), row(3, 'x'), row(7, 'b'), row(7, 'c')]).map(({ answer, question_text }) => [question_text, answer]))
    .toEqual([['Question 3', '"x"'], ['Question 7', '"a", "b" AND "c"'], ['Question 9', '']])
})

// The port in the first address must not pass for a scheme: a dot follows "www", not a colon.
// "mailto:" counts as one even without slashes.
test.each([
  ['www.a.example:8080/b', 'https://www.a.example:8080/b'], ['http://a.example/', 'http://a.example/'], ['mailto:a@b.example', 'mailto:a@b.example'],
])('%s leads out of the app', (address, target) => {
  expect(linkOutside(address).html).toContain(`href="${target}"`)
})

const openFeedbackModal = vi.fn()
/**
 * The result is already resolved, as if the member had closed the dialog at once.
 */
const openChallengeCompleteModal = vi.fn(async () => ({ result: Promise.resolve(1) }))
const handleChallengeCompleteModalRedirection = vi.fn()
const next = vi.fn()
/**
 * The fake `modalService` hands out this very array, so tests have to change it in place; a new
 * array would go unnoticed.
 */
const stack: unknown[] = []
Orvia.service('appStorage', () => ({ get: () => undefined }) as never)
Orvia.service('mixPanelService', () => ({ trackEvent: () => {} }) as never)
Orvia.service('modalService', () => ({ stack }) as never)
Orvia.service('userInteractionService', () => ({ markInteractionComplete: async () => false }) as never)
Orvia.service('commonUtils', () => ({
  findParam: () => undefined, openFeedbackModal, openChallengeCompleteModal, handleChallengeCompleteModalRedirection,
}) as never)
Orvia.rootScope.notification = { next } as never
installChallengeAnnouncements()

/**
 * The id also sets the day of completion, so a higher id is a later one. Keep ids to one digit, as
 * 10 would give "2027-01-010".
 */
const done = (id: number, special: Partial<MemberStageChallenge> = {}, challenge = {}): MemberStageChallenge => ({
  id, level: 1, stage: 1, points: 10, my_health_journey_id: 1, completed_date: `2027-01-0${id}`, ...special,
  challenge: { name: `<b>Number ${id}</b>`, completion_method: 102, ...challenge },
})
async function complete(...challenges: MemberStageChallenge[]) {
  Orvia.rootScope.completedChallenges = challenges
  Orvia.broadcast('newChallengeCompleted')
  // Waits until the list has been emptied. With a dialog on the stack it returns at once, since
  // the list may then have to wait.
  await vi.waitFor(() => expect(stack.length || !Orvia.rootScope.completedChallenges?.length).toBeTruthy())
}
beforeEach(() => { stack.length = 0 })
// `clearAllMocks` forgets the calls but keeps the implementations, so `openChallengeCompleteModal`
// still resolves in the next test.
afterEach(() => {
  Orvia.broadcast('waitForAnotherModal', false)
  vi.clearAllMocks()
})

test('the latest one decides: done by hand, it asks how the member liked it', async () => {
  await complete(done(3, { completion_process: BY_HAND }), done(2), done(1))
  // One call for three challenges, and the name arrives without its `<b>` markup.
  expect(openFeedbackModal.mock.calls).toEqual([['Number 3', 10, 3]])
  expect(openChallengeCompleteModal).not.toHaveBeenCalled()
})

test('one that asks for a toast makes all of them toasts', async () => {
  await complete(done(1), done(2, {}, { show_toaster: true }))
  // Two toasts, although only number 2 asks for one.
  await vi.waitFor(() => expect(next).toHaveBeenCalledTimes(2))
})

test('what is done under an open dialog is told once that has closed, and only once', async () => {
  stack.push({})
  await complete(done(1))
  expect(openChallengeCompleteModal).not.toHaveBeenCalled()
  // Emptied before the broadcast, so that the first one finds no dialog open. The second must not
  // announce the same challenge again.
  stack.length = 0
  Orvia.broadcast('waitForAnotherModal', false)
  Orvia.broadcast('waitForAnotherModal', false)
  await vi.waitFor(() => expect(handleChallengeCompleteModalRedirection).toHaveBeenCalledTimes(1))
})
