/*
 * Checks what different viewers find in the menu and where its entries lead. Cases spread a few
 * changes over the full `member`, so a changed `rights` or `permissions` replaces the whole record
 * instead of adding to it. Our own menu runs through `mobileList` or `desktopList`, a client's
 * through `mergeClientMenu`. The tests of client menus share `item` and alter it, so it is built
 * anew before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Section } from '@/core/guard/sectionPermissions'
import { registerStates } from '@/core/router'
import { routes } from '@/routes'
import '@/services'
import { destinationOf } from './destinations'
import { firstReadableArea } from './firstReadableArea'
import { heroSlides, programDescription } from './heroCarousel'
import { isMenuActive } from './isMenuActive'
import type { ClientMenuItem, Viewer } from './menuItem'
import { desktopList, mobileList } from './menuLists'
import { mergeClientMenu } from './mergeClientMenuItem'
import { getStaticMenuItems } from './staticMenu'

registerStates(routes)

/**
 * Sections that aren't named get no record at all, which is how a missing right looks to the menu.
 */
const may = (...sections: Section[]) => Object.fromEntries(sections.map((one) => [one, { read: true, all: true }]))

/** A member who may do everything, in an organisation that offers nothing special. */
const member: Viewer = {
  rights: may(
    'journeys', 'restrictedSection', 'clinicalSummaryPage', 'healthTimeline', 'labs', 'myFitness', 'doctors',
    'medication', 'pharmacies', 'claims', 'digitalWallet', 'healthCalendar', 'profileSettings'),
  permissions: { journey_permission: true, kinfold_permission: true, rewards_permission: true },
  client: {}, portalTiles: {}, appName: 'Orvia', kinfoldTerm: 'Circle', claimsPageName: 'Insurance',
  virtualHealthTabName: 'Visits',
  isVelmont: false, isBrookhale: false, isDemo: false, isGuest: false, isSpanish: false, isMobileView: false,
  isDashboard: true,
  hasMessaging: false, hasWellnessPrograms: false, hasProgramResources: false, hasCovidTracker: false,
  hasPriceCompare: false, hasTalkToDoctor: false,
  hasMarketplace: false, hasProviderSearch: false, hasLiveChat: true, planCount: 0,
}
/**
 * Cuts the suffix so that expectations stay short: `my-health-item` and `connected-health-subitem`
 * become `my-health` and `connected-health`, while `demo-program` stays whole.
 */
const ids = (items: { id: string }[]) => items.map(({ id }) => id.replace(/-(sub)?item$/, ''))
const tiles = (viewer: Partial<Viewer>) => ids(mobileList(getStaticMenuItems({ ...member, ...viewer })))
const sideMenu = (viewer: Partial<Viewer>) => desktopList(getStaticMenuItems({ ...member, ...viewer }))

/**
 * In tile order, which the comparison checks too. `connected-health` is a sub-entry that
 * `mobileList` lifts out as a tile of its own.
 */
const EVERYTHING = [
  'journey', 'kinfold', 'my-health', 'my-doctor', 'medicine', 'claims', 'covid', 'calendar', 'rewards', 'profile',
  'settings', 'support', 'connected-health',
]
/**
 * Journeys and the restricted section may be read here, yet neither `journey` nor `kinfold` is
 * expected below: with `permissions` empty, the rights alone don't bring those tiles.
 */
const withBenefits: Partial<Viewer> = {
  rights: may('claims', 'journeys', 'restrictedSection'), permissions: {}, myBenefitsSectionId: 4,
  hasWellnessPrograms: true,
}
// `covid` stands in every row, even without rights. The three benefits rows differ by place:
// `my-benefits` on the wide dashboard, `benefits` in the phone's menu, and neither on the Spanish
// phone dashboard.
test.each<[string, Partial<Viewer>, string[]]>([
  ['a member with all rights', {}, EVERYTHING],
  ['rights that are not known yet', { rights: {} }, ['covid']],
  ['somebody who may read the medicines', { rights: may('medication', 'clinicalSummaryPage') },
    ['my-health', 'medicine', 'covid']],
  ['visits before the medicines', { rights: may('medication'), portalTiles: { appointments: true } },
    ['appointment', 'medicine', 'covid']],
  ['claims switched off by the client', { client: { disable_claims_financials_page: true } },
    EVERYTHING.filter((id) => id !== 'claims')],
  ['benefits and wellness', withBenefits,
    ['claims', 'covid', 'my-benefits', 'wellness-programs', 'support']],
  ['the same on a phone, in the menu', {
    ...withBenefits, isMobileView: true, isDashboard: false,
  }, ['claims', 'covid', 'benefits', 'wellness-programs', 'support']],
  ['the same in Spanish', {
    ...withBenefits, isMobileView: true, isSpanish: true,
  }, ['claims', 'covid', 'wellness-programs', 'support']],
  ['programs of a demonstration', { rights: may('claims'), isDemo: true, hasProgramResources: true },
    ['claims', 'covid', 'demo-program']],
])('tiles: %s', (_, viewer, expected) => { expect(tiles(viewer)).toEqual(expected) })

