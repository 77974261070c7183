/*
 * Signs in as Alma, switches to her relatives and checks what each account shows, hides and leaves
 * behind in the browser. Each test starts with `signInAsAlma`; `choose` switches through the
 * dialog in the banner, and `goTo` changes only the hash, so the running app keeps its state from
 * page to page. Two tests work by comparison: one takes the menu before and after a switch, the
 * other takes what is stored for Alma, for Ben and for a visitor. Both need their first reading
 * before the switch happens.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()

async function signInAsAlma() {
  await app.platform.hasMet('show_medicines_explainer_modal', ...HEALTH_INTRODUCTIONS)
  const page = await app.open('/health-id/allergies/', DESKTOP)
  await signIn(page, 'alma')
  // Signing in leads to the address that was first asked for. Callers begin only when it has been
  // reached, so a late redirect can't undo their own `goTo`.
  await page.waitForURL(/allergies/)
  return page
}
const choose = async (page: Page, name: string) => {
  // A string matches any part of a name, so "Your" finds the button whatever else it says.
  await page.getByRole('banner').getByRole('button', { name: 'Your' }).click()
  await page.getByRole('dialog').getByRole('button', { name }).click()
}
/**
 * Works with and without a leading `#`, since the browser adds a missing one.
 */
const goTo = (page: Page, route: string) => page.evaluate((to) => { location.hash = to }, route)

test('a member acts for her mother, sees only what is shared, stays who signs in here, and comes back', async () => {
  const page = await signInAsAlma()
  await choose(page, 'Cora Marsh')
  await page.getByText("Viewing Cora's (mother) Account").waitFor()
  await page.waitForURL(/medications-pharmacies/)
  await goTo(page, '/health-id/allergies/')
  await page.getByText('You’re not authorized to view this information for this user.').waitFor()
  await page.getByRole('main').getByRole('button', { name: 'Back', exact: true }).last().click()
  await page.waitForURL(/medications-pharmacies/)

  await goTo(page, '/documents-update/')
  await page.getByRole('heading', { name: 'Updates to our Terms of Service' }).waitFor()
  // The count is taken at once and would be 0 on a page not drawn yet. The wait for the heading
  // above gives it its meaning.
  expect(await page.getByRole('button', { name: 'Accept' }).count(), 'nobody accepts terms for her').toBe(0)

  await goTo(page, '/security/')
  await page.getByRole('switch', { name: 'Save Email' }).click()
  // Cora's account is the one in view, yet the saved address has to be Alma's, who signs in on
  // this device. Cookies may hold `@` as `%40`, hence the decoding.
  expect(decodeURIComponent(await page.evaluate(() => document.cookie))).toContain('saved_user_id=alma@sample.test')

  await choose(page, 'Alma Marsh')
  await page.getByText("Viewing Cora's (mother) Account").waitFor({ state: 'detached' })
  await goTo(page, '/health-id/allergies/')
  await page.waitForFunction(() => document.title.startsWith('Allergies'))
})

/**
 * Matches the whole address: `#/` passes by the empty choice and `#/support/?showOther=true` by
 * `support\/.*`, while `#/profile/edit/` does not pass, because `profile/` has to be the end.
 */
const FOR_EVERYBODY = /^#\/(|medical\/emergency\/|support\/.*|knowledge_center\/|profile\/)$/
/** Pages that only links lead to, not the menu. */
const BEHIND_LINKS = [
  '#/kinfold/profile/101/', '#/kinfold/permissions/?inviteId=202', '#/kinfold/add-attestation/', '#/kinfold-account-management/?uuid=ben',
  '#/care-needs/1/', '#/care-need/1/', '#/care-plan/1/', '#/programs/1/', '#/your-documents/',
  '#/doctor/portals/?providerId=1', '#/medical-record/portal-credentials/?providerId=1', '#/confirm-your-providers/?points=5',
  '#/client-authorization/', '#/client-data-sharing/', '#/explore/favorites/',
  '#/medical/virtual-health/1/', '#/talk-to-doctor/redirect/', '#/sso/saml/login/pendra/lifeworks/',
  '#/medic-pharmacies/pharmacies/?from=talk_to_doctor&isSearch=false',
]
async function addressesInMenu(page: Page) {
  const menu = page.getByRole('navigation', { name: 'Main menu' })
  await menu.getByRole('link').first().waitFor()
  // The locator is evaluated anew in each round. An opened group no longer counts as closed, so
  // `first` moves on to the next one, and the loop ends when none is left.
  const closed = menu.getByRole('button', { name: 'Pages of', expanded: false })
  while (await closed.count()) await closed.first().press('Enter')
  return menu.getByRole('link').evaluateAll((links) => links.map((link) => link.getAttribute('href') ?? ''))
}

