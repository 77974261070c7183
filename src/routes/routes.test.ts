/*
 * Checks the joined route table against the constants, the files on disk and the real router, so
 * that a misspelt name fails here and not during navigation. The states are registered once at
 * load, and the later tests look up names and match addresses in that shared router. Some tests
 * also write to the shared `Orvia` root scope or replace a service without restoring it, so a new
 * test should set the values it relies on itself.
 */
import { routes as all } from '.'
import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { pathOpens } from '@/core/guard/pathOpens'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import type { PageName, RouteState } from '@/core/routes'

/**
 * Widened from the literal types of the table, so that optional fields such as `redirectTo` and
 * `permission` can be read on an entry that doesn't declare them.
 */
const routes: readonly RouteState[] = all
// Runs before the tests, since the name lookups and the address matching need a filled registry.
registerStates(routes)

/** Pages behind sign-in without a `kinfoldSection`, so that every helper may open them. */
const OPEN_ON_PURPOSE: PageName[] = [
  'introduction',
  'onboarding_todo_list',
  'dashboard',
  'about',
  'todo_page',
  'feature_detail',
  'construction',
  'referral',
  'marketplace',
  'profile',
  'my_profile',
  'edit_profile',
  'notification_settings',
  'security',
  'documents_update',
  'kinfold_no_access',
  'kinfold_switch',
  'minor_account_notification_confirmation',
  'clinical_summary',
  'health_timeline',
  'labs',
  'my_fitness',
  'sources',
  'my_fitness_detail',
  'mychart',
  'medrefill',
  'evisit',
  'symptomchecker',
  'patientestimates',
  'financialAssistance',
  'accountsummary',
  'appointments',
  'messages',
  'scheduling',
  'letters',
  'growthchart',
  'questionnaire',
  'rezirire_search',
  'search_care',
  'nice_work',
  'have_emergency',
  'teladoc_restricted',
  'telemedicine_partner_error',
  'rezirire_landing',
  'squeeze_page_intro',
  'squeeze_page_form',
  'squeeze_page_submission',
  'squeeze_page_sorry',
  'pricing_comparison',
  'formulary',
  'claims_help',
  'billing_insurance',
  'records_transfer',
  'call_back_quenby',
  'third_party_request_process',
  'coffee_page',
  'support',
  'other_support_section',
  'other_support_detail_section',
  'knowledge_center',
  'knowledge_center_sections',
  'knowledge_center_articles',
  'demo_programs',
  'demo_recommended_programs',
  'demo_in_progress_programs',
  'demo_completed_programs',
  'demo_sleep_program_results',
  'demo_sleep_program_survey',
  'demo_roundtrip_program_introduction',
  'demo_everly_well_program_introduction',
  'demo_rx_live_program_introduction',
  'demo_ginger_program_introduction',
  'demo_virta_program_introduction',
  'demo_maven_program_introduction',
  'programs_resource_category_list',
  'resource_category',
  'resource_detail',
  'covid_resource_category_list',
  'covid_resource_category',
  'covid_resource',
  'covid_content',
  'covid_detail',
  'explore',
  'places',
  'valet_list',
  'indoor_map_list',
  'save_my_spot',
  'transportation',
  'view_parking_image',
  'indoor_map',
  'indoor_map_navigation',
  'providers',
  'route_preview',
  'location_details',
]

test('every state has a name of its own, an address that leads to it, and tabs that exist', () => {
  // A Set drops repeats, so two states with one name make it smaller than the list.
  expect(new Set(routes.map(({ name }) => name)).size).toBe(routes.length)
  for (const { name, bottomTabKey } of routes) {
    // Called with no params, a function shows just its default branch: the profile pages give
    // 'DOCTORS_TAB' here. States without a tab are skipped below.
    const key = typeof bottomTabKey === 'function' ? bottomTabKey({}) : bottomTabKey
    if (key) expect(OV_CONSTANTS.BOTTOM_TABS_LIST, name).toHaveProperty(key)
  }
})

test('every state has the template and the controller that it names', () => {
  // Only the keys are used, so no page is loaded. '../pages/Labs.vue' becomes 'pages/Labs.vue',
  // the form that the template paths have without their leading slash.
  const files = Object.keys(import.meta.glob(['../**/*.vue', '../**/*Ctrl.ts'])).map((path) => path.slice(3))
  const paths: Partial<Record<string, string>> = OV_CONSTANTS.templateUrls
  // Returns the names for which no file exists. A template given as a function, as for
  // `affidavit`, is passed over. A key without a path turns into 'undefined.vue' and so is
  // reported. The slash before the controller name demands the whole file name: 'MyLabsCtrl.ts'
  // doesn't count for 'LabsCtrl'.
  const lacks = ({ controller, template }: RouteState) => [
    typeof template === 'string' && !files.includes(`${paths[template]?.replace(/^\//, '')}.vue`) && template,
    typeof controller === 'string' && !files.some((file) => file.endsWith(`/${controller}.ts`)) && controller,
  ].filter(Boolean)
  expect(routes.flatMap((route) => lacks(route).map((file) => `${route.name}: ${file}`))).toEqual([])
})

