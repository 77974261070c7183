/*
 * Opens the app in a real browser and checks that a member gets a usable screen when something is
 * off: odd addresses, a hasty "back", lost files, refused storage, a second tab, a failing
 * platform. Each test opens a page through the shared `app` and then bends the conditions, in the
 * browser with `page.route` and `addInitScript`, or on the platform with `app.platform.answers`.
 * Order matters: what is set on a page after `open` has loaded it needs the `reload` that follows,
 * and a platform answer has to be in place before the step that asks for it.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()

test('the first screen is sign-in, and nothing is asked of other hosts', async () => {
  const page = await app.open()
  const hosts = new Set<string>()
  // The listener comes after the first load, so it is the reload below that gets recorded. The set
  // folds repeated requests, which lets a clean run compare equal to a list of one host.
  page.on('request', (request) => { hosts.add(new URL(request.url()).host) })
  await page.reload()
  await page.getByRole('heading', { name: 'Log in' }).waitFor()
  // The heading may show before the last requests have gone out. Without this wait a late request
  // to another host would be missed.
  await page.waitForLoadState('networkidle')
  expect([...hosts]).toEqual([new URL(app.address).host])
  expect(await page.title()).toContain('Orvia')
})

test('the first question is asked in the language of the member, whatever a legal text was last read in', async () => {
  const page = await app.open()
  // The two keys disagree on purpose: `es` has to win over `en-term`. They are written before the
  // reload, so the app finds them when it starts.
  await page.evaluate(() => { Object.assign(localStorage, { APP_LANG: 'es', NG_TRANSLATE_LANG_KEY: 'en-term' }) })
  // Waiting begins before the reload does. One after the other, the request could be over before
  // anybody listened for it.
  const [asked] = await Promise.all([page.waitForRequest(/anonymous-settings/), page.reload()])
  expect(asked.headers()['accept-language']).toBe('es')
})

// `%E0%A4%A` ends in the middle of an escape, so `decodeURIComponent` throws on it.
test.each([
  ['an unknown page', '/no/such/page/'],
  ['doubled slashes', '//login//?next=dashboard'],
  ['parameters that can not be read', '/?params=%E0%A4%A'],
  ['a page behind sign-in', '/health-id/labs/?params=nonsense'],
])('%s leads to a screen, never to an empty page', async (_, route) => {
  const page = await app.open(route)
  // `count` answers at once and is 0 until the app has drawn something, so it is polled instead of
  // read once.
  await expect.poll(() => page.getByRole('heading').count(), { timeout: 10_000 }).toBeGreaterThan(0)
})

test.each([
  ['an unknown address', '/no/such/page/'], ['a page behind sign-in', '/health-id/labs/'],
])('"back" leaves %s instead of leading to it again', async (_, route) => {
  const page = await app.open('/terms-conditions/')
  const terms = page.getByRole('heading', { name: 'Terms of Service' }).first()
  await terms.waitFor()
  await page.evaluate((address) => { location.hash = address }, route)
  // The old heading has to be gone before going back. Otherwise the last wait could be met by a
  // heading that never left, and would prove nothing about the history.
  await terms.waitFor({ state: 'detached' })
  await page.goBack()
  await terms.waitFor()
})

test('"back" while the next page is still on its way stays on the one that shows', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL(/dashboard/)
  await page.evaluate(() => { location.hash = '#/todos/' })
  const todos = page.getByRole('heading', { name: 'To-do List' })
  await todos.waitFor()

  // One answer, held back for 700 ms, keeps the page for notifications on its way while `goBack`
  // is called.
  await app.platform.answers({ key: 'kinfold_permissions', status: 200, delay: 700, times: 1 })
  await page.evaluate(() => {
    window.Orvia.services.kinfoldService.removePermissions()
    location.hash = '#/notifications/'
  })
  await page.goBack()
  // 1,500 ms is more than twice the delay, so the late answer has arrived and had its chance to
  // move the page. Checked at once, the address would be right even if the page changed
  // afterwards.
  await page.waitForTimeout(1_500)
  expect(page.url()).toContain('/todos/')
  expect(await todos.isVisible()).toBe(true)
})

test.each([['its texts', /assets\/en-/], ['any of its files', /assets\/orvia-/]])('without %s there still is a page', async (_, files) => {
  const page = await app.open()
  // `open` has already loaded these files once, so the failure only shows with the reload.
  await page.route(files, (request) => request.abort())
  await page.reload()
  await expect.poll(() => page.getByRole('heading').count(), { timeout: 10_000 }).toBeGreaterThan(0)
})

test('a browser that can not read the app is told so', async () => {
  const page = await app.open()
  // The file arrives without an error but is no valid JavaScript, so it fails while being parsed.
  // This differs from the aborted requests above, where nothing arrives.
  await page.route(/assets\/orvia-/, (request) => request.fulfill({ contentType: 'text/javascript', body: 'words of tomorrow' }))
  await page.reload()
  await page.getByRole('heading', { name: 'Browser not supported' }).waitFor()
})

test('a list, a graph and a document whose files were late come when the member tries again', async () => {
  const page = await app.open('/guides/components/', DESKTOP)
  let isLost = true
  // The handler reads `isLost` anew for each request, so setting it to false further down is
  // enough to let the files through.
  await page.route(/assets\/(picker_popup|chart-|pdf\.worker)/, (request) => isLost ? request.abort() : request.continue())
  const list = page.locator('.field').filter({ has: page.locator('.select-box:enabled') }).first()
  // Some browsers only load a lost file again with the whole page. That closes the list, so open it again.
  page.on('load', () => { list.getByRole('combobox').click().catch(() => {}) })
  // The `load` listener is registered by now, so this load opens the list as well and its failure
  // can show.
  await page.reload()
  const places = [
    [page.locator('.page-api-error').filter({ hasText: 'PDF' }), page.locator('.pdf-viewer canvas').first()],
    [page.locator('.bar-graph'), page.locator('.bar-graph canvas')],
    [list, page.getByRole('option', { name: 'Cardiology' })],
  ].map(([place, shown]) => ({ again: place!.getByRole('button', { name: 'Try Again' }), shown: shown! }))
  // All three have to fail before `isLost` changes. A slow one would otherwise load at its first
  // attempt and never need the button.
  for (const { again } of places) await again.waitFor()

  isLost = false
  for (const { again, shown } of places) {
    // Trying again in one place may reload the whole page and bring the others along, so either
    // the button or the content can be there. `first` is needed because a locator that matches
    // both would make the wait throw.
    await again.or(shown).first().waitFor()
    if (await again.isVisible()) await again.click()
    await shown.waitFor()
  }
})

test('a document can be turned to its last page, also where that page can not reach the top', async () => {
  const page = await app.open('/guides/components/?bench=pdf', { width: 344, height: 882 })
  // Safari lacks this iterator.
  await page.addInitScript(() => { Reflect.deleteProperty(ReadableStream.prototype, Symbol.asyncIterator) })
  // Init scripts run before the scripts of a newly loaded document, so the iterator is only
  // missing from this reload on.
  await page.reload()
  const number = page.locator('.pdf-viewer__number')
  await page.getByRole('button', { name: 'Show' }).click()
  await page.locator('.pdf-page__picture canvas').first().waitFor()
  await page.locator('.pdf-page').first().getByText('Page 1 of 200').waitFor({ state: 'attached' })
  // From 198 of 200, two presses reach the end: 199, then 200. A number that stuck at 199 would
  // fail the second round.
  await number.fill('198')
  await number.press('Enter')
  for (const next of ['199', '200']) {
    await page.getByRole('button', { name: 'Next page' }).click()
    // The page number follows the scrolling a moment later.
    await page.waitForTimeout(600)
    expect(await number.inputValue()).toBe(next)
  }
})

test.each(['nothing', 'no cookies', 'nothing more'])('a browser that keeps %s lets members in all the same', async (kept) => {
  const page = await app.open()
  // The function runs inside the browser and can't see `kept`, so it gets it as an argument. It
  // runs again at each later load, so the limits also hold for the second reload.
  await page.addInitScript((keeps) => {
    // Gives back a function that throws, which can stand in for a method as well as for a getter.
    const refuse = (name: string) => () => { throw new DOMException('Refused.', name) }
    if (keeps === 'nothing more') Storage.prototype.setItem = refuse('QuotaExceededError')
    else Object.defineProperty(Document.prototype, 'cookie', { get: () => '', set() {} })
    // As a getter this throws as soon as `localStorage` is mentioned, before any method is called.
    // With "nothing more", reading works and only `setItem` throws.
    const denied = { get: refuse('SecurityError') }
    if (keeps === 'nothing') Object.defineProperties(window, { localStorage: denied, sessionStorage: denied })
  }, kept)
  await page.reload()
  await signIn(page)
  await page.waitForURL(/dashboard/)
  await page.evaluate(() => { location.hash = '#/notifications/' })
  await page.getByRole('heading', { name: 'Notifications' }).waitFor()

  // The session survives a reload where the tab's storage works.
  await page.reload()
  await page.getByRole('heading', { name: kept === 'no cookies' ? 'Notifications' : 'Log in' }).first().waitFor()
})

test('a page of the last member becomes that of the next one, who signed in in another tab', async () => {
  const page = await app.open()
  // Gives undefined until the profile is there, so the callers poll it.
  const member = () => page.evaluate(() => window.Orvia.services.profileService.memberProfile?.user?.first_name)
  await signIn(page)
  await expect.poll(member).toBe('Ada')

  // Something the first member has begun. It is stored before the switch, so finding it undefined
  // at the end means that it was removed.
  await page.evaluate(() => window.Orvia.services.appStorage.set('questionnaire_form_data-7', 'x'.repeat(5_000)))

  // A page of the same context shares cookies and `localStorage` with the first one, but has a
  // `sessionStorage` of its own.
  const other = await page.context().newPage()
  await other.goto(`${app.address}/#/dashboard/`)
  await other.waitForFunction(() => window.Orvia.rootScope.currentState)
  await other.evaluate(() => window.Orvia.services.accountsService.logout())
  await other.getByLabel(/^Email/).fill('kin@sample.test')
  await other.getByLabel(/^Password/).fill('Str0ng!pass')
  await other.getByRole('button', { name: 'Log in', exact: true }).click()
  await other.waitForURL(/dashboard/)

  // The first tab is never reloaded. It has to notice the other member while moving to another
  // page.
  await page.evaluate(() => { location.hash = '#/todos/' })
  await expect.poll(member, { timeout: 10_000 }).toBe('Kim')
  expect(await page.evaluate(() => window.Orvia.services.appStorage.get('questionnaire_form_data-7'))).toBeUndefined()

  await page.getByRole('heading', { name: 'To-do List' }).waitFor()
  // This time nothing is done in the first tab, and it still has to show the sign-in form.
  await other.evaluate(() => window.Orvia.services.accountsService.logout())
  await page.getByLabel(/^Password/).waitFor()
})

describe('while the platform fails', () => {
  const answer = (keys: string[], status: number, times?: number) =>
    Promise.all(keys.map((key) => app.platform.answers({ key, status, times })))
  const home = (page: Page) => page.getByRole('button', { name: 'Medicines' })

  test('in what runs beside the pages, the pages open', async () => {
    await answer(['internal_notification_count', 'dashboard_api', 'profile', 'kinfold_switch_choices', 'kf_duplicate_alert'], 500)
    const page = await app.open()
    await signIn(page)
    await home(page).waitFor()
    await page.evaluate(() => { location.hash = '#/notifications/' })
    await page.getByRole('heading', { name: 'Notifications' }).waitFor()
  })

  test('in the settings, the dashboard says so and reads them again', async () => {
    await answer(['member_settings'], 500)
    const page = await app.open()
    await signIn(page)
    const again = page.getByRole('button', { name: 'Try Again' })
    await again.waitFor()
    await answer(['member_settings'], 200)
    await again.click()
    await expect.poll(() => page.getByRole('alert').count()).toBe(0)
    await home(page).waitFor()
  })

  test.each([
    [500, 'Ooops...', 'Try Again'],
    [503, 'We can’t process your request at this time', 'Try again'],
  ])('in the member\'s rights (%i), nothing opens but a page that leads on to the wanted one', async (status, heading, again) => {
    // The page is asked for before signing in, and it has to be the one that opens once the rights
    // can be read.
    const page = await app.open('/notifications/')
    await answer(['kinfold_permissions'], status)
    await signIn(page)
    await page.getByRole('heading', { name: heading }).waitFor()
    await page.waitForTimeout(1_000)
    // The first press comes while the platform still fails, so the same heading has to stand there
    // afterwards. Only the second press, after the answer has changed, leads on.
    await page.getByRole('button', { name: again }).click()
    await page.getByRole('heading', { name: heading }).waitFor()

    await answer(['kinfold_permissions'], 200)
    await page.getByRole('button', { name: again }).click()
    await page.getByRole('heading', { name: 'Notifications' }).waitFor()
  })

  test.each(['/', '/health-id/labs/'])('from the start, a dialog says so at %s until it can start', async (address) => {
    await answer(['anonymous_settings'], 500)
    const page = await app.open(address)
    const dialog = page.getByRole('dialog', { name: 'Oops! Something went wrong' })
    await dialog.waitFor()
    await page.waitForTimeout(500)
    await answer(['anonymous_settings'], 200)
    await dialog.getByRole('button', { name: 'Try again' }).click()
    await page.getByRole('button', { name: 'Continue to log in' }).waitFor()
    expect(await page.getByRole('dialog').count()).toBe(0)
  })
})
