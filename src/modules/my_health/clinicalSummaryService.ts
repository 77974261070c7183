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
/** The vaccine tracker knows more of a dose than the health summary. */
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
  /** Among those of one category, with the days between its doses. */
  name?: string
  doses?: { min_wait: number, max_wait: number }[]
  /** Among all of them. */
  display_text?: string
  /** Its doses are kept on a page of their own. */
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

/** What is `null` isn't known there, and stays as it was; an empty list says that there is nothing. */
function inPlaceOf<Part>(own: Part, newer?: Partial<Part> | null): Part {
  if (!newer || Array.isArray(newer) || typeof newer !== 'object') return newer as Part ?? own
  const parts = Object.entries(newer).map(([name, part]) => [name, inPlaceOf(own?.[name as keyof Part], part as object)])
  return { ...own, ...Object.fromEntries(parts) as Part }
}

/** The member's health summary: reading, sharing and adding to it. */
export class ClinicalSummaryService {
  constructor(private services: Services) {}
  /** Whether the summary says that sensitive entries are hidden. Null while nobody has decided. */
  showSensitiveDataHiddenBanner: boolean | null = null

  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** For a part of a page or a form, which says so itself when it fails. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  /** Where the health data service is on, the lists that it has take the place of the platform's own. */
  async getClinicalSummaryOverview(period: SummaryPeriod = {}, inBackground = false): Promise<ClinicalSummary> {
    const { $featureFlags, 'HealthData/HealthDataService': healthData } = this.services
    const [answer, newer] = await Promise.all([
      (inBackground ? this.#part : this.#one)(endpoints.clinical_summary_overview).get<ClinicalSummary & { data?: ClinicalSummary }>(period),
      $featureFlags.fetchedFeatureFlags.useFHIRHealthData ? healthData.getHealthSummary(inBackground) : undefined,
    ])
    // Some answers have an envelope within the envelope.
    const overview = answer.data ?? answer
    return { ...overview, summary: { ...inPlaceOf(overview.summary, newer?.data.summary) } }
  }
  getCarePlan = (id: number) => this.#one(endpoints.care_plan_detail, id).get<{ name: string, document?: string | null }>()
  getMedFusionData = () => this.#part(endpoints.medfusion_detail).get<PortalLaunch>()

  // Sharing

  getClinicalSummarySectionChoices = () => this.#part(endpoints.clinical_summary_section_choices).get<Choice[]>()
  getClinicalSummaryShareHistory = () => this.#part(endpoints.clinical_summary_share_history).get<ShareHistoryEntry[]>()
  /** `file_url` leads to the document of a download. */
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
  /** Whoever acts for the member without a right to the restricted section hears nothing of what is hidden. */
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
