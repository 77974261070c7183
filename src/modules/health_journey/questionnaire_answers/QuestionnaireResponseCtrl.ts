import { computed, reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { levelBefore, readWayBack } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'
import { updateDateTimeAnswersFormat } from '@/shared/commonUtils/dates/updateDateTimeAnswersFormat'
import { messagesOf } from '@/shared/questionnaire/questions'
import type { QuestionnaireResponseItem } from '@/shared/questionnaire/records'
import { withoutNulls } from '@/shared/questionnaire/withoutNulls'
import type { MemberStageChallenge } from '../journeysService'
import { quotedAnswers } from '../quotedAnswers'
import { useJourneySettings } from '../useJourneySettings'

const LISTS_OF_CHALLENGES = ['program_detail', 'care_need_detail', 'journey_detail']

interface Given {
  questionnaireIdentity: string
  memberStageChallengeId?: string
  /** Passed on by the questionnaire. Otherwise fetched from the platform. */
  responseData?: QuestionnaireResponseItem[]
  memberStageChallengeData?: MemberStageChallenge
}

/** The member's answers to a questionnaire, and after a challenge the way to the next one. */
export function QuestionnaireResponseCtrl(services: Services, { params }: ScreenInputs) {
  const { journeysService, questionnaireService } = services
  const given = params as unknown as Given
  const mscId = Number(given.memberStageChallengeId) || undefined
  const settings = useJourneySettings()

  async function receive() {
    const [challenge, items] = await Promise.all([
      // If the challenge can't be loaded, the answers still show: only the way back needs it.
      given.memberStageChallengeData ?? (mscId && journeysService.getMemberStageChallengeDetail(mscId).catch(() => undefined)),
      given.responseData ?? questionnaireService.getQuestionnaireResponse(
        given.questionnaireIdentity, { member_stage_challenge_id: mscId }),
    ])
    return {
      challenge: challenge || undefined,
      questions: withoutNulls(recordsOf(items)).map(({ answers = [], ...item }) => ({
        ...item, answer: quotedAnswers(answers.map(({ answer }) => updateDateTimeAnswersFormat(answer))),
        details: messagesOf(answers),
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
    goToDashboard: () => { void leaveFor('dashboard') },
  })

  /** Leads back to the page before the questionnaire, which is answered already. */
  function redirectToPreviousPage() {
    const { id: challengeId, my_health_journey_id: journeyId } = vm.received.data?.challenge ?? {}
    const further = { to: levelBefore(readWayBack()) }
    if (!challengeId) void leadBack('dashboard', {}, further)
    else void leadBack('challenge_details', { challengeId, journeyId }, further)
  }

  /** Leads to the list that the challenge was opened from, however many screens lie between. */
  function redirectToChallengeListState() {
    let list: BackParams = {}
    for (let level = readWayBack(); level.back; level = levelBefore(level)) {
      if (LISTS_OF_CHALLENGES.includes(level.back)) list = level
    }
    void leadBack('journeys', {}, { to: list })
  }
  titlePage(() => vm.title)
  return vm
}
export type QuestionnaireResponseCtrl = ReturnType<typeof QuestionnaireResponseCtrl>
