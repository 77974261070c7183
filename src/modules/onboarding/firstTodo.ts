/*
 * Finds out whether an operation completed the member's first to-do, and shows a toast if so. The
 * wrapper reads the member's flag before the operation and once more afterwards: the change from
 * false to true is what earns the toast. All of this runs beside the operation, so its result or
 * error reaches the caller unchanged.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

const { images, ONBOARDING_TODOS: TODOS } = OV_CONSTANTS
const FIRST = 'You completed your first to-do!'

/**
 * To-dos with an image or heading of their own, by id. Any other gets the trophy and the general
 * heading.
 */
const toasts: Record<string, { image: string, heading: string }> = {
  [TODOS.VIEW_INSURANCE.id]: { image: images.insurance, heading: FIRST },
  [TODOS.GO_THROUGH_WELLNESS_PROGRAM.id]: { image: images.explainerModals.wellnessProgram, heading: 'Started your wellness plan!' },
  [TODOS.CONNECT_INSURANCE.id]: { image: images.insurance, heading: 'You Connected Your Insurance.' },
  [TODOS.DIGITAL_WALLET.id]: { image: images.digitalWalletExplainer, heading: FIRST },
  [TODOS.SET_KINFOLD_PERMISSIONS.id]: { image: images.kinfold, heading: 'You’ve added to your [[kfTerm]]!' },
}

function toast(todo: string) {
  const { kinfold_term, memberPermissions } = Orvia.rootScope
  const { image, heading } = toasts[todo] ?? { image: images.trophyInHand, heading: FIRST }
  return {
    type: OV_CONSTANTS.TOASTS_TYPES.todo,
    image,
    heading: translate(heading, { kfTerm: kinfold_term }),
    body: memberPermissions?.points_permission === true
      ? translate('You just earned [[points]] points!', { points: OV_CONSTANTS.FIRST_ONBOARDING_TODO_POINTS }) : '',
  }
}

/**
 * With `refresh` the settings are fetched anew, as the cached ones may date from before the
 * operation. A missing `member_info` counts as no to-do completed.
 */
const readFlag = (refresh = false) => {
  const { dynamicSettingsService } = Orvia.services
  const settings = refresh
    ? dynamicSettingsService.refreshMemberDynamicSettingsCache() : dynamicSettingsService.memberDynamicSettings()
  return settings.then(({ member_info }) => !!member_info?.is_first_onboarding_todo_completed)
}

async function announce(todo: string, request_name: string) {
  // The platform has the last word: if its flag is still false, the member sees nothing and the
  // mismatch is reported.
  if (await readFlag(true)) Orvia.rootScope.notification.next(toast(todo))
  else {
    Orvia.services.commonUtils.captureException(
      'Onboarding todo not completed in request', { request_name })
  }
}

/**
 * Wraps an operation that completes a to-do, to show a toast after the member's very
 * first one. `counts` says whether a call completes the to-do; error reports use `name`.
 */
export function checkForFirstOnboardingToDoCompleted<Args extends unknown[], Result>(
  todo: string, operation: (...args: Args) => Promise<Result>, name = operation.name,
  counts: (...args: Args) => boolean = () => true,
): (...args: Args) => Promise<Result> {
  return async (...args) => {
    // Must start before the operation, which may itself turn the flag to true. A failed reading
    // counts as true, so in doubt there is no toast.
    const before = readFlag().catch(() => true)
    // If this rejects, the rest is skipped and the caller gets the error.
    const result = await operation(...args)
    if (counts(...args)) {
      // Not awaited, so a slow settings request can't hold up the result. The count is updated
      // whether or not there was a toast, and the last `catch` keeps failures from becoming
      // unhandled rejections.
      before.then((hadOne) => hadOne ? undefined : announce(todo, name || todo))
        .finally(() => Orvia.services.commonUtils.updateNotificationTodoCount()).catch(() => {})
    }
    return result
  }
}