// `withPages` builds the entry's `select` from its own pages and those of the sub-entries that
// pass `isVisible`. Without the right to allergies, that page must not light up "My Health".
test('the side menu stands for all pages of its visible sub-entries, in their order', () => {
  const rights = may('clinicalSummaryPage', 'labs', 'doctors')
  const health = sideMenu({ rights }).find(({ id }) => id === 'my-health-item')!
  expect(ids(health.sub_items!)).toEqual(['clinical-summary', 'labs', 'medical-record-connection'])
  expect(isMenuActive(health, { state: 'lab_detail', params: {} })).toBe(true)
  expect(isMenuActive(health, { state: 'allergies', params: {} })).toBe(false)
})

// Menus that organisations have put together themselves

let item: ClientMenuItem
/**
 * Reads `item` at the time of the call, so changes made to it earlier in a test count. The result
 * is undefined if the entry was dropped.
 */
const merged = (viewer: Partial<Viewer> = {}) => mergeClientMenu([item], { ...member, ...viewer })[0]
beforeEach(() => { item = { id: 'medicine-item', title: 'Pharmacy', icon: 'pills', dashboard_order: 3 } })

test('a client\'s entry is completed by ours', () => {
  // `state` and `permission` come from our defaults, as the client sent neither. `dashboard_order`
  // 3 turns into `order_mobile` 3.
  expect(merged()).toMatchObject({ title: 'Pharmacy', state: 'medicationsPharmacy', permission: true, order_mobile: 3 })
  Object.assign(item, {
    allowed_access: false, click_disabled: 'yes', icon_url: 'https://a.example/i.svg',
    external_link: 'https://a.example/',
    title_mobile: 'Rx', translated_title: 'Farmacia',
    sub_items: [{ id: 'unknown' }, { id: 'cabinet-subitem', title: 'Cabinet' }],
  })
  // The icon address displaces the icon `pills`. Without a translated short title, `Rx` gives way
  // to `Farmacia`. The expected array has one element, so the unknown sub-entry must be gone.
  expect(merged({ isSpanish: true })).toMatchObject({
    title: 'Farmacia', title_mobile: 'Farmacia', permission: false, icon: undefined, image: 'https://a.example/i.svg',
    link: 'https://a.example/', sub_items: [{ state: 'medications' }],
  })
  // `yes` is no boolean, so `click_disabled` is ignored.
  expect(merged()?.disabled).toBeUndefined()
})

// Columns are the case, the id, the titles of the resulting tiles and further fields.
// `constructor` would be found by a plain lookup in the defaults, hence `Object.hasOwn` there.
// `navigator` has no default permission. `create-account` stays hidden for members, because
// `allowed_access` changes only the permission. For `my-health-item`, Pharmacy has order 3 and
// Devices has none, so Devices sorts last.
test.each<[string, string, string[], Partial<ClientMenuItem>?]>([
  ['an entry that the app does not know', 'parking', []],
  ['a name that every object has', 'constructor', []],
  ['one that only the client can allow', 'navigator', []],
  ['one for guests, which would sign a member out', 'create-account', [], { allowed_access: true }],
  ['one that is named by us', 'kinfold-item', ['Circle']],
  ['one with a page that is a tile in our menu, too', 'my-health-item', ['Pharmacy', 'Devices'],
    { sub_items: [{ id: 'connected-health-subitem', title: 'Devices' }] }],
  ['one whose open fields come as null', 'medicine-item', ['Pharmacy'], { permission: null, select: null, sub_items: null } as never],
])('%s', (_, id, titles, more) => {
  // Without a platform `isFor` would refuse every entry, and the empty expectations would prove
  // nothing. The title from `beforeEach` stays, so `Pharmacy` also appears under other ids.
  Object.assign(item, { id, platform: 'both', ...more })
  expect(mobileList(mergeClientMenu([item], member)).map(({ title }) => title)).toEqual(titles)
})

