import { beforeEach, expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, PHONE, signIn, useApp } from './app'

const app = useApp()
beforeEach(() => app.platform.hasMet(...HEALTH_INTRODUCTIONS))

test('the dashboard fills without moving, and leads on by its cards, its slides and the menu, and the logo leads back', async () => {
  const page = await app.open('/', PHONE)
  await page.evaluate(() => {
    const shifts = Object.assign(window, { moved: 0 })
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries() as (PerformanceEntry & { hadRecentInput: boolean, value: number })[]) {
        if (!entry.hadRecentInput) shifts.moved += entry.value
      }
    }).observe({ type: 'layout-shift' })
  })
  await app.platform.answers({ key: 'dashboard_api', status: 200, delay: 800, times: 1 })
  await app.platform.hasMet('show_medicines_explainer_modal')
  await signIn(page)
  await page.getByRole('button', { name: 'Slide 4' }).click()
  await page.locator('.photo-carousel__slide:not([inert])', { hasText: 'COVID-19' }).waitFor()
  expect(await page.evaluate(() => (window as unknown as { moved: number }).moved)).toBeLessThan(0.1)
  expect(await app.platform.requests('dashboard_api')).toHaveLength(1)

  await page.getByRole('button', { name: 'Medicines' }).click()
  await page.waitForURL('**/medications-pharmacies/**')
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('dialog', { name: 'Main menu' }).getByRole('link', { name: 'Settings' }).click()
  await page.waitForURL('**/profile/**')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.locator('#mobile-home').click()
  await page.waitForURL('**/dashboard/**')
})

test('the slides turn by themselves until a member stops them', async () => {
  await app.platform.answers({ key: 'client_features', status: 200, body: { data: { hero_carousel_slide_interval: 200 } } })
  const page = await app.open('/', PHONE, { isMobile: true, hasTouch: true })
  await signIn(page)
  const current = () => page.locator('.photo-carousel__dots [aria-current]').getAttribute('aria-label')
  await page.getByRole('button', { name: 'Slide 1' }).waitFor()
  await expect.poll(current).not.toBe('Slide 1')
  await page.getByRole('button', { name: 'Pause' }).tap()
  const stopped = await current()
  await page.waitForTimeout(700)
  expect(await current()).toBe(stopped)
})

test('what fails leaves only its own part out', async () => {
  for (const key of ['dashboard_api', 'client_features', 'client_configurations']) {
    await app.platform.answers({ key, status: 400 })
  }
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.getByRole('button', { name: 'My Health' }).click()
  const menu = page.getByRole('navigation', { name: 'Main menu' })
  await menu.getByRole('link', { name: 'Labs' }).click()
  await page.waitForURL('**/labs/**')
  expect(await menu.locator('[aria-current]').allInnerTexts()).toEqual(['Labs'])
})

test('programs that could not be read come with the next page', async () => {
  await app.platform.answers({ key: 'dashboard_api', status: 500 })
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.getByRole('button', { name: 'My Health' }).click()
  await page.waitForURL('**/clinical/**')
  await app.platform.answers({ key: 'dashboard_api', status: 200 })
  await page.goBack()
  await page.getByRole('button', { name: 'Wellness', exact: true }).waitFor()
})

test('the next member finds the menu of their own organisation', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page, 'menu')
  await page.getByRole('button', { name: 'Pharmacy', exact: true }).waitFor()
  expect(await page.locator('.action-card').allInnerTexts()).toEqual(['Health', 'Pharmacy'])
  expect(await page.locator('.tile').allInnerTexts())
    .toEqual(['Guide', 'Test Results', 'Settings', 'Programs Opening in May'])

  await page.evaluate(() => window.Orvia.services.accountsService.logout())
  await page.getByLabel(/^Email/).fill('ada@sample.test')
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  await page.getByRole('button', { name: 'Log in', exact: true }).click()
  await page.getByRole('button', { name: 'Providers' }).waitFor()
  expect(await page.getByRole('button', { name: 'Pharmacy', exact: true }).count()).toBe(0)
})

test('who may read only one part of a record starts there, or at the page of it that they came for', async () => {
  const medicines = { has_complete_access: false, notification_section_access: false, normal_sections: [{ section: 15, permission: 1 }] }
  await app.platform.answers({ key: 'kinfold_permissions', status: 200, body: { data: medicines } })
  const page = await app.open('/medication-reminders/', PHONE)
  await signIn(page, 'lea')
  await page.getByRole('heading', { name: 'Reminders' }).waitFor()
  await page.evaluate(() => window.Orvia.services.accountsService.logout())
  await signIn(page, 'lea')
  await page.waitForURL('**/medications-pharmacies/**')
})
