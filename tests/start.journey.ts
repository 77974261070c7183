import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()

test('the first screen is sign-in, and nothing is asked of other hosts', async () => {
  const page = await app.open()
  const hosts = new Set<string>()
  page.on('request', (request) => { hosts.add(new URL(request.url()).host) })
  await page.reload()
  await page.getByRole('heading', { name: 'Log in' }).waitFor()
  await page.waitForLoadState('networkidle')
  expect([...hosts]).toEqual([new URL(app.address).host])
  expect(await page.title()).toContain('Orvia')
})

test.each([
  ['an unknown page', '/no/such/page/'],
  ['doubled slashes', '//login//?next=dashboard'],
  ['parameters that can not be read', '/?params=%E0%A4%A'],
  ['a page behind sign-in', '/health-id/labs/?params=nonsense'],
])('%s leads to a screen, never to an empty page', async (_, route) => {
  const page = await app.open(route)
  await expect.poll(() => page.getByRole('heading').count(), { timeout: 10_000 }).toBeGreaterThan(0)
})

test.each([
  ['an unknown address', '/no/such/page/'], ['a page behind sign-in', '/health-id/labs/'],
])('"back" leaves %s instead of leading to it again', async (_, route) => {
  const page = await app.open('/terms-conditions/')
  const terms = page.getByRole('heading', { name: 'Terms of Service' }).first()
  await terms.waitFor()
  await page.evaluate((address) => { location.hash = address }, route)
  await terms.waitFor({ state: 'detached' })
  await page.goBack()
  await terms.waitFor()
})

test.each([['its texts', /assets\/en-/], ['any of its files', /assets\/orvia-/]])('without %s there still is a page', async (_, files) => {
  const page = await app.open()
  await page.route(files, (request) => request.abort())
  await page.reload()
  await expect.poll(() => page.getByRole('heading').count(), { timeout: 10_000 }).toBeGreaterThan(0)
})

test('a page of the last member becomes that of the next one, who signed in in another tab', async () => {
  const page = await app.open()
  const member = () => page.evaluate(() => window.Orvia.services.profileService.memberProfile?.user?.first_name)
  await signIn(page)
  await expect.poll(member).toBe('Ada')

  await page.evaluate(() => window.Orvia.services.appStorage.set('questionnaire_form_data-7', 'x'.repeat(5_000)))

  const other = await page.context().newPage()
  await other.goto(`${app.address}/#/dashboard/`)
  await other.waitForFunction(() => window.Orvia.rootScope.currentState)
  await other.evaluate(() => window.Orvia.services.accountsService.logout())
  await other.getByLabel(/^Email/).fill('kin@sample.test')
  await other.getByLabel(/^Password/).fill('Str0ng!pass')
  await other.getByRole('button', { name: 'Log in', exact: true }).click()
  await other.waitForURL(/dashboard/)

  await page.evaluate(() => { location.hash = '#/todos/' })
  await expect.poll(member, { timeout: 10_000 }).toBe('Kim')
  expect(await page.evaluate(() => window.Orvia.services.appStorage.get('questionnaire_form_data-7'))).toBeUndefined()
})
