/*
 * Drives the router through three small states to check that the way back survives moves, links
 * and changed parameters, and that `followAction` picks between an outside page and the app's own.
 * Importing `later` puts the navigation helpers on `commonUtils`, where the first two tests call
 * them.
 */
import { expect, test, vi } from 'vitest'
import '@/core/constants'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import '@/services'
import '../later'
import { followAction } from './followAction'

const { rootScope, services: { commonUtils } } = Orvia
// UI-Router works with declared parameters, so each state has `params` in its address for the
// record.
registerStates([
  { name: 'start', url: '/start/?params' },
  { name: 'list', url: '/list/?params&search' },
  { name: 'detail', url: '/detail/?params&next&next_param' },
])
const here = () => [router.globals.current.name, router.globals.params.search]

test('views from outside packages go to pages and back by name', async () => {
  await commonUtils.goToState('list', { search: 'iron' }, 'start', {}, { successState: 'start' })
  // Null doesn't bring in a default value, so this call shows that `goToState` copes with it.
  await commonUtils.goToState('detail', null, 'list', router.globals.params, null, null, null, null)
  const { params } = router.globals.params
  expect(commonUtils.decodeParams(params)).toMatchObject({ back: 'list', params: { search: 'iron' }, successState: 'start' })
  expect(commonUtils.isBack(router.globals)).toBe(true)

  await commonUtils.goBackToState(params, 'detail')
  expect(here()).toEqual(['list', 'iron'])
  // The record in `params` names `list`, and the one inside it names `start`. The call returns no
  // promise, so the running transition is awaited instead.
  commonUtils.doubleBackToState(params, 'detail')
  await router.globals.transition?.promise
  expect(here()).toEqual(['start', undefined])

  // A view that only changes the parameters of its own page keeps the way back.
  await commonUtils.goToState('list', {}, 'start')
  // The target leaves `params` out here, and UI-Router keeps the current value when a state goes
  // to itself.
  await commonUtils.goToState('list', { search: 'zinc' }, null, null, null, null, true)
  expect(here()).toEqual(['list', 'zinc'])
  expect(commonUtils.isBack({ params: router.globals.params })).toBe(true)

  // `successState` is passed on even to a page without "Back".
  await commonUtils.goToState('detail', {}, null, { params })
  expect(commonUtils.decodeParams(router.globals.params.params)).toMatchObject({ successState: 'start' })
})

test('links carry the way back to the page that they name', async () => {
  // `successState` belongs to the earlier page, so links don't pass it on.
  const own = { params: commonUtils.encodeParams({ back: 'start', successState: 'start' }), search: 'iron' }
  await router.stateService.go('list', own)
  rootScope.APP_URLS = { webapp_domain: 'https://portal.example' } as typeof rootScope.APP_URLS
  // Encoded twice, because the router decodes the query once and `decodeParams` decodes the value
  // again.
  const wayBack = encodeURIComponent(commonUtils.encodeParams({ back: 'list', params: own }))
  expect(commonUtils.prepareWebappSiteURL('a.pdf')).toBe('https://portal.example/a.pdf')
  expect(commonUtils.prepareWebappSiteURL('#/detail/?next=a', 'list')).toBe(`https://portal.example/#/detail/?next=a&params=${wayBack}`)
  commonUtils.completeTask('/detail/', 'list')
  expect(location.hash).toBe(`#/detail/?params=${wayBack}`)
})

test.each([
  ['a page outside stands in for a part of the patient portal', { letters: 'https://letters.example' }, 'https://letters.example', '#/start/'],
  ['without one the app itself says why there is none', {}, undefined, expect.stringContaining('#/detail/?tileState=letters&params=')],
])('%s', async (_, mychart_programs_resources_redirection_mapping, opened, page) => {
  const { dynamicSettingsService, profileService } = Orvia.services
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({ mychart_programs_resources_redirection_mapping } as never)
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
  const open = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  location.hash = '#/start/'
  // Only the second row reaches the app's own page, as its mapping has no address for `letters`.
  await followAction('/detail/?tileState=letters', true)
  expect([open.mock.lastCall?.[0], location.hash]).toEqual([opened, page])
  // Otherwise the next row would still see this one's `open` call.
  open.mockRestore()
})
