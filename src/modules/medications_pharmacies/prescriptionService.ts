/*
 * Wraps the requests for a member's medicines, the lists to pick drugs from, and prices. Most
 * methods build their path with `#part`, which sends in the background and leaves failures to the
 * caller; the overview of one medicine uses `#one` directly. The category choices go through the
 * cache service instead. Several lists pass through `recordsOf` before they reach the caller. The
 * class keeps no state of its own, so its methods can be called in any order.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import moment from '@/core/texts/moment'
import type { Choice } from '@/shared/records/choice'
import type {
  DrugPriceComparison, DrugPriceQuery, FillDetails, FormularyDrug, MedicationCategory, MemberPharmaceutical, Pharmaceutical,
  PlanPharmacyChoices, PrescriptionFilterChoices, PrescriptionSubmission, RtpbcPricing, RtpbcQuery,
} from './medicineRecords'

const { APIUrls: { endpoints }, SERVICE_CACHE_TIME } = OV_CONSTANTS
const { list, historical, remove, rtpbc, update, update_image } = endpoints.prescription

/** The member's medicines, the choice of drugs, and their prices. */
export class PrescriptionService {
  /**
   * The methods are arrow functions in fields, so they keep their instance even when passed on as
   * bare functions.
   */
  constructor(private services: Services) {}
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** For parts of a page, which show their failure themselves. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  // The member's medicines

  getPrescriptionOverview = (id: number | string, params: { is_formulary?: unknown, device_timezone?: string, ignore_error?: boolean } = {}) =>
    this.#one(list, id).get<MemberPharmaceutical>({ device_timezone: moment.tz.guess(), ...params })
  getPrescriptionFillDetails = (id: number) => this.#part(endpoints.prescriptionFill, id).get<FillDetails>()
  /**
   * Neither this nor the changes below clear a cache, as the member's medicines aren't cached in
   * this class. Whoever shows them has to load them again.
   */
  addPrescription = (body: PrescriptionSubmission) => this.#part(endpoints.prescription_add).post(body)
  editPrescription = (body: PrescriptionSubmission, id: number) => this.#part(list, id, update).post(body)
  updatePrescriptionImage = (body: { pill_image: string }, id: number) => this.#part(list, id, update_image).patch(body)
  /**
   * Puts no body: the path alone, made of the list, the id and the action, says what happens to
   * the medicine.
   */
  historicalPrescription = (id: number) => this.#part(list, id, historical).put()
  removePrescription = (id: number) => this.#part(list, id, remove).remove()

  // Lists to choose from

  getPrescriptionFilterChoices = () => this.#part(endpoints.prescription_filter_choices).get<PrescriptionFilterChoices>()
    .then(({ pharmaceutical, pharmacy }) => ({ pharmaceutical: recordsOf(pharmaceutical), pharmacy: recordsOf(pharmacy) }))
  /**
   * `force` is turned round into the cache's `useCache`, so true fetches the categories anew. The
   * endpoint serves as both cache key and path.
   */
  getPrescriptionCategoryChoices = (force = false) =>
    this.services.cacheService.cacheApiCall<{ choices: MedicationCategory[] }>(
      endpoints.prescriptions_category_choices, endpoints.prescriptions_category_choices, SERVICE_CACHE_TIME.medication, !force,
    ).then(({ choices }) => ({ choices: recordsOf(choices) }))
  /**
   * Hands the page on as it came, with `next`, so the caller does the paging itself.
   */
  getPrescriptionChoices = (
    params: { page: number, paginate_by: number, medication_type: number, condition?: unknown },
  ) => this.#part(endpoints.prescription_choices).get<{ results: Choice<string>[], next?: unknown }>(params)
  getPrescriptionDosages = (
    params: { name: string, medication_type: number, condition?: unknown, pharmaceutical_id?: Pharmaceutical['id'] },
  ) => this.#part(endpoints.prescriptions_dosages).get<Pharmaceutical[]>(params).then(recordsOf)
  /** Products of one dosage that have pictures. */
  getPrescriptionImagesChoices = (params: { pharmaceutical: Pharmaceutical['id'] }) =>
    this.#part(endpoints.medication_images).get<Pharmaceutical[]>(params).then(recordsOf)
  getRelatedConditions = () => this.#part(endpoints.pharma_related_conditions).get<{ value: unknown }[]>()

  // Prices

  goodRXPriceCompare = (params: DrugPriceQuery) =>
    this.#part(endpoints.goodrx_price_compare).get<DrugPriceComparison>(params)
  /** Drug names, the best one first. */
  goodRXDrugSearch = (params: { query: string }) =>
    this.#part(endpoints.goodrx_drug_search).get<{ candidates?: string[] | null }>(params)
  goodRXGetCouponClick = () => this.#part(endpoints.goodrx_get_coupon_click).post()
  /**
   * Priced for one of the member's medicines, hence the id in the path. The price comparison above
   * takes a drug's name instead.
   */
  getRtpbcInfo = (id: number | string, params: RtpbcQuery) => this.#part(list, id, rtpbc).get<RtpbcPricing>(params)
  /**
   * `plan_id` may be undefined, as in the first load of `FormularyCtrl`, before a plan has been
   * picked.
   */
  getFormularyList = (params: { plan_id?: string }) =>
    this.#part(list, endpoints.prescription['formulary-list']).get<FormularyDrug[]>(params).then(recordsOf)
  /**
   * Takes the answer apart at once, so an answer of null rejects instead of giving two empty
   * lists.
   */
  getPlansInfo = () => this.#part(list, endpoints.prescription['quenby-plans']).get<PlanPharmacyChoices>()
    .then(({ pharmacy_types, plans }) => ({ pharmacy_types: recordsOf(pharmacy_types), plans: recordsOf(plans) }))
}

declare module '@/core/orvia' {
  // Has to use the same name as the registration below, as this gives the service its type and the
  // registration its instance.
  interface Services { prescriptionService: PrescriptionService }
}
Orvia.service('prescriptionService', (services) => new PrescriptionService(services))
