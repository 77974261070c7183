import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'

const { APIUrls: { endpoints: { care_options, health_conditions } }, SERVICE_CACHE_TIME } = OV_CONSTANTS

/** A kind of care that helps. Priority 1 comes first. */
export interface CareOption { name: string, priority: number, specialities: number[] }
export interface HealthCondition { id: number, name: string, priority: number }

export class SymptomCheckerService {
  constructor(private services: Services) {}
  getCareOptions = (params: { health_condition_ids?: number[] } = {}) =>
    this.services.Divurodarez.one(care_options).inBackground().get<CareOption[] | null>(params).then(recordsOf)
  getHealthConditions = (cache = true) => this.services.cacheService.cacheApiCall<HealthCondition[] | null>(
    health_conditions, health_conditions, SERVICE_CACHE_TIME.health_conditions, cache).then(recordsOf)
}

declare module '@/core/orvia' {
  interface Services { symptomCheckerService: SymptomCheckerService }
}
Orvia.service('symptomCheckerService', (services) => new SymptomCheckerService(services))
