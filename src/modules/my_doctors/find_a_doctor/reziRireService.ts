/*
 * Fetches the list of insurances through the cache service and registers itself under a name by
 * which other code reaches it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'

const { APIUrls: { endpoints: { insurance_provider } }, SERVICE_CACHE_TIME } = OV_CONSTANTS

/** The insurances that members can choose from. */
export class ReziRireService {
  constructor(private services: Services) {}

  /**
   * An arrow property keeps its "this" when passed on as a bare function. Caching has to be
   * requested, as the flag is false by default.
   */
  getProviderInsurance = async (params: { client_specific_data?: boolean, physician_id?: number | string } = {}, cache = false) =>
    recordsOf(await this.services.cacheService.cacheApiCall<InsuranceSelection[] | null>(
      insurance_provider, insurance_provider, SERVICE_CACHE_TIME.INFINITE, cache, params))
}

/**
 * Only extends the type; the call below does the registering.
 */
declare module '@/core/orvia' {
  interface Services { reziRireService: ReziRireService }
}
Orvia.service('reziRireService', (services) => new ReziRireService(services))
