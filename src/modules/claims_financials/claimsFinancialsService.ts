import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Choice } from '@/shared/records/choice'

/** Amounts come as numbers or as texts; one that is missing or can't be read counts as 0. */
type Amount = number | string | null
type Scope = 'individual_in' | 'individual_out' | 'family_in' | 'family_out' | 'two_person_in'
/** With `max_`, the most that there is to pay; without it, what is paid so far. */
type Measure = 'deductible' | 'out_of_pocket' | 'max_deductible' | 'max_out_of_pocket'
export type FinancialFigures = Partial<Record<`${Scope}_${Measure}`, Amount>>

export interface MemberPlanInfo {
  id: number
  effective_date?: string | null
  /** Absent while the plan has no end. */
  end_date?: string | null
}
export interface ClaimsBarGraphMonth { month_name: string, member_paid: Amount, insurance_paid: Amount }

export interface ClaimsAndFinancials {
  individual_financials?: FinancialFigures
  family_financials?: FinancialFigures
  two_person_financials?: FinancialFigures
  /** Figures by tier name. If a tier is in both records, `plan_tiers_financials` counts. */
  plan_tiers_financials?: Record<string, FinancialFigures>
  other_tiers_financials?: Record<string, FinancialFigures>
  /** The current plan comes first. */
  member_plan_info?: MemberPlanInfo[]
  /** Absent before the first figures have been collected. */
  as_of_date?: string | null
  no_of_past_months?: number
  total_claims_in_past_months?: number
  total_individual_claims_in_past_months?: number
  paid_by_self?: Amount
  paid_by_insurance?: Amount
  individual_paid_by_self?: Amount
  individual_paid_by_insurance?: Amount
  payment_history?: ClaimsBarGraphMonth[]
  individual_payment_history?: ClaimsBarGraphMonth[]
  /** The member has typed in plans that aren't connected yet. */
  has_manually_added_plans?: boolean
  no_member_insurance_id?: boolean
  historic_claims_exists?: boolean
  /** The platform can read this insurer's portal with the member's credentials. */
  payor_scraper_integrated?: boolean
  login_credentials_added?: boolean
  /** The credentials worked the last time. */
  is_valid?: boolean
  individual_deductible_progress?: Amount
  individual_out_of_pocket_progress?: Amount
  individual_max_out_of_pocket?: Amount
}

export interface ClaimItem {
  service_description: string
  billed_amount?: Amount
  you_paid?: Amount
  /** Paid by the insurer. */
  we_paid?: Amount
  deductible_applied?: Amount
}
export interface Claim {
  id: number
  claim_type: string
  pharmacy_name?: string | null
  physician?: { user?: { full_name: string } | null, non_user?: { physician_name: string } | null } | null
  /** Shows where no physician is named. */
  practice_name?: string | null
  date?: string | null
  from_date?: string | null
  end_date?: string | null
  name?: string
  /** Patients without an account have this in place of `name`. Their claims aren't in the health timeline. */
  patient_name?: string | null
  you_may_owe?: Amount
  you_paid?: Amount
  insurance_paid_amount?: Amount
  billed_amount?: Amount
  deductible_applied?: Amount
  items?: ClaimItem[]
  /** Address of the explanation of benefits. */
  eob_doc?: string | null
  is_self_claim?: boolean
  sharing_with_company?: boolean
}
export interface ClaimListPage { results: Claim[], next?: string | number | null }

export interface ClaimListQuery {
  claim_ids?: number[]
  from_id?: number
  to_id?: number
  claim_type?: number[]
  from_date?: string
  to_date?: string
  min_amount?: number
  max_amount?: number
  min_you_paid?: number
  max_you_paid?: number
  min_insurance_paid?: number
  max_insurance_paid?: number
  family_member_id?: number[]
  /** Names of patients without an account. */
  patient_name?: string[]
  page?: number
}

export interface EobShareRequest {
  email: string
  first_name: string
  last_name: string
  relationship: string
  /** An id, or the claim's own number where `is_claim_number` says so. */
  claim: number | string
  is_claim_number: boolean | null
}
export interface EobShareDetail { first_name: string, last_name: string }
export interface EobShareAccessRequest { eob_doc_share: number, eob_doc_share_password: string }

/** Parameters with which an insurer's sign-in page returns. */
export interface InsurerSignInCompletion { code: string, state: string, payor_slug?: string, nonce?: string }

const { APIUrls: { endpoints }, SERVICE_CACHE_TIME } = OV_CONSTANTS

/** What the member's care has cost, who has paid it, and the insurer's explanations. */
export class ClaimsFinancialsService {
  constructor(private services: Services) {}
  /** For requests whose failure the page shows itself. */
  #part = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more).inBackground()

  getClaimsAndFinancials = (useCache = false) => this.services.cacheService.cacheApiCall<ClaimsAndFinancials>(
    endpoints.claims, endpoints.claims, SERVICE_CACHE_TIME.claims, useCache)
  getPlanBenefits = () => this.services.Divurodarez.one(endpoints.plan_benefits).get()

  getClaimTypeChoices = () => this.#part(endpoints.claim_choices).get<Choice[]>().then(recordsOf)
  relatedPatientNameChoices = () => this.#part(endpoints.related_family_member_choices).get<string[]>().then(recordsOf)
  downwardFamilyMemberChoices = () =>
    this.#part(endpoints.downward_family_member_choices).get<Choice[]>().then(recordsOf)

  /** Empty values and 0 restrict nothing, so they aren't sent. */
  getClaimsDetail(query: ClaimListQuery) {
    const set = Object.fromEntries(Object.entries(query).filter(([, value]) => value))
    return this.#part(endpoints.claims_list).get<ClaimListPage>(set).then((page) => ({ ...page, results: recordsOf(page.results) }))
  }

  toggleClaimSharingWithCompany = (claimId: number) =>
    this.#part(endpoints.toggle_sharing_with_company, claimId).post()

  eobDocShare = (body: EobShareRequest) => this.#part(endpoints.eob_doc_share).post(body)
  eobDocShareDetail = (shareId: number) =>
    this.#part(endpoints.eob_doc_share, shareId).forEverybody().get<EobShareDetail>()
  eobDocShareAccess = (body: EobShareAccessRequest) =>
    this.#part(endpoints.eob_doc_share_access).forEverybody().post<{ document: string }>(body)

  /** Completes the sign-in at an insurer. */
  getMedicalClaims = (body: InsurerSignInCompletion) => this.#part(endpoints.oauth_callback).post(body)
}

declare module '@/core/orvia' {
  interface Services { claimsFinancialsService: ClaimsFinancialsService }
}
Orvia.service('claimsFinancialsService', (services) => new ClaimsFinancialsService(services))
