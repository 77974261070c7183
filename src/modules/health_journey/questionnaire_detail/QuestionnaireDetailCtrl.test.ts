import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { provideFiles } from '@/core/screens'
import '@/services'
import { QuestionnaireDetailCtrl } from './QuestionnaireDetailCtrl'

test('answers that never went out aren’t taken for those that completed the challenge before', async () => {
  const { dynamicSettingsService } = Orvia.services
  vi.spyOn(dynamicSettingsService, 'anonymousDynamicSettings').mockResolvedValue({})
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  provideFiles({} as never, () => new Promise(() => {}))
  Orvia.rootScope.hasCompletedChallenge = true
  const lost = new ApiError(502, { status: 502, data: {}, config: { url: '', method: 'GET', params: {} } })
  const submitQuestionnaire = vi.fn()
  const services = {
    journeysService: { getMemberStageChallengeDetail: async () => ({ id: 7, completed_date: '2027-01-05', challenge: {} }) },
    mixPanelService: { trackEvent() {} },
    questionnaireService: { getQuestionnaireDetail: async () => ({ data: { id: 1 }, headers: new Headers() }), submitQuestionnaire },
    quizService: { getCurrentStageChallenge: () => Promise.reject(lost) },
  } as never

  const { questionnaire } = effectScope().run(() => QuestionnaireDetailCtrl(services, { params: { questionnaireIdentity: 'ab', challengeId: '7' } }))!
  await flushPromises()
  await questionnaire.next()
  expect(submitQuestionnaire).not.toHaveBeenCalled()
  expect(questionnaire.screen).toBe('questions')
})
