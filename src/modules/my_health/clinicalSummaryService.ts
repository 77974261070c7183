import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { listOf } from '@/core/rest/listOf'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { asListed } from '@/core/texts/contains'
import type { Choice } from '@/shared/records/choice'
import type {
  ClinicalSummary, ClinicalSummaryShareRequest, ShareHistoryEntry, SummaryPeriod,
} from './clinical_summary/clinicalSummary'

// What members add by hand. Times are in UTC.
export interface NewEncounter {
  encounter_date: string
  physician_id: number
  visit_type: string
  follow_up_instructions: string
  patient_instructions: string
}
export interface NewProcedure { timestamp: string, physician: number, procedure_id: number, new_app: true }
export interface NewVitals { date: string, results: ({ name: string, unit: string, value: number } & Record<string, unknown>)[] }
/** Only the vaccine tracker sends the fields after `immunization`. */
export interface Dose {
  immunization: number
  lot_number?: string
  arm?: number | string
  reminder_needed_for_next_dose?: boolean
  physician_location?: string
  /** A new picture of the vaccine card, as Base64. */
  front_image?: string
}
export interface NewImmunization extends Dose { immunization_dates: string[], physician?: number }

export interface ImmunizationChoice {
  id: number
  /** `name` and `doses` only come with the choices of one category. Waits between doses are in days. */
  name?: string
  doses?: { min_wait: number, max_wait: number }[]
  /** Only in the list of all choices. */
  display_text?: string
  /** Address of the page that keeps the doses of this vaccine. */
  vaccine_tracker_redirect_url?: string | null
}

/** What an administrator needs to connect a member's portals. */
export interface PortalLaunch {
  customer_uuid: string
  user_uuid: string
  user_access_token: string
  url: string
  api_key: string
}

const { APIUrls: { endpoints } } = OV_CONSTANTS

/** Merges `newer` into `own`: `null` leaves a part as it was, an empty list replaces it. */
function inPlaceOf<Part>(own: Part, newer?: Partial<Part> | null): Part {
  if (!newer || Array.isArray(newer) || typeof newer !== 'object') return newer as Part ?? own
  const parts = Object.entries(newer).map(([name, part]) => [name, inPlaceOf(own?.[name as keyof Part], part as object)])
  return { ...own, ...Object.fromEntries(parts) as Part }
}

export class ClinicalSummaryService {
  constructor(private services: Services) {}
  /** Whether to show the notice that sensitive entries are hidden. Null while undecided. */
  showSensitiveDataHiddenBanner: boolean | null = null

  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** Callers show failures themselves. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  /** With `useFHIRHealthData`, lists of the health data service replace the platform's own. */
  async getClinicalSummaryOverview(period: SummaryPeriod = {}, inBackground = false): Promise<ClinicalSummary> {
    const { $featureFlags, 'HealthData/HealthDataService': healthData } = this.services
    const [answer, newer] = await Promise.all([
      (inBackground ? this.#part : this.#one)(endpoints.clinical_summary_overview).get<ClinicalSummary & { data?: ClinicalSummary }>(period),
      $featureFlags.fetchedFeatureFlags.useFHIRHealthData ? healthData.getHealthSummary(inBackground) : undefined,
    ])
    // Some answers are wrapped in `data` once more.
    const overview = answer.data ?? answer
    return { ...overview, summary: { ...inPlaceOf(overview.summary, newer?.data.summary) } }
  }
  getCarePlan = (id: number) => this.#one(endpoints.care_plan_detail, id).get<{ name: string, document?: string | null }>()
  getMedFusionData = () => this.#part(endpoints.medfusion_detail).get<PortalLaunch>()

  // Sharing

  getClinicalSummarySectionChoices = () => this.#part(endpoints.clinical_summary_section_choices).get<Choice[]>()
  getClinicalSummaryShareHistory = () => this.#part(endpoints.clinical_summary_share_history).get<ShareHistoryEntry[]>()
  /** For a download, `file_url` is the address of the document. */
  shareClinicalSummary = (body: ClinicalSummaryShareRequest) =>
    this.#one(endpoints.clinical_summary_share).post<{ file_url?: string }>(body)
  clinicalSummaryShareDetail = (shareId: number) =>
    this.#part(endpoints.clinical_summary_share, shareId).forEverybody().get<{ first_name: string, last_name: string }>()
  clinicalSummaryShareAccess = (body: { clinical_summary_share_id: number, clinical_summary_share_password: string }) =>
    this.#one(endpoints.clinical_summary_share_access).forEverybody().post<{ clinical_summary_pdf: string }>(body)

  // Adding

  getEncounterVisitChoices = (query?: object) => this.#part(endpoints.encounter_visit_choices).get<{ name: string }[]>(query).then(listOf)
  addEncounters = (body: NewEncounter) => this.#one(endpoints.encounters_add).post(body)
  procedureTypeAhead = (query: { search_text: string }) =>
    this.#part(endpoints.procedure_type_ahead).get<{ id: number, name: string }[]>({ search_text: asListed(query.search_text) })
  addProcedure = (body: NewProcedure) => this.#one(endpoints.add_procedure).post(body)
  addVitals = (body: NewVitals) => this.#one(endpoints.vitals_add).post(body)
  addPlanOfCare = (body: { name: string, text: string }) => this.#one(endpoints.plan_of_care_add).post(body)

  getImmunizationChoices = (query: { include_categories: boolean } | { categories: number }) =>
    this.#part(endpoints.immunization_choices).get<ImmunizationChoice[]>(query).then(listOf)
  getArmChoices = () => this.#part(endpoints.arm_choices).get<Choice[]>().then(listOf)
  addImmunization = (body: NewImmunization) => this.#one(endpoints.add_immunization).post(body)
  updateImmunizationDate = (id: number | string, body: Dose & { date: string }) =>
    this.#one(endpoints.update_immunization, id).put(body)

  // Hidden entries

  getSensitiveDataHiddenBannerFlag = () => this.showSensitiveDataHiddenBanner
  /** Helpers without the right to the restricted section never see the notice of hidden entries. */
  setSensitiveDataHiddenBannerFlag(isHidden: boolean | null) {
    const { restrictedSection } = this.services.kinfoldService.getKinfoldSectionPermissions()
    this.showSensitiveDataHiddenBanner = (isHidden && restrictedSection?.all) ?? null
  }
}

declare module '@/core/orvia' {
  interface Services { clinicalSummaryService: ClinicalSummaryService }
}
Orvia.service('clinicalSummaryService', (services) => new ClinicalSummaryService(services))
forgetWithMember({ forget: () => Orvia.services.clinicalSummaryService.setSensitiveDataHiddenBannerFlag(null) })
