import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { pathOpens } from '@/core/guard/pathOpens'
import { loading } from '@/core/loading/loading'
import { openPath } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import type { OnboardingTodo } from '@/modules/onboarding/onboardingService'
import { todoPath } from './todoPath'

const { COMMUNICATION_PREFERENCE_TITLE, CONNECT_TO_MYCHART, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

/** The platform's suggestions to the member, open or completed. */
export function DashboardTodoListCtrl(services: Services, { params }: ScreenInputs) {
  const { modalService, myChartUtils, notificationService, onboardingService, userInteractionService } = services
  const lists = loading(async () => {
    const todos = await onboardingService.getTodosList()
    // Keeps the shared to-do count in step with the list at each load. Open to-dos alone are
    // counted.
    notificationService.getNotificationsLocalData().todo_count = todos.incomplete_task.length
    return todos
  })

  const vm = reactive({
    lists,
    isCompleted: computed(() => !!params.completed),
    title: computed((): string => translate(params.completed ? 'Completed To-dos' : 'To-do List')),
    todos: computed(() => lists.data?.[params.completed ? 'completed_task' : 'incomplete_task'] ?? []),
    completedTasksExist: computed(() => !!lists.data?.completed_task.length),
    mayComplete, completeTask,
    showCompletedTasks: () => show(true),
    goBack: () => show(null),
    // For the title "Sleep" this gives "Clicked Sleep" in the Velmont edition and "Onboarding -
    // To-Do List - Clicked Sleep" elsewhere.
    getMixpanelEventName: (title: string) => `${isVelmont() ? '' : 'Onboarding - To-Do List - '}Clicked ${title}`,
  })

  function show(completed: true | null) {
    window.scrollTo(0, 0)
    // The dot stands for the current state, so the page stays and just the parameter changes. Null
    // brings back the open to-dos.
    void router.stateService.go('.', { completed })
  }

  /** Whether the to-do opens a page or a dialog. Helpers may lack the right to it. */
  function mayComplete(todo: OnboardingTodo): boolean {
    // The order matches completeTask: the path goes first and the title counts just without one. A
    // to-do with neither a path nor a known title can't be completed here.
    const path = todoPath(todo)
    if (path) return pathOpens(path)
    return todo.title === CONNECT_TO_MYCHART ? mayChange('doctors') : todo.title === COMMUNICATION_PREFERENCE_TITLE && mayChange('profileSettings')
  }
  function completeTask(todo: OnboardingTodo) {
    const path = todoPath(todo)
    if (path) openPath(path)
    else if (todo.title === COMMUNICATION_PREFERENCE_TITLE) {
      modalService.open({
        templateUrl: templateUrls.communicationPreferenceModal, controller: 'CommunicationPreferenceCtrl', size: 'SIZE_400',
      })
    } else if (todo.title === CONNECT_TO_MYCHART) myChartUtils.openConnectMychartModal().then(() => lists.load(), () => {})
  }

  /** Opens the explainer if the link to the list requests it. Otherwise marks it as seen. */
  function introduce() {
    const key = USER_INTERACTIONS.SHOW_TODO_EXPLAINER_MODAL
    // WhatToDoNextModalCtrl links here with showExplainerModal set to false, so coming from there
    // marks the explainer as seen.
    if (!params.showExplainerModal) return userInteractionService.markInteractionComplete(key)
    return userInteractionService.openExplainerModal(key, {
      templateUrl: templateUrls.genericInfoModal, controller: 'TodoExplainerModalCtrl',
    })
  }

  // Passed as a function, so that the title can follow the switch between open and completed
  // to-dos.
  titlePage(() => vm.title)
  // A change that is still being sent may complete a to-do, so reload the lists afterwards.
  whenSent(() => lists.load())
  // In the Velmont edition the explainer is neither opened nor marked.
  if (!isVelmont()) void introduce()
  return vm
}
export type DashboardTodoListCtrl = ReturnType<typeof DashboardTodoListCtrl>
