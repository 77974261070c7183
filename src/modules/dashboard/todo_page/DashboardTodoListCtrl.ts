import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { openPath } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { sameSession } from '@/core/storage/sameSession'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { OnboardingTaskList, OnboardingTodo } from '@/modules/onboarding/onboardingService'
import { todoPath } from './todoPath'

const { COMMUNICATION_PREFERENCE_TITLE, CONNECT_TO_MYCHART, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

/** What the platform suggests to the member, and what they have done of it. */
export function DashboardTodoListCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, modalService, myChartUtils, notificationService, onboardingService, userInteractionService } = services
  const lists = reactive<Required<OnboardingTaskList>>({ completed_task: [], incomplete_task: [] })

  const vm = reactive({
    ajaxLoading: true,
    apiError: undefined as Markup | undefined,
    isCompleted: computed(() => !!params.completed),
    todos: computed(() => params.completed ? lists.completed_task : lists.incomplete_task),
    completedTasksExist: computed(() => lists.completed_task.length > 0),
    init, completeTask,
    showCompletedTasks: () => { void router.stateService.go('.', { completed: true }) },
    goBack: () => { void router.stateService.go('.', { completed: null }) },
    getMixpanelEventName: (title: string) => `${isVelmont() ? '' : 'Onboarding - To-Do List - '}Clicked ${title}`,
  })

  async function init() {
    vm.ajaxLoading = true
    vm.apiError = undefined
    const isStillHere = sameSession()
    try {
      const { completed_task = [], incomplete_task = [] } = await onboardingService.getTodosList()
      Object.assign(lists, { completed_task, incomplete_task })
      if (isStillHere()) notificationService.getNotificationsLocalData().todo_count = incomplete_task.length
    } catch (error) {
      if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
        vm.apiError = translateMarkup(
          'An error occurred while loading to-dos. Please refresh. If problem persists, please contact us at [[emailLink]]')
      }
    }
    vm.ajaxLoading = false
  }

  function completeTask(todo: OnboardingTodo) {
    const path = todoPath(todo)
    if (path) openPath(path)
    else if (todo.title === COMMUNICATION_PREFERENCE_TITLE) {
      modalService.open({
        templateUrl: templateUrls.communicationPreferenceModal, controller: 'CommunicationPreferenceCtrl', size: 'SIZE_400',
      })
    } else if (todo.title === CONNECT_TO_MYCHART) myChartUtils.openConnectMychartModal().then(init, () => {})
  }

  /** Whoever comes by another way has found the list without it. */
  function introduce() {
    const key = USER_INTERACTIONS.SHOW_TODO_EXPLAINER_MODAL
    if (!params.showExplainerModal) return userInteractionService.markInteractionComplete(key)
    return userInteractionService.openExplainerModal(key, {
      templateUrl: templateUrls.genericInfoModal, controller: 'TodoExplainerModalCtrl',
    })
  }

  void init()
  if (!isVelmont()) void introduce()
  return vm
}
export type DashboardTodoListCtrl = ReturnType<typeof DashboardTodoListCtrl>
