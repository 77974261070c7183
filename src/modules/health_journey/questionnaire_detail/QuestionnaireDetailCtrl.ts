import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { announceChallenges } from '@/core/rest/rewards'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { useQuestionnaire } from '@/shared/questionnaire/useQuestionnaire'
import type { QuestionnaireAnswersBody } from '../questionnaireService'
import { useJourneySettings } from '../useJourneySettings'

/** The questionnaire of a challenge. Its answers complete the challenge. */
export function QuestionnaireDetailCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, journeysService, mixPanelService, questionnaireService, quizService } = services
  const { journeyId, params: wayBack, questionnaireIdentity: identity } = params as
    { journeyId?: string, params?: string, questionnaireIdentity: string }
  const challengeId = Number(params.challengeId) || undefined
  const newest = latest()
  const settings = useJourneySettings()

  const vm = reactive({
    questionnaire: useQuestionnaire({
      identity, submit,
      detail: () => questionnaireService.getQuestionnaireDetail(identity, { member_stage_challenge_id: challengeId }),
    }),
    title: computed(() => settings.value.associated_quiz_name
      || translate(Orvia.rootScope.QUESTIONNAIRE_CONSTANTS?.title_texts?.quiz_text ?? 'Quiz')),
    headline: computed(() => Orvia.rootScope.memberPermissions?.points_permission ?? true
      ? translate('Answer the following questions and earn your points!')
      : translate('Please answer the following questions.')),
    backToPreviousPage,
    goBack() {
      vm.questionnaire.forget()
      void commonUtils.goBackToState(wayBack, 'dashboard')
    },
  })

  /** Completed meanwhile, the challenge may be open again as a new copy, or not at all. */
  async function openCopy(own: number) {
    if (!Orvia.rootScope.hasCompletedChallenge) return own
    const { latest_eligible_msc_id } = await newest(quizService.getCurrentStageChallenge(own))
    Orvia.rootScope.hasCompletedChallenge = false
    return latest_eligible_msc_id
  }
  const goToJourney = () => { void commonUtils.goToState('journey_detail', { journeyId }) }

  async function submit(id: number, answers: QuestionnaireAnswersBody, token: string) {
    const mscId = challengeId && await openCopy(challengeId)
    if (challengeId && !mscId) return goToJourney()
    const { remaining_challenges_count, response_data: responseData } = await newest(
      questionnaireService.submitQuestionnaire(id, { ...answers, member_stage_challenge_id: mscId ?? undefined }, token))
    const challenge = mscId ? await newest(journeysService.getMemberStageChallengeDetail(mscId)) : undefined
    void commonUtils.goToState('questionnaire_response', {
      questionnaireIdentity: identity, responseData, hasMoreChallenges: !!remaining_challenges_count,
      memberStageChallengeId: mscId, memberStageChallengeData: challenge, challengeJustCompleted: challenge && true,
    }, 'questionnaire_questions', params)
    if (!challenge) return
    mixPanelService.trackEvent(OV_CONSTANTS.CHALLENGE_COMPLETED_MIXPANEL_TEXT, {
      name: challenge.challenge.name, challengeId: mscId,
    })
    announceChallenges({ completed_challenges: [challenge] })
  }

  async function backToPreviousPage() {
    if (!challengeId) return void commonUtils.goBackToState(wayBack, 'dashboard')
    // Nobody is kept here because the question failed.
    const mscId = await openCopy(challengeId).catch(() => challengeId)
    if (!mscId) return goToJourney()
    const copy = { challengeId: mscId }
    void commonUtils.goBackToState(wayBack, 'challenge_details', { journeyId, ...copy }, copy)
  }
  watch(() => vm.title, (title) => { if (title) Orvia.rootScope.pageTitle = title }, { immediate: true })
  return vm
}
export type QuestionnaireDetailCtrl = ReturnType<typeof QuestionnaireDetailCtrl>
