import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type {
  DoseStatusAnswer, DoseStatusChange, MedicationAlertSubmission, PendingRefill, PrescriptionFill, PrescriptionSearchQuery,
  PrescriptionSearchResult, Reminders, RemindersQuery,
} from './medicineRecords'

const { endpoints } = OV_CONSTANTS.APIUrls
const { base, create_update, remove, update_status } = endpoints.medication_alert

/** The member's medicines (their "cabinet"), with reminders and refills. */
export class MedicPharmaciesService {
  constructor(private services: Services) {}
  /** Requests in the background, as the screens show failures themselves. */
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more).inBackground()

  search = async (params: PrescriptionSearchQuery): Promise<PrescriptionSearchResult> => {
    const found = await this.#one(endpoints.prescription_search).get<PrescriptionSearchResult>(params)
    return {
      ...found, prescriptions: recordsOf(found.prescriptions), historical_prescriptions: recordsOf(found.historical_prescriptions),
    }
  }
  markHasNoPrescriptions = () => this.#one(endpoints.prescriptions_mark_none).post({})

  // Lists for views from outside packages

  getPrescriptionsList = () => this.#one(endpoints.prescription.list).get()
  getOtcList = () => this.#one(endpoints.otc.list).get()
  getSupplementsList = () => this.#one(endpoints.supplement.list).get()
  getOnlineOrderHistory = (params?: object) => this.#one(endpoints.order_history).get(params)

  // Reminders

  getMedicineRemindersList = (params: RemindersQuery) => this.#one(endpoints.reminders).get<Reminders>(params)
  updateMedicineReminderStatus = (eventId: number, body: DoseStatusChange) =>
    this.#one(base, eventId, update_status).put<DoseStatusAnswer>(body)
  addEditMedicineReminder = (memberPharmaceuticalId: number, body: MedicationAlertSubmission) =>
    this.#one(base, memberPharmaceuticalId, create_update).post(body)
  removeMedicineReminder = (memberPharmaceuticalId: number) => this.#one(base, memberPharmaceuticalId, remove).remove()
  submitMedicationQuestionnaire = (
    recurringEventDetailId: number, questionnaireIdentity: string | number, body: unknown, responseToken: string,
  ) => this.#one(endpoints.submit_medication_survey, recurringEventDetailId, 'skipped', 'survey', questionnaireIdentity)
    .withHeaders({ 'response-token': responseToken }).post(body)

  // Refills

  getPendingRefills = () => this.#one(endpoints.pending_prescription_refills).get<PendingRefill[]>().then(recordsOf)
  createPrescriptionFill = ({ date, ...fill }: Omit<PrescriptionFill, 'date'> & { date: string | Moment }) =>
    this.#one(endpoints.createPrescriptionFill).post(this.services.commonUtils.toSnakeCase({
      ...fill, date: typeof date === 'string' ? date : date.format(OV_CONSTANTS.formats.defaultDate),
    }))
}

declare module '@/core/orvia' {
  interface Services { medicPharmaciesService: MedicPharmaciesService }
}
Orvia.service('medicPharmaciesService', (services) => new MedicPharmaciesService(services))
