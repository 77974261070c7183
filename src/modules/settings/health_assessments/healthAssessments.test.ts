/*
 * Runs the assessments controller on stubbed answers, once with numeric ids and once with the same
 * ids as strings. A strict comparison with a number would let the string ids slip past the
 * permission check.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/areas'
import '@/services'
import { HealthAssessmentsCtrl } from './HealthAssessmentsCtrl'

test.each([[1, 3], ['1', '3']])('with %o and %o for ids, one needs a right of its own and the other opens the medical history', async (teladoc, history) => {
  Orvia.rootScope.kinfoldSectionPermissions = { healthSurvey: { all: true, read: true }, teladoc: { all: false, read: false } } as never
  vi.spyOn(Orvia.services.quizService, 'getHealthAssessmentList').mockResolvedValue([{ survey_id: teladoc }, { survey_id: history }] as never)
  vi.spyOn(Orvia.services.myHealthService, 'provideGeneralIntro').mockResolvedValue(undefined as never)
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue({} as never)
  // The controller registers a watcher, and the scope gives it an owner outside a component.
  const vm = effectScope().run(() => HealthAssessmentsCtrl(Orvia.services))!
  await flushPromises()
  const shown = vm.assessments.data!
  expect(shown.map(({ survey_id }) => survey_id)).toEqual([history])
  // The list has already dropped the Teladoc item, so `mayAnswer` is asked about it directly.
  expect([vm.mayAnswer(shown[0]!), vm.mayAnswer({ survey_id: teladoc } as never)]).toEqual([true, false])
  vm.goToQuiz(shown[0]!, false)
  expect(go.mock.lastCall?.[0]).toBe('medical_history_quiz')
})
