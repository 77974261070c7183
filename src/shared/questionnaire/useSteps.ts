import { computed, nextTick, ref } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { focusNew } from '@/core/focusPage'
import type { Sending } from '@/core/sending/sending'
import { noteTurnedPage } from '../behaviours/refuseSecondTap'
import { useForm } from '../forms/useForm'

/** Where the member is: on a page of questions, on a screen between the questions and sending, or at the answers on record. */
export interface Place { step: number, screen: 'questions' | 'help' | 'confirm' | 'answers' }

interface Way {
  /** How many pages there are now. */
  count(): number
  /** Number of the first page: 0 if instructions come first. */
  first?(): number
  sending: Sending
  dialog?: object
}

/** The way through questions that come page by page. "Back" leads to the page before. */
export function useSteps({ count, dialog, first = () => 1, sending }: Way) {
  const form = useForm()
  const chosen = ref(0)
  const screen = ref<Place['screen']>('questions')
  const step = computed({
    // An answer can remove the last page. Before the pages have loaded, the step stays.
    get: () => Math.min(chosen.value, count() || Infinity),
    set: (next) => { chosen.value = next },
  })

  /** Shows a page from its top or from one of its questions, and focuses that for screen readers. */
  function turnTo(next: number, onScreen: Place['screen'] = 'questions', question = 0) {
    if (next > step.value) noteTurnedPage()
    step.value = next
    screen.value = onScreen
    sending.failure = undefined
    form.reset()
    void nextTick(() => {
      const page = [...document.querySelectorAll<HTMLElement>('.question-page')].at(-1)
      if (!page) return
      const start = (question && page.querySelectorAll<HTMLElement>('.questions > *')[question]) || page
      focusNew(start.querySelector<HTMLElement>(':is(h2, legend, .question-page__about):not([role="status"] *)') ?? page)
      // Focus alone doesn't move a page that already fills the view.
      start.scrollIntoView()
    })
  }
  /** Turns back to a page on which an answer is missing, and says so there. */
  function turnToMissing(next: number, question?: number) {
    turnTo(next, 'questions', question)
    form.submitted = true
    return nextTick()
  }
  function previous() {
    if (!sending.isSending) turnTo(screen.value === 'questions' ? step.value - 1 : step.value)
  }
  backBySteps(() => screen.value === 'answers' || (screen.value === 'questions' && step.value <= first()), previous, dialog)
  return { form, screen, step, turnTo, turnToMissing, previous }
}
