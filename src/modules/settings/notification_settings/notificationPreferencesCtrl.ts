/*
 * Ties the shared questionnaire to the calls that load and send the notification preferences, and
 * leads back to the notification settings once the member has sent it or goes back.
 */
import { reactive } from 'vue'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { useQuestionnaire } from '@/shared/questionnaire/useQuestionnaire'

/** How and when the member is reminded of the check-in. */
export function notificationPreferencesCtrl({ questionnaireService }: Services) {
  // Only sending asks for `replace`; going back uses the default.
  const leave = (replace = false) => { void leadBack('notification_settings', {}, { replace }) }

  const questionnaire = useQuestionnaire({
    identity: 'None',
    detail: () => questionnaireService.getNotificationPreferenceQuestionnaireDetail(),
    submit: questionnaireService.submitNotificationQuestionnaire, sent: () => leave(true),
    timeHint: translate('12 hour format only'),
  })
  return reactive({
    questionnaire,
    goBack() {
      questionnaire.forget()
      leave()
    },
  })
}
/**
 * Shares the function's name, so one import serves as both value and type.
 */
export type notificationPreferencesCtrl = ReturnType<typeof notificationPreferencesCtrl>
