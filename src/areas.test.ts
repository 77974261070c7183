/*
 * Checks rules that hold across the services of many areas, by watching the requests they send
 * through a replaced `fetch`. The first test types a name with a curly apostrophe into each search
 * and expects a straight one in the request. The second collects the services registered while the
 * areas load, calls their changing methods under several kinds of failure, and expects no move to
 * an error page.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from './core/orvia'
import { installRestHandlers } from './core/rest/handlers'
import { router } from './core/router'
import './services'
import type { PssQuery } from './shared/records/providerSearch'

/**
 * Has to be in place before the areas load, because they register their services while loading. A
 * static import would run before this line, and `names` would stay empty.
 */
const made = vi.spyOn(Orvia, 'service')
await import('./areas')
const names = made.mock.calls.map(([name]) => name).filter((name) => name.endsWith('Service'))

test.each<[string, (typed: string) => Promise<unknown>]>([
  ['providers', (search) => Orvia.services.doctorsService.doctorSearch({ search })],
  ['providers, by suggestions', (content) => Orvia.services.doctorsService.doctorTypeAheadSearchNew({ content })],
  ['providers, by the other engine', (search) => Orvia.services.providerSearchService.getProviders({ search } as PssQuery)],
  ['suggestions of the other engine', (search) => Orvia.services.providerSearchService.getTypeahead({ search } as PssQuery)],
  ['pharmacies', (search) => Orvia.services.pharmaciesService.getPharmacySearchResult({ search })],
  ['pharmacies, by suggestions', (search) => Orvia.services.pharmaciesService.pharmacyTypeAheadSearch({ search })],
  ['insurers', (search) => Orvia.services.payorService.getPayorTypeAhead({ search })],
  ['plans', (search) => Orvia.services.payorService.getMemberPlanChoice({ search, payor: 1 })],
  ['places', (search) => Orvia.services.gozioService.getPlaceList({ search })],
  ['procedures', (search_text) => Orvia.services.clinicalSummaryService.procedureTypeAhead({ search_text })],
])('the names in the platform\'s own lists are asked for with its own sign, whatever the phone writes: %s', async (_, ask) => {
  const asked: string[] = []
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    // Joins the readable address and the body, since a search may send its text in either one.
    asked.push(decodeURIComponent(address).replaceAll('+', ' ') + String(body))
    return new Response('{}')
  })
  await ask('Luke’s').catch(() => {})
  expect(asked.join()).toContain('Luke\'s')
})

/** The service's methods whose code sends a POST, PUT, PATCH or DELETE request. */
const changesOf = (service: object) => {
  const names = new Set([...Object.keys(service), ...Object.getOwnPropertyNames(Object.getPrototypeOf(service) as object)])
  // Judges by the source text of a method, so one that merely calls another changing method isn't
  // found. `remove` counts only after `one(` or `part(` on the same line, which leaves out other
  // uses of that name.
  return [...names].map((name) => service[name as keyof typeof service] as unknown)
    .filter((method) => typeof method === 'function' && /\.(post|put|patch)\(|(one|part)\(.*\.remove\(/is.test(String(method))) as ((...given: number[]) => unknown)[]
}

test('a change that is refused, fails or is cut leaves members where they are, whichever service sends it', async () => {
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  const changed = new Set<string>()
  let status = 0
  vi.stubGlobal('fetch', vi.fn(async (address: string, { method = 'GET' }: RequestInit = {}) => {
    // Only changes are tested here. A failed GET may open an error page, so GET requests stay unanswered.
    if (method === 'GET') return new Promise<never>(() => {})
    changed.add(`${method} ${address}`)
    if (!status) throw new TypeError('Failed to fetch')
    return new Response('{}', { status })
  }))
  installRestHandlers()

  // Sets the outer `status`, which `fetch` reads at the time of each request; 0 stands for a lost
  // connection. The pause after each round lets its requests finish before the status changes.
  for (status of [400, 404, 500, 0]) {
    for (const name of names) {
      const service = Orvia.services[name]
      for (const change of changesOf(service)) {
        try { Promise.resolve(change.call(service, 1, 1, 1)).catch(() => {}) } catch { /* The method needs other arguments. */ }
      }
    }
    await new Promise((done) => setTimeout(done, 200))
  }
  const pages = go.mock.calls.map(([page]) => String(page))
  expect(pages.filter((page) => ['server_error', 'page_not_found', 'no_connection'].includes(page))).toEqual([])
  // Without this, the test would also pass if no method had been found or no request sent.
  expect(changed.size).toBeGreaterThan(100)
})
