import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

type Operations = typeof import('./operations')
/** Imports the queries on first use, to keep this file small. */
const late = <Name extends keyof Operations>(name: Name) =>
  (async (...args: [never]) => (await import('./operations'))[name](...args)) as Operations[Name]

/** The second search engine for providers, which stands beside the platform's own. */
export class ProviderSearchService {
  constructor(private services: Services) {}

  getProviders = late('getProviders')
  getTypeahead = late('getTypeahead')
  getProviderDetails = late('getProviderDetails')
  getFacilityDetails = late('getFacilityDetails')
  interacted = late('interacted')

  /** Never rejects. `data` is null while the engine is not in use. */
  async getConfig(): Promise<{ data: Record<string, unknown> | null }> {
    const { $featureFlags, commonUtils, mixPanelService } = this.services
    if (!$featureFlags.fetchedFeatureFlags.useProviderSearchService) return { data: null }
    late('getConfig')(THEME_CONSTANTS.APP_PORTAL).catch((error: Error) => {
      commonUtils.captureException(error)
      mixPanelService.trackEvent(
        'GraphQL Experiment - ProviderSearchService.getConfig', { message: error.message })
    }).catch(() => {})
    return { data: {} }
  }
}

declare module '@/core/orvia' {
  interface Services { providerSearchService: ProviderSearchService }
}
Orvia.service('providerSearchService', (services) => new ProviderSearchService(services))
