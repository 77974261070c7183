import { Orvia } from '@/core/orvia'

export class ProviderSearchService {
  /** Never rejects. `data` is null while the provider-search service is not in use. */
  async getConfig(): Promise<{ data: Record<string, unknown> | null }> { return { data: null } }
}

declare module '@/core/orvia' {
  interface Services { providerSearchService: ProviderSearchService }
}
Orvia.service('providerSearchService', () => new ProviderSearchService())
