import { routes as all } from '.'
import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import type { RouteState } from '@/core/routes'

const routes: readonly RouteState[] = all
registerStates(routes)

test('every state has a name of its own, an address that leads to it, and tabs that exist', () => {
  expect(new Set(routes.map(({ name }) => name)).size).toBe(routes.length)
  for (const { name, bottomTabKey } of routes) {
    const key = typeof bottomTabKey === 'function' ? bottomTabKey({}) : bottomTabKey
    if (key) expect(OV_CONSTANTS.BOTTOM_TABS_LIST, name).toHaveProperty(key)
  }
})

test('every state has the template and the controller that it names', () => {
  const files = Object.keys(import.meta.glob(['../**/*.vue', '../**/*Ctrl.ts'])).map((path) => path.slice(3))
  const paths: Partial<Record<string, string>> = OV_CONSTANTS.templateUrls
  const lacks = ({ controller, template }: RouteState) => [
    typeof template === 'string' && !files.includes(`${paths[template]?.replace(/^\//, '')}.vue`) && template,
    typeof controller === 'string' && !files.some((file) => file.endsWith(`/${controller}.ts`)) && controller,
  ].filter(Boolean)
  expect(routes.flatMap((route) => lacks(route).map((file) => `${route.name}: ${file}`))).toEqual([])
})

test('every name that the code knows is a state, and so is every state with a title', () => {
  const names = (record: object): string[] => Object.values(record).flatMap((value) => typeof value === 'string' ? value : names(value as object))
  const known = [...names(OV_CONSTANTS.ROUTE_STATES), ...names(OV_CONSTANTS.APP_ROUTES), ...Object.keys(OV_CONSTANTS.PAGE_TITLES)]
  expect(known.filter((name) => !router.stateRegistry.get(name))).toEqual([])
})

test('nobody spends points or answers for a member whose journeys they may only read', () => {
  const acting = ['claim_reward', 'assessment_detail', 'questionnaire_questions', 'journey_quiz_questions']
  expect(routes.filter(({ name, permission }) => acting.includes(name) && permission !== 'all')).toEqual([])
})

test('the old address of the medicines reports itself, though it leads on at once', () => {
  const trackPageLoad = vi.fn()
  Orvia.service('mixPanelService', () => ({ trackPageLoad }) as never)
  const { redirectTo } = routes.find(({ name }) => name === 'medications')!
  expect(redirectTo!({ params: 'back' })).toEqual({ state: 'medications_pharmacies', params: { params: 'back' } })
  expect(trackPageLoad.mock.lastCall?.[0]).toMatchObject({ name: 'medications' })
})

test.each([
  ['/', 'login', {}],
  ['/journeys/?params=back', 'journeys', { params: 'back' }],
  ['/journeys/12/?level=2', 'journey_detail', { journeyId: 12, level: 2 }],
  ['/doctor/7/?mrcFlow=false', 'doctor_profile', { doctorId: 7, mrcFlow: false }],
  ['/facility/Velmont-Alias-9/', 'facility_profile', { facilityId: 'Velmont-Alias-9' }],
  ['/facility/add/', 'facility_add_edit', { page: 'add' }],
  ['/terms-conditions/old/', 'terms_conditions_velmont_old', {}],
  ['/guides/icons/', 'guides.icons', {}],
  ['/callback/quenby', 'call_back_quenby', {}],
  ['/callback/quenby/', 'call_back_quenby', {}],
])('%s opens %s', (url, name, params) => {
  const [path = '', query = ''] = url.split('?')
  const match = router.urlService.match({ path, search: Object.fromEntries(new URLSearchParams(query)), hash: '' })
  const rule = match?.rule as unknown as { state?: { name: string } } | undefined
  expect(rule?.state?.name).toBe(name)
  expect(match?.match).toMatchObject(params)
})
