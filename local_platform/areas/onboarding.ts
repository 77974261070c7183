import { OV_CONSTANTS } from '@/core/constants'
import type { OnboardingTodo } from '@/modules/onboarding/onboardingService'
import type { SampleMember } from '../members'
import { wordFor } from '../platform'
import type { Handlers, Whose } from '../platform'
import type { Pages } from '../server'
import { earn } from './rewards'
import { chooseWays } from './security'

const { COMMUNICATION_PREFERENCE_TITLE, CONNECT_TO_MYCHART, ONBOARDING_TODOS: TODOS } = OV_CONSTANTS

// The app congratulates on 50 points for the first to-do, so it has to give 50.
const todos: OnboardingTodo[] = [
  {
    title: TODOS.ADD_PROVIDER.id, title_display: 'Add your providers', points: 50, internal_action_url: '/doctors/',
    description: 'Keep everyone who cares for you in one place.',
  },
  {
    title: TODOS.DIGITAL_WALLET.id, title_display: 'Add an ID card', points: 50, internal_action_url: '/id-cards/',
    description: 'Have your insurance card at hand, even offline.',
  },
  {
    title: COMMUNICATION_PREFERENCE_TITLE, title_display: 'Choose how we reach you', points: 10, internal_action_url: '',
    description: 'Text, email or a note in the app: it is up to you.',
  },
]

/**
 * Kept out of the shared lists: this one is offered through the 'insurance' setting alone.
 */
const viewInsurance: OnboardingTodo = {
  title: TODOS.VIEW_INSURANCE.id, title_display: 'View your insurance', points: 25, internal_action_url: '/claims-financials/',
  description: 'See what is covered and what you have paid.',
}
/**
 * These two follow the common to-dos in the 'all' setting and appear in no other.
 */
const ofEmployer: OnboardingTodo[] = [
  {
    title: TODOS.CONFIRM_YOUR_PROVIDER.id, title_display: 'Confirm your providers', points: 50,
    internal_action_url: '/confirm-your-providers/', description: 'We found some in your records. Are they yours?',
  },
  {
    title: TODOS.GO_THROUGH_WELLNESS_PROGRAM.id, title_display: 'Look at your wellness programs', points: 50,
    internal_action_url: '/programs/', description: 'Small steps for better days, chosen by your employer.',
  },
]

/**
 * `title` is the key that the patient portal's code passes to `completeTodo` and `reopenTodo`, so
 * both sides have to take it from the same constant.
 */
const connectPortal: OnboardingTodo = {
  title: CONNECT_TO_MYCHART, title_display: 'Connect your patient portal', points: 50, internal_action_url: '',
  description: 'Messages and results from your clinic come to you.',
}

const open: Record<Required<SampleMember>['todos'], OnboardingTodo[]> = {
  all: [...todos, ...ofEmployer], two: todos.slice(0, 2), one: todos.slice(0, 1), portal: [connectPortal], insurance: [viewInsurance],
}

/**
 * A member without the setting has no to-dos, so completing one does nothing for them.
 */
const todosOf = ({ todos }: SampleMember) => todos ? open[todos] : []

/** To-dos that have earned their points, by title; `false` for one that is to be done again. */
const todosDone = ({ member, platform }: Whose) => platform.own(member, 'todos', () => new Map<string, boolean>())
/**
 * Counts entries whatever their value, so a member whose one finished to-do was reopened still
 * passes.
 */
export const hasDoneTodo = (whose: Whose) => todosDone(whose).size > 0
export function completeTodo(whose: Whose, title: string) {
  const todo = todosOf(whose.member).find((one) => one.title === title)
  // Callers report a title without checking whether the member has that to-do, so a title that is
  // not on the list is ignored.
  if (!todo) return
  const done = todosDone(whose)
  // Asks whether the title is present, not whether it is true, so points are given once.
  // Connecting a portal earns 50; disconnecting sets the entry to false; connecting again sets it
  // to true and earns nothing more.
  if (!done.has(title)) earn(whose, todo.title_display, todo.points)
  done.set(title, true)
}
export function reopenTodo(whose: Whose, title: string) {
  const done = todosDone(whose)
  // A to-do that was never done gets no entry here. A `false` would make `completeTodo` think the
  // points had been paid.
  if (done.has(title)) done.set(title, false)
}

export const onboarding: Handlers = {
  set_onboarding_step: {
    // Stored on the session as text, whatever type the body has.
    POST: ({ body, member }) => { member.session.onboarding_step_completed = String(body.onboarding_step) },
  },
  onboarding_task_list: {
    GET: (asked) => {
      // Works on copies, so the shared to-dos keep their English titles. `title` is left as it is
      // because `isDone` looks it up in the map.
      const own = todosOf(asked.member).map((todo) => ({ ...todo, title_display: wordFor(asked, todo.title_display) }))
      const isDone = ({ title }: OnboardingTodo) => !!todosDone(asked).get(title)
      return { completed_task: own.filter(isDone), incomplete_task: own.filter((todo) => !isDone(todo)) }
    },
  },
  'notifications_settings.base': {
    POST: (asked) => {
      // The choice is saved first, so if `chooseWays` throws, the to-do stays open and gives no
      // points.
      chooseWays(asked)
      completeTodo(asked, COMMUNICATION_PREFERENCE_TITLE)
    },
  },
  markViewInsuranceTodoComplete: {
    // Repeated calls are harmless to the points, since `completeTodo` pays them once.
    POST: (asked) => completeTodo(asked, TODOS.VIEW_INSURANCE.id),
  },
  complete_wellness_program_todo: {
    POST: (asked) => completeTodo(asked, TODOS.GO_THROUGH_WELLNESS_PROGRAM.id),
  },
}

/** Stands in for the video's host and speaks with the app as its player does. */
export const pages: Pages = {
  'videos/welcome': () => `<!doctype html>
<html lang="en"><meta charset="utf-8"><title>Welcome</title>
<style>body { display: grid; height: 100vh; margin: 0; place-items: center; background: #073c48; font: 1.25rem system-ui }</style>
<button>Play the welcome video</button>
<script>
const tell = (message) => parent.postMessage(JSON.stringify(message), '*')
let isAsked = false
addEventListener('message', ({ data }) => {
  const { method, value } = JSON.parse(data)
  if (method === 'ping') tell({ method })
  if (method === 'addEventListener' && value === 'ended') isAsked = true
})
document.querySelector('button').onclick = ({ target }) => {
  target.disabled = true
  target.textContent = 'Playing …'
  setTimeout(() => { if (isAsked) tell({ event: 'ended' }) }, 3000)
}
</script>`,
}
