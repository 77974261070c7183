import { computed, reactive, shallowRef, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { followAction } from '@/shared/commonUtils/navigation/followAction'
import type { QuestionnaireResultContent } from '@/shared/questionnaire/records'
import { tellOfArchive, useQuestionnaire } from '@/shared/questionnaire/useQuestionnaire'
import { withoutNulls } from '@/shared/questionnaire/withoutNulls'
import { useJourneySettings } from '../useJourneySettings'
import { pastAsker } from './pastAsker'

const {
  APIUrls: { endpoints }, CLIENT_SLUGS, DAILY_CHECK_IN_THRESHOLD_SCORE, QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS, RTW_COMMON_MIXPANEL_TEXT,
} = OV_CONSTANTS
const CLIENTS_WITH_CHECKERS: (string | undefined)[] = [CLIENT_SLUGS.BROOKHALE_EMPLOYEE, CLIENT_SLUGS.BROOKHALE_NON_PLAN]
const RESULT = 'result_content'

/** A questionnaire without a challenge, such as the check-in before work. Some end with a result: a text with buttons. */
export function AssessmentCtrl({ mixPanelService, questionnaireService }: Services, { params }: ScreenInputs) {
  const identity = params.questionnaireIdentity as string
  const settings = useJourneySettings()
  const result = shallowRef<Loading<QuestionnaireResultContent>>()

  /** The result, requested while the answers are being sent. */
  let coming: Promise<QuestionnaireResultContent> | undefined
  const questionnaire = useQuestionnaire({
    identity, isBack: params.currentSection === RESULT,
    submit(...answers) {
      if (questionnaire.received.data!.has_result_content) {
        coming = questionnaireService.getQuestionnaireResultContent(...answers)
        // Ignore a failure here: `showResult` handles it, if the answers were saved.
        coming.catch(() => {})
      }
      return questionnaireService.submitAssessment(...answers)
    },
    detail: () => questionnaireService.getQuestionnaireDetail(identity, {}, endpoints.questionnaire.assessment_base),
    sent(reply) {
      if (questionnaire.received.data!.has_result_content) return showResult()
      void openPage('questionnaire_response', {
        questionnaireIdentity: identity, responseData: reply?.response_data, hasMoreChallenges: !!reply?.remaining_challenges_count,
      }, { replace: true, wayBack: pastAsker() })
    },
  })
  const vm = reactive({
    questionnaire,
    title: computed(() => settings.value.associated_quiz_name || questionnaire.received.data?.title),
    headline: computed(() => translate('Please answer the following questions.')),
    result,
    /** Symptom checkers, offered after a check-in with a low score. */
    checkers: computed(() => {
      const { button_urls = {}, score = 0 } = result.value?.data ?? {}
      const isOffered = CLIENTS_WITH_CHECKERS.includes(Orvia.rootScope.clientSlug) && score < DAILY_CHECK_IN_THRESHOLD_SCORE
      return isOffered ? [
        { text: 'MyChart Symptom Checker', url: button_urls.mychart_symptom_checker_url },
        { text: 'Tidra Symptom Checker', url: button_urls.tidra_symptom_checker_url },
      ].filter(({ url }) => url) : []
    }),
    openChecker({ text, url }: { text: string, url?: string }) {
      mixPanelService.trackEvent(`${RTW_COMMON_MIXPANEL_TEXT} - Daily Check-in Assessment - Clicked ${text}`)
      return follow(url!)
    },
    follow,
    backToPreviousPage,
    goBack() {
      questionnaire.forget()
      backToPreviousPage()
    },
  })

  /** Once there is a result, "Back" also skips the page that led to the questionnaire. */
  function backToPreviousPage() { void leadBack('dashboard', {}, { further: !!result.value }) }

  function showResult() {
    result.value = loading(async () => {
      const asked = coming ?? questionnaireService.getQuestionnaireResultContent(...questionnaire.submission())
      coming = undefined
      const content = await asked.catch(turnedAway)
      if (!content.content) throw new Error('There is no result.')
      return withoutNulls(content)
    })
  }
  function turnedAway(error: ApiError): never {
    if (error.status === QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS) tellOfArchive(error)
    throw error
  }
  async function follow(path: string) {
    questionnaire.keep()
    // Note the result in the address, so that "Back" reopens it. Other links open the questions.
    await noteInAddress({ currentSection: RESULT })
    return followAction(path, true)
  }

  watch(() => questionnaire.received.data, (detail) => {
    if (detail?.has_result_content && (detail.exclude_questionnaire || questionnaire.screen === 'answers')) showResult()
  })
  titlePage(() => vm.title)
  return vm
}
export type AssessmentCtrl = ReturnType<typeof AssessmentCtrl>
