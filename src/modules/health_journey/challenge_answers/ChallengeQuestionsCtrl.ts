/*
 * Asks the questions of a quiz and sends all answers together. Choices live in `vm.chosen` and in
 * a draft, from which they are restored when the questions load. After a successful send the draft
 * is dropped and `showAnswers` replaces this page with the answers.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { announceChallenges } from '@/core/rest/rewards'
import { sending } from '@/core/sending/sending'
import { draftOf } from '@/core/storage/draft'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { stillOffered } from '@/shared/questionnaire/questions'
import type { Id } from '@/shared/questionnaire/records'
import { withoutNulls } from '@/shared/questionnaire/withoutNulls'

/** The older quiz of a challenge, on one page. */
export function ChallengeQuestionsCtrl({ journeysService }: Services, { params }: ScreenInputs) {
  const { challengeId, journeyId } = params as { challengeId: number, journeyId: number }
  // The id is part of the key, so the drafts of two challenges don't mix.
  const draft = draftOf<Record<number, Id[]>>(`challenge_quiz-${challengeId}`)

  const vm = reactive({
    form: useForm(),
    /** Ids of the chosen answers, by question. */
    chosen: {} as Record<number, Id[]>,
    questions: loading(async () => {
      const questions = withoutNulls(await journeysService.getChallengeQuizQuestions(challengeId) ?? [])
      const begun = draft.get()
      // `??=` keeps what is already chosen on the page if the questions load again. A begun draft
      // goes through `stillOffered`, as the question may have changed since.
      for (const question of questions) vm.chosen[question.id] ??= stillOffered(question, begun?.[question.id] ?? [])
      // Comes after the draft has been read and `chosen` filled. Before that, the record is empty
      // and could take the place of the saved choices.
      draft.keep(() => vm.chosen)
      return questions
    }),
    isMissing: computed((): boolean => (vm.questions.error as ApiError | undefined)?.status === OV_CONSTANTS.settings.NOT_FOUND),
    answering: sending(() => translateMarkup('An error occurred while submitting your answers. Please contact us at [[email]].')),
    submit,
    goBack: () => { void leadBack('challenge_details', { journeyId, challengeId }) },
  })

  const showAnswers = () => {
    // Replaces the history entry, so that going back from the answers doesn't open the answered
    // quiz again.
    void leaveFor('journey_quiz_answers', { journeyId, challengeId, params: params.params }, { replace: true })
  }
  draft.whenTaken(showAnswers)

  function submit() {
    // Object keys are strings, hence `Number`: `{ 12: [3, 4] }` becomes `[{ question: 12, answers:
    // [3, 4] }]`. A question without a choice is sent with an empty list.
    const answers = Object.entries(vm.chosen).map(([question, chosen]) => ({ question: Number(question), answers: chosen.map(Number) }))
    // `draft.forget` hangs on the request's success, so a failed send leaves the draft in place.
    return vm.answering.send(() => journeysService.updateChallengeQuestionAnswer(challengeId, answers).then(draft.forget), showAnswers, {
      success: translate('Your answers have been saved.'), failure: translate('Your answers could not be saved. Please send them again.'),
      // Takes a completion date on the server as proof that the answers have arrived. Without one
      // it returns undefined and keeps the draft.
      async found() {
        const challenge = await journeysService.getMemberStageChallengeDetail(challengeId)
        if (!challenge.completed_date) return
        draft.forget()
        announceChallenges({ completed_challenges: [challenge] })
        return true
      },
    })
  }
  return vm
}
export type ChallengeQuestionsCtrl = ReturnType<typeof ChallengeQuestionsCtrl>
