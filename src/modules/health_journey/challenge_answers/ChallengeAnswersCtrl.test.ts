/*
 * Checks where `leave` leads from the answers of a quiz. Each case walks through the router from
 * the offering page to the challenge and on to its answers, as `leave` reads the way back that
 * these steps build up.
 */
import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { ChallengeAnswersCtrl } from './ChallengeAnswersCtrl'

registerStates(['journey_detail', 'care_need_detail', 'challenge_details', 'journey_quiz_answers'].map((name) => ({ name, url: `/${name}/?params` })))
// The controller asks for a title and for rows as it is set up; empty ones are enough here.
Orvia.service('commonUtils', () => ({ getTranslatedTitle: () => '' }) as never)
Orvia.service('journeysService', () => ({ getChallengeQuizResult: async () => [] }) as never)

test.each([
  ['journey_detail', false, 'challenge_details'],
  ['journey_detail', true, 'journey_detail'],
  ['care_need_detail', false, 'care_need_detail'],
])('from a challenge of %s (phone: %s) the answers lead back to %s', async (offer, isMobileView, target) => {
  Orvia.service('orviaValues', () => ({ isMobileView }) as never)
  await leaveFor<string>(offer)
  await openPage<string>('challenge_details')
  await openPage<string>('journey_quiz_answers')
  effectScope().run(() => ChallengeAnswersCtrl(Orvia.services, { params: {} }))!.leave()
  // `leave` doesn't return the promise of its navigation, so poll until the state changes.
  await expect.poll(() => router.globals.current.name).toBe(target)
})