test('of an account that shares only medicines no address opens what the menu hides', async () => {
  const page = await signInAsAlma()
  const own = await addressesInMenu(page)
  await choose(page, 'Cora Marsh')
  await page.waitForURL(/medications-pharmacies/)
  const shared = await addressesInMenu(page)
  // What Alma can reach and Cora's menu lacks. The set drops addresses named in both lists, and
  // links that leave the app fall out because they don't start with `#`.
  const hidden = [...new Set([...own, ...BEHIND_LINKS])]
    .filter((address) => address.startsWith('#') && !shared.includes(address) && !FOR_EVERYBODY.test(address))
  // Guards against a test that passes with nothing to try. `BEHIND_LINKS` gives at most 19
  // addresses, so at least 12 have to come from Alma's own menu.
  expect(hidden.length).toBeGreaterThan(30)

  const refusal = page.getByText('You’re not authorized to view this information for this user.')
  const opened: string[] = []
  for (const address of hidden) {
    // A neutral page in between clears the last refusal. Without it, the text left from one
    // address would count for the next.
    await goTo(page, '/about/')
    await refusal.waitFor({ state: 'detached' })
    await goTo(page, address.slice(1))
    // A missing refusal is noted instead of thrown, so one run names all the addresses that
    // opened.
    await refusal.waitFor({ timeout: 3_000 }).catch(() => opened.push(address))
  }
  expect(opened).toEqual([])
})

test('a refused switch says why and changes nothing', async () => {
  const page = await signInAsAlma()
  // Gil is a minor whom nobody has acted for yet, so a dialog comes first.
  await choose(page, 'Gil Marsh')
  await page.getByRole('button', { name: 'Accept' }).click()
  await page.getByRole('alert').getByText('This account is locked for now.').waitFor()
  await page.getByRole('button', { name: 'Decline' }).click()
  await page.getByRole('dialog').getByText('Alma Marsh').waitFor()

  // The same switch, now by address instead of through the dialog. The reason then stands in the
  // page itself.
  await goTo(page, '/kinfold-switch/gil/')
  await page.getByRole('main').getByText('This account is locked for now.').waitFor()
  expect(await page.getByText(/^Viewing/).count()).toBe(0)
})

