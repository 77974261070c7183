/*
 * Checks when `UserInteractionService` opens an introduction and when it holds it back. `recorded`
 * plays the server's list: `get` reads it and `post` adds to it. Each test gets a new service and
 * a new, real `CacheService`, so nothing remembered carries over.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CacheService } from '../rest/cacheService'
import { ApiError } from '../rest/client'
import { UserInteractionService } from './userInteractionService'

/**
 * `latestTarget` is where the member is heading and `globals.current` is the page shown. An
 * introduction opens only while the two names agree.
 */
const guard = vi.hoisted(() => ({ latestTarget: 'kinfold' }))
vi.mock('../guard/wantedPage', () => guard)
const globals = vi.hoisted(() => ({ current: { name: 'kinfold' } }))
vi.mock('../router', () => ({ router: { globals } }))

const stored: Record<string, unknown> = {}
let recorded: { interaction: string }[]
/**
 * Returns a copy, so a later `post` can't alter a list already handed out.
 */
const get = vi.fn(async () => [...recorded])
const post = vi.fn(async (body: { interaction: string }) => { recorded.push(body) })
const open = vi.fn(() => ({ result: Promise.resolve() }))
const failure = new ApiError(503, { status: 503, data: '', config: { url: '', method: '', params: {} } })

let service: UserInteractionService
beforeEach(() => {
  vi.clearAllMocks()
  recorded = [{ interaction: 'labs' }]
  delete stored.isAdminImpersonation
  const services = {
    appStorage: { get: (key: string) => stored[key] },
    modalService: { open },
    Divurodarez: { one: () => ({ inBackground: () => ({ get, post }) }) },
  }
  service = new UserInteractionService({ ...services, cacheService: new CacheService(services as never) } as never)
})

const options = { templateUrl: 'modules/kinfold/modals/kinfold_intro_modal' } as const

test('an introduction opens once, also for two screens that ask at the same time', async () => {
  const opened = await Promise.all([1, 2].map(() => service.openExplainerModal('kinfold', options)))
  // The first call notes the key before it waits for the server, so the second finds it there and
  // gets null.
  expect(opened.map(Boolean)).toEqual([true, false])
  expect(await service.openExplainerModal('labs', options)).toBeNull()
  // The modal is returned without waiting for the record to be posted.
  await vi.waitFor(() => expect(recorded).toEqual([{ interaction: 'labs' }, { interaction: 'kinfold' }]))
  expect(open).toHaveBeenCalledOnce()
})

test('whoever goes on before the server has answered meets the introduction at the next visit, not on the next page', async () => {
  const asked = service.openExplainerModal('kinfold', options)
  guard.latestTarget = 'settings'
  // `settings` is still loading while the old page requests another introduction.
  const asksLate = service.openExplainerModal('claims', options)
  expect([await asked, await asksLate, open.mock.calls.length]).toEqual([null, null, 0])
  // The names agree again and stay 'settings' for the tests below, since `beforeEach` doesn't
  // reset them.
  globals.current.name = 'settings'
  expect(await service.openExplainerModal('kinfold', options)).not.toBeNull()
})

test('after sign-out the server decides again', async () => {
  await service.markInteractionComplete('kinfold')
  await service.markInteractionComplete('kinfold')
  expect(post).toHaveBeenCalledOnce()
  service.clearInterationsList()
  // The local memory is empty now, so this null comes from the server's list, fetched anew after
  // the post.
  expect(await service.openExplainerModal('kinfold', options)).toBeNull()
})

test('it shows when the server can\'t tell, and an administrator never sees it', async () => {
  get.mockResolvedValueOnce(null as never)
  expect(await service.openExplainerModal('support', options)).not.toBeNull()
  get.mockRejectedValue(failure)
  post.mockRejectedValue(failure)
  expect(await service.openExplainerModal('kinfold', options)).not.toBeNull()
  // Counts as seen in this run, although recording it failed.
  expect(await service.openExplainerModal('kinfold', options)).toBeNull()
  stored.isAdminImpersonation = true
  post.mockClear()
  expect(await service.openExplainerModal('claims', options)).toBeNull()
  expect([await service.markInteractionComplete('claims'), post.mock.calls]).toEqual([false, []])
  // `vi.clearAllMocks` clears calls but keeps implementations, so the rejecting `get` would
  // outlast this test.
  get.mockImplementation(async () => [...recorded])
})