test('an entry or a program that comes as null takes nothing else along', () => {
  // One entry is left: the null beside it is dropped, and the null among its sub-entries doesn't
  // cost it its place.
  expect(mergeClientMenu([null as never, { ...item, sub_items: [null as never] }], member)).toHaveLength(1)
  const programs = [null as never, { dashboard_title: 'Sleep well' }]
  expect(heroSlides(member, { dashboard: { dashboard_visible_programs: programs } })[0]?.title).toBe('Sleep well')
})

test('of the entries that share the provider search only the one shows that the member came by', () => {
  // The state is fixed and in `select`, so only the flags in the parameters can decide.
  const at = (id: string, params: object) =>
    isMenuActive({ id, select: ['find_a_doctor'] }, { state: 'find_a_doctor', params: { ...params } })
  // The flag sits inside encoded JSON, as the provider search carries it, so this also covers the
  // decoding in `isOn`.
  const urgent = { providerData: encodeURIComponent('{"isUrgentCare":true}') }
  // The plain search is current here because only the vaccine flag rules it out.
  expect([at('urgent-care', urgent), at('primary-care', urgent), at('find-care-search', urgent)])
    .toEqual([true, false, true])
  // Here the flag is a parameter of its own, without `providerData`. The vaccine entry is off
  // because neither its flag nor the state `vaccine_doses` is present.
  expect([at('covid-vaccine', {}), at('find-care-search', { isCovidVaccineFlow: true })]).toEqual([false, false])
})

test('a program without an end names no day', () => {
  // The placeholder becomes empty text, and the space before it stays.
  expect(programDescription({ end_date: null, program_description: 'Join {{ program_end_date }}' })).toBe('Join ')
})

// Destinations

test.each<[string, Partial<Viewer>, string | undefined]>([
  ['health', {}, 'clinical_summary'],
  ['health', { rights: may('labs') }, 'labs'],
  ['health', { rights: may('doctors'), isVelmont: true }, 'doctors_list'],
  ['claimsFinancials', { rights: may('myPolicy') }, 'plan_benefits'],
  ['claimsFinancials', { rights: {} }, undefined],
  ['planBenefits', { planCount: 2 }, 'plan_benefits_documents'],
  ['healthJourney', {}, 'journeys'],
  ['healthJourney', { journeyId: 7 }, 'journey_detail'],
  ['findDoctor', { hasProviderSearch: true }, 'rezirire_search'],
  ['toString', {}, undefined],
])('%s with %o leads to %s', (key, viewer, state) => {
  // Undefined covers both a destination with no readable page and an unknown key. `toString` makes
  // sure that names inherited from `Object.prototype` don't count as keys.
  expect(destinationOf(key, { ...member, ...viewer })?.state).toBe(state)
})

// Shows which area wins when several are readable; the order in which the sections are named
// doesn't decide. The timeline beats claims although it is named second, and medicines beat the
// clinical summary. `visit` alone opens no area.
test.each<[Section[], string | undefined]>([
  [['journeys', 'claims', 'healthTimeline'], 'dashboard'],
  [['claims', 'healthTimeline'], 'health_timeline'],
  [['medication', 'clinicalSummaryPage'], 'medications_pharmacies'],
  [['allergy', 'clinicalSummaryPage', 'healthTimeline', 'doctors'], 'clinical_summary'],
  [['myFitness', 'doctors'], 'my_fitness'],
  [['teladoc', 'healthTimeline'], 'talk_to_doctor'],
  [['digitalWallet'], 'id_cards'],
  [['myPolicy'], 'plan_benefits'],
  [['scheduling', 'healthCalendar'], 'upcoming_appointments_list'],
  [['visit'], undefined],
])('who may read only %s starts at %s', (sections, state) => {
  expect(firstReadableArea(may(...sections))).toBe(state)
})