test('every name that the code knows is a state, and so is every state with a title', () => {
  // Flattens nested groups: `{ A: 'labs', B: { C: 'login' } }` gives ['labs', 'login'].
  const names = (record: object): string[] => Object.values(record).flatMap((value) => typeof value === 'string' ? value : names(value as object))
  // For the titles the keys are the state names; in the other two records the values are.
  const known = [...names(OV_CONSTANTS.ROUTE_STATES), ...names(OV_CONSTANTS.APP_ROUTES), ...Object.keys(OV_CONSTANTS.PAGE_TITLES)]
  expect(known.filter((name) => !router.stateRegistry.get(name))).toEqual([])
})

test('a page behind sign-in names the right that it needs, or is open on purpose', () => {
  const { STATES_WITH_OR_WITHOUT_AUTH, STATES_WITHOUT_AUTH } = OV_CONSTANTS
  const withRight = routes.flatMap(({ kinfoldSection, name }) => kinfoldSection ? name : [])
  // A state counts as decided by its right, by the list above, or by one of the two sign-in
  // exception lists.
  const decided: string[] = [...withRight, ...OPEN_ON_PURPOSE, ...STATES_WITHOUT_AUTH, ...STATES_WITH_OR_WITHOUT_AUTH]
  // A state with `redirectTo` is exempt, as it shows no page itself.
  const forgotten = routes.flatMap(({ name, redirectTo }) => redirectTo || decided.includes(name) ? [] : name)
  expect(forgotten, 'Give these routes a `kinfoldSection`, or list them in OPEN_ON_PURPOSE').toEqual([])
  // The reverse check: a page that gains a right has to leave the list.
  expect(OPEN_ON_PURPOSE.filter((name) => withRight.includes(name)), 'These routes have one: take them out of OPEN_ON_PURPOSE').toEqual([])
})

test('nobody spends points or answers for a member whose journeys they may only read', () => {
  // Spell these as in the route table, because a name that matches no route drops out of the
  // filter.
  const acting = ['claim_reward', 'assessment_detail', 'questionnaire_questions', 'journey_quiz_questions']
  expect(routes.filter(({ name, permission }) => acting.includes(name) && permission !== 'all')).toEqual([])
})

test('the old address of the medicines reports itself, though it leads on at once', () => {
  const trackPageLoad = vi.fn()
  // Replaced before `redirectTo` is called, so that the report lands in the mock.
  Orvia.service('mixPanelService', () => ({ trackPageLoad }) as never)
  const { redirectTo } = routes.find(({ name }) => name === 'medications')!
  // Called directly, without a transition, which shows that the redirect itself reports the visit
  // and carries `params` along.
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
  // An address without '?' yields one part, so the query falls back to ''.
  const [path = '', query = ''] = url.split('?')
  // Only matches the address; no transition starts, so neither guards nor controllers run.
  const match = router.urlService.match({ path, search: Object.fromEntries(new URLSearchParams(query)), hash: '' })
  const rule = match?.rule as unknown as { state?: { name: string } } | undefined
  expect(rule?.state?.name).toBe(name)
  // Compares just the listed params, with their types: `level=2` must arrive as the number 2.
  expect(match?.match).toMatchObject(params)
})

test('a path opens with the right that its page asks for, also where that page only leads on', () => {
  // Reading medication is the only right held, so `/doctors/`, which asks for 'doctors', must be
  // refused.
  Orvia.rootScope.kinfoldSectionPermissions = { medication: { all: false, read: true } } as never
  const paths = [
    '/medications-pharmacies/', '#/medications-pharmacies', '/health-id/labs/', '/add-medication/?condition=1', '/add-prescription/', '/doctors/',
    'https://partner.example/doctors/', '/no-such-page/', '//', '', undefined,
  ]
  // The results follow the order of `paths`. The second shows that a leading '#' and a missing
  // final slash make no difference; the last five, which lead to no known page, count as open.
  expect(paths.map(pathOpens)).toEqual([true, true, false, false, false, false, true, true, true, true, true])

  Orvia.rootScope.kinfoldSectionPermissions = { journeys: { all: true, read: true } } as never
  // Only an explicit false closes the page: without any member permissions the right to journeys
  // is enough.
  const opens = [undefined, { journey_permission: true }, { journey_permission: false }].map((held) => {
    Orvia.rootScope.memberPermissions = held
    return pathOpens('/journeys/1/')
  })
  expect(opens, 'nor does what the client has switched off').toEqual([true, true, false])
})
