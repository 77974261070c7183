import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { sendQuietly, whenSent } from '@/core/sending/sending'
import { whileHere } from '@/core/whileHere'
import type { OnboardingTodo } from '../onboardingService'

const { ONBOARDING_STEPS: { INTRO_COMPLETED, NOT_STARTED, TO_DO_LIST_CHECKED }, ONBOARDING_TODOS } = OV_CONSTANTS
/** Opens the form at once, not a dialog over the list of medicines. */
const SHORTER_WAYS: Record<string, string | undefined> = {
  '/medications-pharmacies/prescriptions/?isAddNewMedicationModal': '/add-medication/',
}

export function OnboardingTodoListCtrl(services: Services, { params }: ScreenInputs) {
  const { dynamicSettingsService, loginFactory, onboardingService } = services
  const here = whileHere()

  async function load() {
    const [{ incomplete_task: todos }, settings] = await here(Promise.all([
      onboardingService.getTodosList({ onboarding_flow: true }),
      // The settings only say whether there are points, so the page opens without them, too.
      dynamicSettingsService.memberDynamicSettings().catch(() => undefined),
    ]))
    if (!todos.length) skip([NOT_STARTED, INTRO_COMPLETED])
    const { points_permission, rewards_permission } = settings?.member_permissions?.reward_system_permission ?? {}
    return { todos, hasPoints: !!points_permission, hasRewards: !!rewards_permission }
  }

  /** Notes that the member has seen the list, if that is their next step. */
  function markSeen(from = [INTRO_COMPLETED]) {
    if (!from.includes(onboardingService.getCompletedOnboardingStep() ?? '')) return
    sendQuietly(onboardingService.updateOnboardingStep(TO_DO_LIST_CHECKED))
  }

  /** Opens the screen of a to-do, if it has one. The others just wait on the dashboard. */
  function open({ internal_action_url: url, points, title }: OnboardingTodo) {
    markSeen()
    if (!url) return
    const path = SHORTER_WAYS[url] ?? url
    const isConfirmation = title === ONBOARDING_TODOS.CONFIRM_YOUR_PROVIDER.id
    const query = isConfirmation ? `?onboardingFlow=true&points=${points}` : ''
    openPath(path + query)
  }

  function skip(from?: string[]) {
    markSeen(from)
    const next = String(params.next || 'dashboard')
    void loginFactory.redirectUser(next, next === 'dashboard' ? { registrationComplete: true } : nextParams(params.params))
  }

  const list = loading(load)
  whenSent(() => list.load())
  return { list, open, skip }
}
export type OnboardingTodoListCtrl = ReturnType<typeof OnboardingTodoListCtrl>

/**
 * Decodes the next page's parameters, which some flows encode twice. A
 * record with `back` is a way back, not parameters, so it is ignored.
 */
function nextParams(encoded: unknown): RouteParams {
  const { decodeParams } = Orvia.services.commonUtils
  const { back, ...wanted } = decodeParams(encoded)
  if (back || Object.keys(wanted).length) return back ? {} : wanted
  try {
    return decodeParams(JSON.parse(decodeURIComponent(String(encoded))))
  } catch {
    return {}
  }
}
