import { expect, test, vi } from 'vitest'
import { Orvia } from './core/orvia'
import { installRestHandlers } from './core/rest/handlers'
import { router } from './core/router'
import './services'

const made = vi.spyOn(Orvia, 'service')
await import('./areas')
const names = made.mock.calls.map(([name]) => name).filter((name) => name.endsWith('Service'))

/** The methods that send something. */
const changesOf = (service: object) => {
  const names = new Set([...Object.keys(service), ...Object.getOwnPropertyNames(Object.getPrototypeOf(service) as object)])
  return [...names].map((name) => service[name as keyof typeof service] as unknown)
    .filter((method) => typeof method === 'function' && /\.(post|put|patch)\(|(one|part)\(.*\.remove\(/is.test(String(method))) as ((...given: number[]) => unknown)[]
}

test('a change that is refused, fails or is cut leaves members where they are, whichever service sends it', async () => {
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  const changed = new Set<string>()
  let status = 0
  vi.stubGlobal('fetch', vi.fn(async (address: string, { method = 'GET' }: RequestInit = {}) => {
    // What is only read may lead to the page that says so.
    if (method === 'GET') return new Promise<never>(() => {})
    changed.add(`${method} ${address}`)
    if (!status) throw new TypeError('Failed to fetch')
    return new Response('{}', { status })
  }))
  installRestHandlers()

  for (status of [400, 404, 500, 0]) {
    for (const name of names) {
      const service = Orvia.services[name]
      for (const change of changesOf(service)) {
        try { Promise.resolve(change.call(service, 1, 1, 1)).catch(() => {}) } catch { /* It wants more than numbers. */ }
      }
    }
    await new Promise((done) => setTimeout(done, 200))
  }
  const pages = go.mock.calls.map(([page]) => String(page))
  expect(pages.filter((page) => ['server_error', 'page_not_found', 'no_connection'].includes(page))).toEqual([])
  expect(changed.size).toBeGreaterThan(100)
})
