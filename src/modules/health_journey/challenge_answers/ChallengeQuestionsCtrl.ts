import { reactive } from 'vue'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'
import type { Id } from '@/shared/questionnaire/questions'

/** The older quiz of a challenge, on one page. */
export function ChallengeQuestionsCtrl({ commonUtils, journeysService }: Services, { params }: ScreenInputs) {
  const { challengeId, journeyId } = params as { challengeId: number, journeyId: number }
  const newest = latest()

  const vm = reactive({
    form: useForm(),
    /** Answers by question. */
    chosen: {} as Record<number, Id[]>,
    questions: loading(async () => {
      const [questions] = await journeysService.getChallengeQuizQuestionResult(challengeId)
      for (const { id } of questions) vm.chosen[id] ??= []
      return questions
    }),
    error: undefined as Markup | undefined,
    submit,
    goBack: () => { void commonUtils.goBackToState(params.params, 'challenge_details', { journeyId, challengeId }) },
  })

  async function submit() {
    vm.error = undefined
    try {
      await newest(journeysService.updateChallengeQuestionAnswer(
        challengeId, Object.entries(vm.chosen).map(([question, answers]) => ({
          question: Number(question), answers: answers.map(Number),
        }))))
      void router.stateService.go('journey_quiz_answers', { journeyId, challengeId, params: params.params }, { location: 'replace' })
    } catch {
      vm.error = translateMarkup('An error occurred while submitting your answers. Please contact us at [[email]].')
    }
  }
  return vm
}
export type ChallengeQuestionsCtrl = ReturnType<typeof ChallengeQuestionsCtrl>
