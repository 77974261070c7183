import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { announceChallenges } from '@/core/rest/rewards'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import type { QuestionnaireAnswersBody, SubmittedQuestionnaire } from '@/shared/questionnaire/records'
import { useQuestionnaire } from '@/shared/questionnaire/useQuestionnaire'
import type { MemberStageChallenge } from '../journeysService'
import { useJourneySettings } from '../useJourneySettings'
import { pastAsker } from './pastAsker'

/** The questionnaire of a challenge. Its answers complete the challenge. */
export function QuestionnaireDetailCtrl(services: Services, { params }: ScreenInputs) {
  const { journeysService, mixPanelService, questionnaireService, quizService } = services
  const { journeyId, questionnaireIdentity: identity } = params as { journeyId?: string, questionnaireIdentity: string }
  const challengeId = Number(params.challengeId) || undefined
  /** The member's copy of the challenge that the answers go to. */
  let mscId: number | null | undefined = challengeId
  /** Whether the answers have been sent. Only then does a completed challenge prove that they arrived. */
  let haveGoneOut = false
  const settings = useJourneySettings()
  const leaving = latest()

  const vm = reactive({
    questionnaire: useQuestionnaire({
      identity, submit, sent, isSaved: (answer) => !!answer, found: challengeId ? findCompleted : undefined,
      taken: challengeId ? () => sent({}) : undefined,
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
      void leadBack('dashboard')
    },
  })

  /** Id of the open copy of the challenge. If the challenge was completed meanwhile, that is a new copy, or there is none. */
  async function openCopy(own: number) {
    if (!Orvia.rootScope.hasCompletedChallenge) return own
    const { latest_eligible_msc_id } = await quizService.getCurrentStageChallenge(own)
    Orvia.rootScope.hasCompletedChallenge = false
    return latest_eligible_msc_id
  }
  const goToJourney = () => { void leaveFor('journey_detail', { journeyId }, { replace: true }) }

  interface Sent { reply?: SubmittedQuestionnaire, challenge?: MemberStageChallenge }
  /** Sends nothing if the challenge isn't open any more. */
  async function submit(id: number, answers: QuestionnaireAnswersBody, token: string): Promise<Sent | undefined> {
    mscId &&= await openCopy(mscId)
    if (challengeId && !mscId) return
    haveGoneOut = true
    const reply = await questionnaireService.submitQuestionnaire(id, { ...answers, member_stage_challenge_id: mscId ?? undefined }, token)
    // The answers are saved, even if the challenge can't be loaded.
    const challenge = mscId ? await journeysService.getMemberStageChallengeDetail(mscId).catch(() => undefined) : undefined
    if (challenge) tell(challenge)
    return { reply, challenge }
  }
  async function findCompleted(): Promise<Sent | undefined> {
    if (!haveGoneOut) return
    const challenge = await journeysService.getMemberStageChallengeDetail(mscId!)
    if (!challenge.completed_date) return
    tell(challenge)
    return { challenge }
  }
  function tell(challenge: MemberStageChallenge) {
    mixPanelService.trackEvent(OV_CONSTANTS.CHALLENGE_COMPLETED_MIXPANEL_TEXT, { name: challenge.challenge.name, challengeId: challenge.id })
    announceChallenges({ completed_challenges: [challenge] })
  }
  function sent(answer?: Sent) {
    if (!answer) return goToJourney()
    const { challenge, reply } = answer
    void openPage('questionnaire_response', {
      questionnaireIdentity: identity, responseData: reply?.response_data, hasMoreChallenges: !!reply?.remaining_challenges_count,
      memberStageChallengeId: mscId, memberStageChallengeData: challenge, challengeJustCompleted: mscId ? true : undefined,
    }, { replace: true, wayBack: mscId ? undefined : pastAsker() })
  }

  async function backToPreviousPage() {
    const own = mscId
    if (!own) return void leadBack('dashboard')
    // If the request fails, "Back" leads to the known copy.
    const open = await leaving(openCopy(own)).catch(() => own)
    if (!open) return goToJourney()
    const copy = { challengeId: open }
    void leadBack('challenge_details', { journeyId, ...copy }, { with: copy })
  }
  titlePage(() => vm.title)
  return vm
}
export type QuestionnaireDetailCtrl = ReturnType<typeof QuestionnaireDetailCtrl>
