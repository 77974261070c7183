import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Speciality } from './portals'
import { RecordConnections } from './recordConnections'

const { APIUrls: { endpoints }, SERVICE_CACHE_TIME } = OV_CONSTANTS

/** Providers and facilities, and the connections to their records. */
export class DoctorsService extends RecordConnections {
  /** As they were loaded last. */
  specialities: Speciality[] | null = null
  popularSpecialties: Speciality[] | null = null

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
}

declare module '@/core/orvia' {
  interface Services { doctorsService: DoctorsService }
}
Orvia.service('doctorsService', (services) => new DoctorsService(services))
