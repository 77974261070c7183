import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Choice } from '@/shared/records/choice'

export interface AllergyEntry {
  id: number
  /** Its name is "Other" when the member named the allergy. */
  allergy: { name: string, type: { image: string } }
  name?: string | null
  severity?: string | null
  severity_id?: number | null
  /** "Other" if the member typed the reaction, which is then in `other_reaction`. The same holds for the treatment. */
  reactions?: string | null
  other_reaction?: string | null
  treatment?: string | null
  other_treatment?: string | null
  self_reported: boolean
}
export interface AllergiesReply {
  allergies: AllergyEntry[]
  /** The member has confirmed that there are none. */
  has_no_allergies: boolean
}
/** One allergy as its form needs it: with the ids of reaction and treatment. */
export interface AllergyDetail {
  allergy: { name: string } | null
  name?: string | null
  severity?: string | null
  reactions?: number | null
  treatment?: number | null
  other_reaction?: string | null
  other_treatment?: string | null
}

export interface AllergyNameChoice {
  id: number
  name: string
  /** The choice "Other": the member types the allergy's name. */
  is_other_allergy: boolean
}
export interface AllergyAddChoices {
  severity_choices: Choice[]
  status_choices: Choice[]
  allergy_name_choices: AllergyNameChoice[]
  reaction_choices: Choice[]
  treatment_choices: Choice[]
}
export interface AllergyFilterChoices { severity_choices: Choice[], status_choices: Choice[], allergy_types_choices: Choice[] }
/** Each list holds the one chosen id. */
export interface AllergyFilterPayload {
  type?: number[] | null
  status?: number[] | null
  severity?: number[] | null
  isFilteredData?: boolean
}

/** Ids of choices, or their words for the health data service. */
export interface AllergyBody {
  allergy: number | string
  name?: string
  severity: number | string | null
  reactions: number | string | null
  treatment: number | string | null
  other_reaction?: string
  other_treatment?: string
  /** Only sent by the health summary's shorter form. */
  status?: number
  onset_date?: string
  last_episode?: string
}

const { APIUrls: { endpoints } } = OV_CONSTANTS
const NEW_FLOW = { is_new_allergy_flow: true }
/** Lists that come as `null` become empty, as forms go through all of them. */
const choicesOf = <Lists extends object>(lists: Lists) =>
  Object.fromEntries(Object.entries(lists).map(([name, list]: [string, unknown]) => [name, list ?? []])) as Lists

export class AllergiesService {
  constructor(private services: Services) {}
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** For requests whose failure the page shows itself. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  async getAllergies(filter: AllergyFilterPayload): Promise<AllergiesReply> {
    const { $featureFlags, 'HealthData/HealthDataService': healthData } = this.services
    const reply = await ($featureFlags.fetchedFeatureFlags.useFHIRHealthData
      ? healthData.getAllergyIntolerances(filter) : this.#part(endpoints.allergies).get<AllergiesReply>(filter))
    return { ...reply, allergies: recordsOf(reply.allergies) }
  }
  getAllergyDetail = (id: number) => this.#part(endpoints.allergies, id).get<AllergyDetail>(NEW_FLOW)
  addAllergy = (body: AllergyBody) => this.#one(endpoints.allergy_add).post(body, NEW_FLOW)
  updateAllergy = (id: number, body: AllergyBody) => this.#one(endpoints.allergies, id).put(body, NEW_FLOW)
  removeAllergy = (id: number) => this.#one(endpoints.allergies, id).remove()
  markHasNoAllergies = () => this.#one(endpoints.allergy_mark_none).post({})
  getAllergyAddChoices = () => this.#part(endpoints.allergy_add_choices).get<AllergyAddChoices>().then(choicesOf)
  getAllergyFilterChoices = () => this.#part(endpoints.allergy_filter_choices).get<AllergyFilterChoices>().then(choicesOf)
}

declare module '@/core/orvia' {
  interface Services { allergiesService: AllergiesService }
}
Orvia.service('allergiesService', (services) => new AllergiesService(services))
