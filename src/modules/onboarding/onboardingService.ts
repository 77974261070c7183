/*
 * Keeps track of a member's way through the onboarding: the last completed step, the to-do list
 * and the dialogs around them. The step is stored both in the browser and on the platform, and the
 * browser's copy is the one read here. Operations that complete a to-do go through the wrapper
 * from `firstTodo`, which adds the toast and the new count.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { inBrowser } from '@/core/storage/stored'
import { translate } from '@/core/texts/texts'
import { stillAsked } from '@/modules/registration/wizard/stillAsked'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { checkForFirstOnboardingToDoCompleted } from './firstTodo'

export interface OnboardingTodo {
  /** The kind of to-do: an id of `ONBOARDING_TODOS`, or one of the two that open a dialog. */
  title: string
  title_display: string
  description: string
  points: number
  internal_action_url?: string
}
/**
 * The answer as the platform gives it, where either list may be null or missing. `getTodosList`
 * turns it into an `OnboardingTaskList`, so other code needs no such checks.
 */
interface GivenTaskList { completed_task?: OnboardingTodo[] | null, incomplete_task?: OnboardingTodo[] | null }
export interface OnboardingTaskList { completed_task: OnboardingTodo[], incomplete_task: OnboardingTodo[] }
export interface NotificationPreference { send_phi_in_notifications: boolean, delivery_type_list: (string | number)[] }

const { APIUrls: { endpoints }, LOCAL_STORAGE_KEYS, ONBOARDING_STEPS, ONBOARDING_TODOS } = OV_CONSTANTS
const completedStep = inBrowser<string>(LOCAL_STORAGE_KEYS.onboardingStepCompleted)

export class OnboardingService {
  constructor(private services: Services) {}

  /**
   * Null means that no step is stored in this browser.
   */
  getCompletedOnboardingStep = () => completedStep.get() ?? null
  setCompletedOnboardingStep(step = '') { completedStep.set(step) }
  /** Whether the registration still has questions that come after the terms. */
  hasQuestionsLeft = () => !!stillAsked.get()

  /** Sets the local step first: it decides which page is next. */
  updateOnboardingStep(step: string) {
    // Stays set even if the request below fails, so the member isn't led back to a page they have
    // finished.
    this.setCompletedOnboardingStep(step)
    return this.services.Divurodarez.one(endpoints.set_onboarding_step).post({ onboarding_step: step })
  }

  /**
   * The cache is used only on request, so by default callers get a fresh list.
   */
  async getTodosList(query: object = {}, useCache = false): Promise<OnboardingTaskList> {
    const given = await this.services.cacheService.cacheApiCall<GivenTaskList | null>(
      endpoints.onboarding_task_list, endpoints.onboarding_task_list, OV_CONSTANTS.SERVICE_CACHE_TIME.INFINITE, useCache, query)
    return { completed_task: recordsOf(given?.completed_task), incomplete_task: recordsOf(given?.incomplete_task) }
  }

  refreshTodoList = (query?: object) => this.getTodosList(query)

  /**
   * Offers the wrapper to code that has the service at hand but doesn't import the function.
   */
  checkForFirstOnboardingToDoCompleted = checkForFirstOnboardingToDoCompleted
  /**
   * Wrapped once, when the service is created. The name is passed explicitly because an arrow
   * function given as an argument has none, and an error report would then show just the id of the
   * to-do.
   */
  markViewInsuranceTodoComplete = checkForFirstOnboardingToDoCompleted(
    ONBOARDING_TODOS.VIEW_INSURANCE.id, () => this.#complete(endpoints.markViewInsuranceTodoComplete, {}),
    'markViewInsuranceTodoComplete')
  markWellnessProgramTodoComplete = checkForFirstOnboardingToDoCompleted(
    ONBOARDING_TODOS.GO_THROUGH_WELLNESS_PROGRAM.id, () => this.#complete(endpoints.complete_wellness_program_todo),
    'markWellnessProgramTodoComplete')

  /** Completes a to-do. If the request fails, the to-do just stays open. */
  async #complete(path: string, body?: object): Promise<unknown> {
    try {
      const answer = await this.services.Divurodarez.one(path).post(body)
      // Fetches the list again in the background. The caller doesn't wait for it, and a failure
      // here doesn't turn the completed to-do into an error.
      this.refreshTodoList().catch(() => {})
      return answer
    } catch (failed) {
      // The error becomes the result, so this promise doesn't reject and callers who ignore it
      // need no `catch`.
      return failed
    }
  }

  submitNotificationPreference = (preference: NotificationPreference) =>
    this.services.Divurodarez.one(endpoints.notifications_settings.base).post(preference)

  /** Resolves with the screen that the member chose, and rejects when they chose none. */
  showVaccinationModal(): Promise<string> {
    // The button's handler refers to `dialog`, which works because it runs on a click, after the
    // constant has been assigned.
    const dialog: ModalInstance<string> = openInfoModal<string>({
      heading: translate('COVID-19 Vaccination'), image: OV_CONSTANTS.images.immunizations,
      paragraphs: [
        translate('Find, schedule, and manage appointments for COVID-19 vaccines.'), translate('Schedule and manage appointments.'),
      ],
      crossMixpanelEvent: 'Welcome - Clicked x',
      buttons: [{
        text: translate('Schedule a vaccination'), mixpanel: 'Welcome - Clicked Schedule a vaccination',
        // The value given to `close` is what `result` resolves with.
        onClick: () => dialog.close(OV_CONSTANTS.ROUTE_STATES.VACCINE_DOSES),
      }],
    })
    return dialog.result
  }

  /** Opening the main menu for the first time ends the onboarding of a member on their own account. */
  showExploreMainMenuModal() {
    const { appStorage } = this.services
    // Without stored user information this is undefined, which counts as not being the owner.
    const isOwner = appStorage.get<UserInfo>('user_info')?.is_original_user
    // Someone acting for the member, or a guest, must not end the onboarding on the member's
    // behalf.
    if (!isOwner || appStorage.get('isAdminImpersonation') || appStorage.get('is_guest_session')) return
    // The step is stored locally before the request, so opening the menu again sends nothing, even
    // if the first request failed.
    if (this.getCompletedOnboardingStep() === ONBOARDING_STEPS.MAIN_MENU_INTRO_COMPLETED) return
    // Opening the menu mustn't fail because of this request, so its error is dropped.
    this.updateOnboardingStep(ONBOARDING_STEPS.MAIN_MENU_INTRO_COMPLETED).catch(() => {})
  }
}

declare module '@/core/orvia' {
  interface Services { onboardingService: OnboardingService }
}
Orvia.service('onboardingService', (services) => new OnboardingService(services))
