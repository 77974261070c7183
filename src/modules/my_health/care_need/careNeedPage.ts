import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { pathOpens } from '@/core/guard/pathOpens'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { CareNeedAction, CareNeedChallenge } from '@/modules/health_journey/journeysService'
import { followAction } from '@/shared/commonUtils/navigation/followAction'

const {
  CLICKED_CHALLENGE_MIXPANEL_TEXT, MY_HEALTH_MIXPANEL_TEXT, SCHEDULE_APPOINTMENT_MIXPANEL_TEXT, settings: { NOT_FOUND }, templateUrls,
} = OV_CONSTANTS

interface Questions { questionnaireIdentity: string, careNeedId: number, careNeedName: string, isDismissalFlow?: boolean }

export const careNeedFailure = (error: unknown) => (error as ApiError | undefined)?.status === NOT_FOUND
  ? translateMarkup('Oops 404 error!') : translateMarkup('Error occurred while loading Care Needs. Please contact us at [[email]].')

/** Challenges, action button and questionnaires of the older and the newer care need page. */
export function careNeedPage() {
  const { dynamicSettingsService, mixPanelService, modalService } = Orvia.services
  const track = (event: string, properties: object) =>
    mixPanelService.trackEvent(event, { ...properties }, true, MY_HEALTH_MIXPANEL_TEXT, 'Health Summary - Care Needs')

  const page = reactive({
    hasPoints: false,
    openChallenge({ challenge: { name }, id }: CareNeedChallenge, journeyId: number) {
      track(CLICKED_CHALLENGE_MIXPANEL_TEXT, { name, challengeId: id })
      void openPage('challenge_details', { journeyId, challengeId: id })
    },
    leadsOn: ({ button_url, is_button_visible, is_internal_url }: CareNeedAction) =>
      !!is_button_visible && (!is_internal_url || pathOpens(button_url)),
    takeAction({ button_url, is_internal_url }: CareNeedAction, careNeedName: string) {
      track(SCHEDULE_APPOINTMENT_MIXPANEL_TEXT, { careNeedName })
      if (button_url) void followAction(button_url, is_internal_url)
    },
    ask(questions: Questions) {
      if (questions.isDismissalFlow) track('Clicked Does Not Apply to Me', { careNeedName: questions.careNeedName })
      modalService.open({
        templateUrl: templateUrls.careNeedQuestionnaireModal, controller: 'CareNeedQuestionnaireCtrl',
        size: questions.isDismissalFlow ? 'DEFAULT' : 'SIZE_504', windowClass: 'modal-center-vertical', resolve: { ...questions },
      })
    },
  })
  dynamicSettingsService.memberDynamicSettings()
    .then(({ member_permissions }) => { page.hasPoints = !!member_permissions?.points_permission }, () => {})
  return page
}
export type CareNeedPage = ReturnType<typeof careNeedPage>
