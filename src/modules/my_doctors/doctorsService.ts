import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { PortalDoctorList, RefusalSurvey, RemovalReason, Speciality } from './portals'

const { APIUrls: { endpoints }, SERVICE_CACHE_TIME } = OV_CONSTANTS

/** One of the two, never both. */
export type ProviderId = { physician: number } | { practice: number }
export const providerIdOf = (id: number, isFacility?: boolean): ProviderId =>
  isFacility ? { practice: id } : { physician: id }

/** Providers and facilities, and the connections to their records. */
export class DoctorsService {
  constructor(private services: Services) {}
  /** As they were loaded last. */
  specialities: Speciality[] | null = null
  popularSpecialties: Speciality[] | null = null

  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)

  /** Nothing when either list does not arrive. */
  async getSpecialties(): Promise<{ specialties: Speciality[], popularSpecialties: Speciality[] } | undefined> {
    try {
      const [specialties, popularSpecialties] = await Promise.all([
        this.#list('doctor_specialities'), this.#list('popular_specialities')])
      Object.assign(this, { specialities: specialties, popularSpecialties })
      return { specialties, popularSpecialties }
    } catch { /* Searches go on without them. */ }
  }
  #list = (key: 'doctor_specialities' | 'popular_specialities') => this.services.cacheService.cacheApiCall<Speciality[]>(
    endpoints[key], endpoints[key], SERVICE_CACHE_TIME[key], true)

  // Records of patient portals

  getPortalDoctorList = (params: object = {}) => this.#one(endpoints.portal_doctor_list).get<PortalDoctorList>(params)
  markPortalSeen = (ids: number[]) => this.#one(endpoints.mark_portal_seen).post({ portal_id_list: ids })
  dismissPortalCredentials = (body: { member_connection_ids: number[], reason_id: number, other?: string }) =>
    this.#one(endpoints.dismiss_member_connection).post(body)
  getConnectionRemovalReasons = () => this.#one(endpoints.medical_connection_remove_reasons).get<RemovalReason[]>()
  memberConnectionInterest = (body: { notification_status: number } & ProviderId) =>
    this.#one(endpoints.member_connection_interest).post(body)

  getConnectionRefusalSurvey = (survey: string, id: number, isFacility?: boolean) =>
    this.#one(endpoints.medical_record_connection_refusal_survey, survey).get<RefusalSurvey>(providerIdOf(id, isFacility))
  submitConnectionRefusalSurvey = (
    survey: string, body: { survey_answers: { answer: number, extra_info?: string }[] } & ProviderId,
  ) => this.#one(endpoints.medical_record_connection_refusal_survey, survey).put(body)
}

declare module '@/core/orvia' {
  interface Services { doctorsService: DoctorsService }
}
Orvia.service('doctorsService', (services) => new DoctorsService(services))
