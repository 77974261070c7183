import { reactive } from 'vue'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { useQuestionnaire } from '@/shared/questionnaire/useQuestionnaire'

/** How and when the member is reminded of the check-in. */
export function notificationPreferencesCtrl({ commonUtils, questionnaireService }: Services, { params }: ScreenInputs) {
  const newest = latest()
  const leave = () => { void commonUtils.goBackToState(params.params, 'notification_settings') }

  const questionnaire = useQuestionnaire({
    identity: 'None',
    detail: () => questionnaireService.getNotificationPreferenceQuestionnaireDetail(),
    async submit(...submission) {
      await newest(questionnaireService.submitNotificationQuestionnaire(...submission))
      leave()
    },
  })
  return reactive({
    questionnaire,
    goBack() {
      questionnaire.forget()
      leave()
    },
  })
}
export type notificationPreferencesCtrl = ReturnType<typeof notificationPreferencesCtrl>
