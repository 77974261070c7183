import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

const { endpoints } = OV_CONSTANTS.APIUrls

/** What the partner needs before a consultation by phone, and its price. */
export interface TeladocPrerequisites {
  /** Empty until the partner has registered the member. */
  teladoc_id?: string
  completed_teladoc_quiz: boolean
  completed_health_history_quiz: boolean
  have_favourite_pharmacy: boolean
  charge_for_consultation?: number
  show_insurance_id_field?: boolean
  is_registered_on_teladoc?: boolean
  /** The partner has the medical history as it is today. */
  is_mhd_updated?: boolean
  teladoc_terms_accepted?: boolean
  member_insurance_id?: string
}

export interface ConsultationRequest {
  member: number | string
  phone: string
  pharmacy: number | string
  /** Id of the uploaded photos. */
  member_telemedicine_id?: number | string
}
export interface Consultation { status: { consultation_id?: number | string, scheduling: boolean } | null }

export class TeladocService {
  constructor(private services: Services) {}
  /** A failure opens no error page: the screen shows it. */
  #one = (path: string) => this.services.Divurodarez.one(path).inBackground()

  getTeladocPrerequisites = () => this.#one(endpoints.teladoc_prerequisites).get<TeladocPrerequisites>()
  uploadAttachments = (form: FormData) =>
    this.#one(endpoints.teladoc_upload_images).post<{ consultation_id: number | string }>(form)
  acceptTeladocTerms = () => this.#one(endpoints.teladoc_terms).post()
  requestConsultation = (body: ConsultationRequest) =>
    this.#one(endpoints.teladoc_request_consultation).post<Consultation>(body)
  updateMemberInsuranceId = (body: { member_insurance_id: string }) =>
    this.#one(endpoints.update_member_insurance_id).put(body)

  /** The questions before the first visit. */
  getQuiz = <Quiz>() => this.#one(endpoints.teladoc_quiz).get<Quiz>()
  submitQuiz = <Result>(answers: object) => this.#one(endpoints.teladoc_quiz).post<Result>(answers)
}

declare module '@/core/orvia' {
  interface Services { teladocService: TeladocService }
}
Orvia.service('teladocService', (services) => new TeladocService(services))
