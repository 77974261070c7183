import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

/** A program as a row of the list. Its page opens by `id`, its child programs load by `program_id`. */
export interface WellnessProgram {
  id: number
  program_id: number | string
  program_name: string
  /** Points earned; missing until the program is rewarded. */
  reward_points?: number
  reward_name?: string
  completed_challenges_count?: number
  total_challenges?: number
  completed_at?: string | null
  hide_program_start_text?: boolean
  internal_redirect_url?: string | null
  redirect_to_knowledge_center?: boolean
  knowledge_center_url?: string | null
  is_child_programs_exist?: boolean
  landing_page_description?: string
  program_landing_image?: string | null
}
export interface WellnessProgramList {
  programs?: WellnessProgram[]
  program_start_year?: number
  program_end_year?: number
  total_rewards_earned?: number | null
  parent_program_title?: string
}

export interface ProgramChallenge {
  /** Without an id the challenge can't be opened. */
  id?: number
  order: number
  program_challenge_name?: string
  challenge_name?: string
  completed_date?: string | null
  time_frame_limited?: boolean
}
export interface ProgramQuarter {
  quarter_number: number
  detail_available: boolean
  quarter_start_date: string
  quarter_end_date: string
  challenges?: ProgramChallenge[] | null
  /** Challenges of the health journey completed in this quarter, and the goal. */
  total_completed_challenge: number
  max_completed_challenge_count: number
}
export interface WellnessProgramDetail {
  program_title: string
  program_description?: string
  program_detail_image?: string | null
  completed_challenges_count?: number
  total_challenges?: number
  time_frame_end?: string | null
  yearly_challenges?: ProgramChallenge[] | null
  quarter_challenges_detail?: Record<string, ProgramQuarter> | null
}

const { APIUrls: { endpoints }, MODAL_SIZE, ONBOARDING_TODOS, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS
const INTRODUCTION = USER_INTERACTIONS.SHOW_WELLNESS_PROGRAM_EXPLAINER_MODAL
/** The introduction is dismissed with this reason when members leave it for the main menu. */
export const TO_MAIN_MENU = 'main menu'

export class ProgramsService {
  constructor(private services: Services) {}
  #part = (...path: (string | number)[]) => this.services.Divurodarez.one(...path).inBackground()

  getProgramsList = () => this.#part(endpoints.programs.list).get<WellnessProgramList>()
  getChildProgramsList = (query: Pick<WellnessProgram, 'program_id'>) => this.#part(endpoints.child_programs).get<WellnessProgramList>(query)
  getProgramsDetail = (id: number, isChild: boolean) =>
    this.#part(endpoints.programs.list, id).get<WellnessProgramDetail>(isChild ? { program_id: id } : {})

  /** Opens the introduction. Seeing it completes a to-do, unless the member leaves it for the main menu. */
  async openWellnessProgramExplainerModal(clientName?: string) {
    const { appStorage, userInteractionService } = this.services
    const modal = await userInteractionService.openExplainerModal(INTRODUCTION, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'WellnessProgramExplainerModalCtrl', size: MODAL_SIZE.SIZE_400,
      resolve: { clientName },
    })
    const reason = await modal?.result.then(() => undefined, (why: unknown) => why)
    const hasMet = modal
      ? reason !== TO_MAIN_MENU
      : !appStorage.get('isAdminImpersonation') && await userInteractionService.hasUserAlreadyInteracted(INTRODUCTION)
    if (hasMet) await this.#completeTodo().catch(() => {})
  }

  async #completeTodo() {
    const { onboardingService } = this.services
    const { incomplete_task } = await onboardingService.getTodosList()
    if (incomplete_task.some(({ title }) => title === ONBOARDING_TODOS.GO_THROUGH_WELLNESS_PROGRAM.id)) {
      await onboardingService.markWellnessProgramTodoComplete()
    }
  }
}

declare module '@/core/orvia' {
  interface Services { programsService: ProgramsService }
}
Orvia.service('programsService', (services) => new ProgramsService(services))
