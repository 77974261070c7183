/*
 * Shows the answers to a challenge's quiz and finds the way back from them. The rows from the
 * server pass through `groupAnswers`, which makes one entry per question, and `loading` holds the
 * result or the error from which `isMissing` is derived. `leave` reads the way back only when it
 * is called.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import { levelBefore, readWayBack } from '@/core/wayBack'
import { messagesOf } from '@/shared/questionnaire/questions'
import type { ChallengeQuizResult } from '../journeysService'
import { quotedAnswers } from '../quotedAnswers'

const CARE_NEEDS = ['care_need_detail', 'care_need_detail_page']

/** Groups the rows by question, as a question with several right answers comes as several rows. */
export function groupAnswers(rows: (ChallengeQuizResult | null)[] | null) {
  const questions = new Map<number, ChallengeQuizResult[]>()
  // Rows of questions 7, 3 and 7 become two groups, sorted below as 3 and 7, and the second holds
  // both right answers of question 7.
  for (const row of recordsOf(rows)) questions.set(row.question.id, [...questions.get(row.question.id) ?? [], row])
  // A group is created together with its first row, so `own[0]` exists. Text and correctness are
  // taken from that row, the answers and details from all rows of the group.
  return [...questions.values()].sort(([a], [b]) => a!.question.id - b!.question.id).map((own) => ({
    question_text: own[0]!.question.question, has_correct_answer: !own[0]!.no_correct_answer, correctly_responded: own[0]!.is_correct,
    answer: quotedAnswers(own.map(({ correct_answer }) => correct_answer?.answer ?? '')),
    details: messagesOf(own.map(({ correct_answer }) => correct_answer ?? {})),
  }))
}

/** What the member answered in the older quiz of a challenge, and what is right. */
export function ChallengeAnswersCtrl({ commonUtils, journeysService, orviaValues }: Services, { params }: ScreenInputs) {
  // `isMissing` reads `vm` itself, so its return type has to be written out: TypeScript can't
  // infer a type that refers to itself.
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('journey_quiz_answers'),
    questions: loading(async () => groupAnswers(await journeysService.getChallengeQuizResult(params.challengeId as number))),
    isMissing: computed((): boolean => (vm.questions.error as ApiError | undefined)?.status === OV_CONSTANTS.settings.NOT_FOUND),
    failure: translateMarkup('An error occurred while loading challenge detail. Please contact us at [[email]].'),
    leave,
  })

  function leave() {
    const wayBack = readWayBack()
    // The page before the challenge. From `journey_detail` by way of the challenge, a computer
    // leads back to the challenge, a phone to `journey_detail`. Without such a page nothing is
    // skipped.
    const further = levelBefore(wayBack)
    // On the phone, or if a care need led to the challenge, the way back skips the challenge.
    const skips = further.back && (orviaValues.isMobileView || CARE_NEEDS.includes(further.back))
    const { challengeId, journeyId } = params
    void leadBack('challenge_details', { challengeId, journeyId }, { to: skips ? further : wayBack })
  }
  Orvia.rootScope.pageTitle = vm.title
  return vm
}
export type ChallengeAnswersCtrl = ReturnType<typeof ChallengeAnswersCtrl>
