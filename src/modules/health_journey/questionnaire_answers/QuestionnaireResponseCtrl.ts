import { computed, reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { updateDateTimeAnswersFormat } from '@/shared/commonUtils/dates/updateDateTimeAnswersFormat'
import type { MemberStageChallenge } from '../journeysService'
import type { QuestionnaireResponseItem } from '../questionnaireService'
import { quotedAnswers } from '../quotedAnswers'
import { useJourneySettings } from '../useJourneySettings'

const LISTS_OF_CHALLENGES = ['program_detail', 'care_need_detail', 'journey_detail']

interface Given {
  questionnaireIdentity: string
  memberStageChallengeId?: string
  /** What the questionnaire hands over; whoever comes later asks the platform. */
  responseData?: QuestionnaireResponseItem[]
  memberStageChallengeData?: MemberStageChallenge
}

/** The member's answers to a questionnaire, and after a challenge the way to the next one. */
export function QuestionnaireResponseCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, journeysService, questionnaireService } = services
  const given = params as unknown as Given
  const { responseData: _items, memberStageChallengeData: _challenge, ...address } = params
  const mscId = Number(given.memberStageChallengeId) || undefined
  const settings = useJourneySettings()

  async function receive() {
    const [challenge, items] = await Promise.all([
      given.memberStageChallengeData ?? (mscId && journeysService.getMemberStageChallengeDetail(mscId)),
      given.responseData ?? questionnaireService.getQuestionnaireResponse(
        given.questionnaireIdentity, { member_stage_challenge_id: mscId }),
    ])
    return {
      challenge: challenge || undefined,
      questions: items.map(({ answers = [], ...item }) => ({
        ...item, answer: quotedAnswers(answers.map(({ answer }) => updateDateTimeAnswersFormat(answer))),
        details: answers[0]?.message,
      })),
    }
  }

  const vm = reactive({
    title: computed(() => settings.value.associated_quiz_name || translate('Challenge Quiz')),
    journeyItemName: computed(() => settings.value.objective_name || translate('Challenge')),
    challengeJustCompleted: !!params.challengeJustCompleted,
    hasMoreChallenges: !!params.hasMoreChallenges,
    received: loading(receive),
    redirectToPreviousPage, redirectToChallengeListState,
    goToDashboard: () => { void commonUtils.goToState('dashboard') },
  })

  /** Past the questionnaire, which has been answered. */
  function redirectToPreviousPage() {
    const { careNeedId } = commonUtils.decodeParams(params.params)
    const challenge = vm.received.data?.challenge
    if (careNeedId) void commonUtils.goToState('care_need_detail', { careNeedId }, 'questionnaire_response', address)
    else if (!challenge) commonUtils.doubleBackToState(params.params, 'dashboard')
    else {
      const { id: challengeId, my_health_journey_id: journeyId } = challenge
      commonUtils.doubleBackToState(params.params, 'challenge_details', { challengeId, journeyId })
    }
  }

  /** To the list that the challenge came from, however many screens lie between. */
  function redirectToChallengeListState() {
    let list: { state: string, params?: object } = { state: 'journeys' }
    let level = commonUtils.decodeParams(params.params)
    while (level.back) {
      if (LISTS_OF_CHALLENGES.includes(level.back)) list = { state: level.back, params: level.params }
      level = commonUtils.decodeParams(level.params?.params)
    }
    void commonUtils.goToState(list.state, { ...list.params })
  }
  watch(() => vm.title, (title) => { if (title) Orvia.rootScope.pageTitle = title }, { immediate: true })
  return vm
}
export type QuestionnaireResponseCtrl = ReturnType<typeof QuestionnaireResponseCtrl>
