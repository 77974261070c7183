import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { OnboardingTodo } from '../onboardingService'

const { ONBOARDING_STEPS: { INTRO_COMPLETED, TO_DO_LIST_CHECKED }, ONBOARDING_TODOS, SUPPORT_EMAIL } = OV_CONSTANTS
/** The list of medicines would open first, and the dialog only over it. */
const SHORTER_WAYS: Record<string, string | undefined> = {
  '/medications-pharmacies/prescriptions/?isAddNewMedicationModal': '/add-medication/',
}

/** What a new member could do first. */
export function OnboardingTodoListCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, dynamicSettingsService, loginFactory, onboardingService } = services
  const vm = reactive({
    ajaxLoading: true,
    todos: [] as OnboardingTodo[],
    rewardsPermission: false,
    pointsPermission: false,
    apiError: undefined as Markup | undefined,
    open, skip,
  })

  async function load() {
    try {
      const [{ incomplete_task = [] }, { member_permissions }] = await Promise.all([
        onboardingService.getTodosList({ onboarding_flow: true }), dynamicSettingsService.memberDynamicSettings(),
      ])
      const { points_permission, rewards_permission } = member_permissions?.reward_system_permission ?? {}
      Object.assign(vm, {
        todos: incomplete_task, pointsPermission: !!points_permission, rewardsPermission: !!rewards_permission,
      })
      if (incomplete_task.length) vm.ajaxLoading = false
      else {
        await onboardingService.updateOnboardingStep(TO_DO_LIST_CHECKED).catch(() => {})
        leave()
      }
    } catch (error) {
      vm.ajaxLoading = false
      if (commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
      vm.apiError = translateMarkup(
        'An error occurred while loading to-dos. Please refresh. If problem persists, please contact us at [[emailLink]]',
        { emailLink: markup`<a href="mailto:${SUPPORT_EMAIL}">${SUPPORT_EMAIL}</a>` })
    }
  }

  /** Whatever the member does with the list, it has been seen. */
  function markSeen() {
    if (onboardingService.getCompletedOnboardingStep() !== INTRO_COMPLETED) return
    onboardingService.updateOnboardingStep(TO_DO_LIST_CHECKED).catch(() => {})
  }

  function open({ internal_action_url: url = '', points, title }: OnboardingTodo) {
    markSeen()
    const path = SHORTER_WAYS[url] ?? url
    const isConfirmation = path && title === ONBOARDING_TODOS.CONFIRM_YOUR_PROVIDER.id
    const query = isConfirmation ? `?onboardingFlow=true&points=${points}` : ''
    openPath(path + query)
  }

  function skip() {
    markSeen()
    leave()
  }

  function leave() {
    const next = String(params.next ?? 'dashboard')
    void loginFactory.redirectUser(next, next === 'dashboard' ? { registrationComplete: true } : nextParams(params.params))
  }

  void load()
  return vm
}
export type OnboardingTodoListCtrl = ReturnType<typeof OnboardingTodoListCtrl>

/** Some flows encode them twice; a mere way back holds none. */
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
