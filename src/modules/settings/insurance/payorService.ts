import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { asListed } from '@/core/texts/contains'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { checkForFirstOnboardingToDoCompleted } from '@/modules/onboarding/firstTodo'
import type { Choice } from '@/shared/records/choice'

/** An insurer to choose from, and the ways in which its claims can be collected. */
export interface PayorOption {
  id: number
  name: string
  /** Replaces `name` in the notice that the member already has this insurer. */
  display_text?: string
  payor_slug?: string
  /** The platform signs in to its portal with the member's name and password. */
  scraper_integrated?: boolean
  /** Address of the insurer's own sign-in page, which returns with the same `state`. */
  oauth_url?: string | null
  connection_hub_id?: string | null
  connection_hub_enabled?: boolean
}
export interface PlanChoice { id: number, name: string }
export interface ChoicePage<Choice> { results: Choice[], next?: string | number | null }
export interface ChoiceQuery { page?: number, search?: string }

export interface MemberPayor {
  id: number
  /** The insurer's name. */
  payor: string
  member_insurance_id?: string | null
  username?: string | null
  is_payor_scraper_integrated?: boolean
  plan?: {
    id: number
    name: string
    /** Place in `INSURANCE_TIER`, from 0. */
    tier?: number | null
    /** Place in `INSURANCE_STATUS`, from 1. */
    insurance_status?: number | null
    /** Typed by the member. */
    is_other_plan?: boolean
    /** The member ID may still be changed. */
    is_manually_added_or_has_errors?: boolean
  } | null
}

export interface MemberPayorEntry {
  /** An id, or the name of an insurer that the platform doesn't know. */
  payor?: number | string
  member_insurance_id?: string
  username?: string
  /** Only sent encrypted. */
  password?: string
  is_rsa_encrypted?: boolean
  plan?: {
    /** -1 for a plan that the member has typed. */
    plan_id?: number
    name?: string
    tier?: number
    insurance_status?: number
  }
}
export interface SavedMemberPayor extends Pick<LoginResponse, 'insurance_portal_data'> { id: number }

const { APIUrls: { endpoints }, ONBOARDING_TODOS: { CONNECT_INSURANCE, VIEW_INSURANCE } } = OV_CONSTANTS
const { payor, payor_2FA, plan } = endpoints

const forPlan = (memberPlanId?: number) => memberPlanId ? { member_plan_id: memberPlanId } : {}

export class PayorService {
  constructor(private services: Services) {}
  /** For requests whose failure the page shows itself. */
  #part = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more).inBackground()

  getPayors = () => this.#part(endpoints.payor_choices).get<Choice[]>().then(recordsOf)
  getPayorTypeAhead = (query: ChoiceQuery = {}) =>
    this.#part(endpoints.insurance_payor_type_ahead).get<ChoicePage<PayorOption>>({ ...query, search: asListed(query.search) })
  /** The plans of one insurer, or of all. */
  getMemberPlanChoice = (query: ChoiceQuery & { payor: number | null }) =>
    this.#part(endpoints.member_plan_choices).get<ChoicePage<PlanChoice>>({ ...query, search: asListed(query.search) })

  addMemberPayor = checkForFirstOnboardingToDoCompleted(CONNECT_INSURANCE.id, async (body: MemberPayorEntry) => {
    const saved = await this.#part(endpoints.add_member_payor).post<SavedMemberPayor>(body)
    void this.#refreshTodos()
    return saved
  }, 'addMemberPayor')
  addUnknownMemberPayor = (body: MemberPayorEntry) =>
    this.#part(endpoints.unkown_payor_add).post<SavedMemberPayor>(body)
  /** Whether the member has a record at this insurer, even an empty one. */
  getEmptyPayor = (payorId: number) =>
    this.#part(endpoints.get_empty_payor, payorId).get<{ payor_id?: number | null } | null>()

  getMemberPayor = (memberPayorId: number, memberPlanId?: number) =>
    this.#part(payor.base, memberPayorId).get<MemberPayor>(forPlan(memberPlanId))
  updateMemberPayor = (memberPayorId: number, body: MemberPayorEntry, memberPlanId?: number) =>
    this.#part(payor.base, memberPayorId).put<SavedMemberPayor>(body, forPlan(memberPlanId))

  toggleMemberPlanArchive = (memberPlanId: number) =>
    this.#part(plan.base, memberPlanId, plan.toggle_archive).post({})
  toggleMemberPayorArchive = (memberPayorId: number) =>
    this.#part(payor.base, memberPayorId, payor.toggle_archive).post({})

  verifyMemberPayor2FA = (memberPayorId: number) =>
    this.#part(payor.base, memberPayorId, payor.verify).get()
  /** Sends on the code that the member got from the insurer. */
  submitPayorTFA = (memberPayorId: number, body: { tfa_code: string, tfa_data_string?: string }) =>
    this.#part(payor_2FA.base, memberPayorId, payor_2FA.submit_code).post(body)

  /** A first insurer adds the to-do to view the insurance, so the to-dos are loaded again. */
  async #refreshTodos() {
    const { onboardingService } = this.services
    try {
      const { incomplete_task } = await onboardingService.getTodosList({}, true)
      if (incomplete_task.some(({ title }) => title === VIEW_INSURANCE.id)) await onboardingService.refreshTodoList()
    } catch { /* Ignore the failure: the dashboard loads the to-dos again. */ }
  }
}

declare module '@/core/orvia' {
  interface Services { payorService: PayorService }
}
Orvia.service('payorService', (services) => new PayorService(services))
