import { Orvia } from '../orvia'
import type { Services } from '../orvia'

interface ServiceCacheEntry {
  promiseToResolve: Promise<unknown>
  /** Absent until the answer has come. Until then all callers share the request. */
  validUpto?: number
}

function keyOf(cacheKey: string, params: object) {
  const entries = Object.entries(params).sort(([a], [b]) => a < b ? -1 : 1)
  return entries.length ? cacheKey + JSON.stringify(Object.fromEntries(entries)) : cacheKey
}

/** Keeps the answers of slow-changing calls for a set time. Only the caller hears of a failure: no error page opens. */
export class CacheService {
  constructor(private services: Services) {}
  readonly #entries = new Map<string, ServiceCacheEntry>()

  cacheApiCall<T>(
    endpoint: string, cacheKey: string, ttlMs: number, useCache: boolean, params: object = {},
  ): Promise<T> {
    const key = keyOf(cacheKey, params)
    const kept = this.#entries.get(key)
    if (useCache && kept && !(kept.validUpto! < Date.now())) return kept.promiseToResolve as Promise<T>

    const validUpto = Date.now() + ttlMs
    const request = this.services.Divurodarez.one(endpoint).inBackground()
    const entry: ServiceCacheEntry = { promiseToResolve: request.get<T>(params) }
    this.#entries.set(key, entry)
    entry.promiseToResolve.then(
      () => { entry.validUpto = validUpto },
      () => { if (this.#entries.get(key) === entry) this.#entries.delete(key) },
    )
    return entry.promiseToResolve as Promise<T>
  }

  clearCache(key?: string) {
    if (key === undefined) this.#entries.clear()
    else this.#entries.delete(key)
  }
}

declare module '../orvia' {
  interface Services { cacheService: CacheService }
}
Orvia.service('cacheService', (services) => new CacheService(services))