test('while only the list of relatives fails, members still read for whom they act, and no dialog stops them', async () => {
  const page = await signInAsAlma()
  await page.getByRole('banner').getByText('Your Account').waitFor()
  // Set once Alma's own account shows, so signing in is not disturbed and the switch below meets
  // the failure.
  await app.platform.answers({ key: 'kinfold_switch_choices', status: 503 })
  await goTo(page, '/kinfold-switch/ben/')
  // With the list at hand the banner reads "Viewing Ben's (son) Account", as in the next test.
  // Without it the relation is missing, but the name still shows.
  await page.getByText('Viewing Ben\'s Account').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('no form goes on in the record of another member: not in a second tab, nor after the session has run out', async () => {
  const page = await signInAsAlma()
  const second = await page.context().newPage()
  await second.goto(`${app.address}/#/health-id/allergy/add/`)
  await second.getByRole('heading', { name: 'Add Allergy' }).waitFor()
  // The first tab switches while the second has a form open for Alma. The second has to take over
  // Ben and leave the form by itself.
  await goTo(page, '/kinfold-switch/ben/')
  await second.getByText("Viewing Ben's (son) Account").waitFor()
  await second.waitForURL(/dashboard/)

  await page.waitForURL(/dashboard/)
  await goTo(page, '/health-id/allergy/add/')
  await page.getByRole('heading', { name: 'Add Allergy' }).waitFor()
  // A single 401 ends the session at the next read of the allergies. Later requests are answered
  // as usual, so signing in again works.
  await app.platform.answers({ key: 'allergies', status: 401, body: { detail: 'Invalid token.' }, times: 1 })
  await goTo(page, '/health-id/allergies/')
  await page.getByLabel(/^Password/).waitFor()
  // Back leads to the form, which now needs a sign-in and becomes its `next`. That form was opened
  // for Ben, so signing in as Alma has to end on the dashboard in her own account.
  await page.goBack()
  await page.waitForURL(/next=add_allergy/)
  await signIn(page, 'alma')
  await page.waitForURL(/dashboard/)
  await page.getByRole('banner').getByText('Your Account').waitFor()
})

const AREAS = [
  '/dashboard/', '/kinfold/', '/profile/', '/health-id/allergies/', '/health-id/labs/', '/health-id/clinical/', '/health-id/timeline/',
  '/health-id/sources/', '/doctors/', '/find-a-doctor/', '/appointments/upcoming/', '/calendar/', '/id-cards/', '/claims-list/', '/journeys/', '/rewards/',
  '/explore/', '/support/', '/notifications/',
]
/**
 * These may stay the same from one member to the next and even after logging out. The names in
 * `ofSignedIn` are excused only between two signed-in members.
 */
const ofDevice = [
  'APP_LANG', 'NG_TRANSLATE_LANG_KEY', 'ever_logged_in', 'featureFlags', 'liveChatDisabled', 'showHealthInformationModal', 'throttleSettings',
  'timeOfLiveChatDisabled', 'timeOfSavingThrottleSettings',
]
const ofSignedIn = [
  'KF_DATA_EXCHANGE_SWITCH', 'analyticsSuperProps', 'fhirToken', 'is_demo_user', 'is_guest_session', 'openDashboardMRCModal',
  'original_user_email', 'showEmergencyBanner',
]
/** Values that both members happen to share. */
const equal = ['bottom_tab_disabled', 'my_health_journey_id', 'onboarding_step_completed', 'payor_connected']

/** Cookies and both storages, without the `owner:` entries. */
const stored = (page: Page) => page.evaluate(() => Object.fromEntries([
  ...document.cookie.split('; ').map((cookie) => cookie.split('=')), ...Object.entries({ ...localStorage, ...sessionStorage }),
].filter(([key]) => key && !key.startsWith('owner:'))) as Record<string, string>)

test('whatever a member has looked at and begun, nothing of it is left for the next one', async () => {
  const page = await signInAsAlma()
  for (const route of AREAS) {
    await goTo(page, route)
    // Leave time for the page's requests, and for what it stores.
    await page.waitForTimeout(500)
  }
  await goTo(page, '/add-medication/')
  await page.getByPlaceholder('Search by medicine name').fill('lor')
  await page.getByRole('button', { name: 'Lorazepam' }).click()
  await page.getByRole('combobox', { name: /^Prescribing Doctor/ }).click()
  await page.getByRole('option', { name: 'Other', exact: true }).click()
  await page.waitForURL(/find-a-doctor/)
  const ofAlma = await stored(page)
  // Makes sure that there is a draft to lose. Otherwise the comparison below could pass because
  // nothing had been stored.
  expect(Object.keys(ofAlma)).toContain('prescription_form_data')

  await goTo(page, '/profile/edit/')
  // An edit that is not saved, which is why the switch below first asks "Wait!".
  await page.getByLabel(/^First Name/).fill('Alba')
  // Stretches the switch by a second. As soon as the banner names Ben, the half-filled form has to
  // be gone.
  await app.platform.answers({ key: 'kinfold_permissions', status: 200, delay: 1_000, times: 1 })
  await choose(page, 'Ben Marsh')
  await page.getByRole('dialog', { name: 'Wait!' }).getByRole('button', { name: 'Yes, I\'m Sure' }).click()
  await page.getByRole('button', { name: 'Accept' }).click()
  await page.getByText("Viewing Ben's (son) Account").waitFor()
  expect(await page.getByLabel(/^First Name/).count()).toBe(0)
  await page.waitForURL(/dashboard/)
  // Ben's values arrive after the page does. Read too early, the storage would lack what is to be
  // compared.
  await page.waitForFunction(() => localStorage.getItem('kinfold_members'))
  const ofBen = await stored(page)
  // Keys may well be the same for both, so the values decide. A `prescription_form_data` that
  // still holds Alma's draft is equal in both readings and counts as left, while a key rewritten
  // for Ben differs and passes.
  const left = Object.keys(ofBen).filter((key) => ofBen[key] === ofAlma[key])
  expect(left.filter((key) => ![...ofDevice, ...ofSignedIn, ...equal].includes(key))).toEqual([])

  await page.evaluate(() => window.Orvia.services.accountsService.logout())
  await page.getByRole('button', { name: 'Log in', exact: true }).waitFor()
  // Visitors have the client's name for Kinfold, and the analytics property `guest_user`.
  const ofVisitor = ['kinfoldTerm', 'analyticsSuperProps']
  // Nobody is signed in now, so here the mere presence of a key counts, whatever its value.
  expect(Object.keys(await stored(page)).filter((key) => ![...ofDevice, ...ofVisitor].includes(key))).toEqual([])
})
