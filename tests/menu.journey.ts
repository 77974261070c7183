/*
 * Follows the focus, the address and the history while members move through the menu, the tabs and
 * "Back", in a wide window and on a phone. The focus is read from the browser's active element,
 * and the history is tested by going back from a place that was reached by a known path. Where a
 * test needs another page without using the menu, it goes to another hash of the same address. The
 * health introductions are marked as met before each test.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, PHONE, signIn, useApp } from './app'

const app = useApp()
beforeEach(() => app.platform.hasMet(...HEALTH_INTRODUCTIONS))
/**
 * With nothing focused, the active element is the body and the result is the text of the whole
 * page, which an exact comparison with a heading rejects.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement!.textContent!.trim())

test('the keyboard goes on at the heading of each page, and a link skips what stands before it', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await expect.poll(() => focused(page)).toBe('Home')
  await page.getByRole('button', { name: 'My Health' }).press('Enter')
  await expect.poll(() => focused(page)).toBe('Health Summary')

  const menu = page.getByRole('navigation', { name: 'Main menu' })
  const pages = menu.getByRole('button', { name: 'Pages of COVID-19' })
  expect(await menu.getByRole('link', { name: 'Vaccine Tracker' }).count()).toBe(0)
  await pages.press('Enter')
  await menu.getByRole('link', { name: 'Vaccine Tracker' }).press('Enter')
  await page.waitForURL('**/vaccine-tracker/**')
  await expect.poll(() => focused(page)).toContain('COVID-19')
  expect(await menu.locator('[aria-current]').allInnerTexts()).toEqual(['Vaccine Tracker'])

  await page.reload()
  // The reload has cleared the focus, so the first Tab starts at the top of the page. Pressed
  // before the app is drawn, it would find nothing to stop at.
  await menu.waitFor()
  await page.keyboard.press('Tab')
  expect(await focused(page)).toBe('Skip to main content')
  await page.keyboard.press('Enter')
  expect(await focused(page)).toContain('COVID-19')
})

test('the menu of the phone shows where members are, keeps the Tab key inside and gives the focus back', async () => {
  const page = await app.open('/', PHONE, { isMobile: true, hasTouch: true })
  const failures: Error[] = []
  page.on('pageerror', (error) => failures.push(error))
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.goto(`${app.address}/#/health-id/labs/`)
  await page.getByRole('button', { name: 'Menu' }).tap()
  const menu = page.getByRole('dialog', { name: 'Main menu' })
  expect(await menu.locator('[aria-current]').allInnerTexts()).toEqual(['Labs'])
  // Labs is the current page, yet the menu has to open at its top, with Home within the first 100
  // pixels.
  expect((await menu.getByRole('link', { name: 'Home' }).boundingBox())!.y).toBeLessThan(100)

  await page.keyboard.press('Tab')
  const first = await focused(page)
  // From the first control, Shift+Tab has to wrap to the last one instead of leaving the dialog,
  // and the next Tab has to wrap back.
  await page.keyboard.press('Shift+Tab')
  expect(await focused(page)).toContain('notifications')
  await page.keyboard.press('Tab')
  expect(await focused(page)).toBe(first)

  await page.keyboard.press('Escape')
  await menu.waitFor({ state: 'detached' })
  expect(await page.evaluate(() => document.activeElement!.id)).toBe('menu-action')
  expect(failures).toEqual([])
})

test('from within a page the menu leads to its beginning, and "Back" from there to the page before', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.goto(`${app.address}/#/todos/`)
  const shows = (name: string) => page.getByRole('heading', { level: 1, name, exact: true }).waitFor()
  for (const [name, within, heading] of [
    ['Connected Health', 'Connected Sources', 'Connected Sources'], ['Calendar', /filter/i, 'Calendar Filters'],
  ] as const) {
    await shows('To-do List')
    for (const isWithin of [false, true]) {
      await page.getByRole('button', { name: 'Menu' }).click()
      await page.getByRole('dialog', { name: 'Main menu' }).getByRole('link', { name, exact: true }).click()
      await shows(name)
      if (isWithin) continue
      await page.getByRole('button', { name: within }).first().click()
      await shows(heading)
    }
    // The path so far was To-do List, Connected Health, Connected Sources and, by the menu,
    // Connected Health again. A single "Back" must now lead to the to-do list, where the next
    // round starts, so the beginning may not stand in the history twice.
    await page.goBack()
  }
  await shows('To-do List')
})

test('the tab of the open page leads to its beginning, and no second "Back" to it', async () => {
  await app.platform.hasMet('show_doctors_section_explainer_modal')
  const page = await app.open('/', PHONE)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  for (const [route, name, heading] of [
    ['/medication-reminders/', 'Pharmacies', 'Pharmacies'], ['/medical/emergency/', 'My Providers', 'My Providers'], ['/medical/emergency/', 'Find Care', 'Find a Provider'],
  ] as const) {
    await page.goto(`${app.address}/#${route}`)
    const press = async () => {
      await page.getByRole('navigation', { name: 'Related pages' }).getByRole('button', { name }).click()
      // The heading itself must have the focus, so one that is merely visible doesn't end the
      // wait.
      await page.getByRole('heading', { name: heading, level: 1 }).and(page.locator(':focus')).waitFor()
      await page.getByRole('main').getByRole('listitem').first().waitFor()
      return page.url()
    }
    expect(await press()).toBe(await press())
  }
})

test('what the profile tells only later joins the menu with the next page', async () => {
  await app.platform.answers({ key: 'profile', status: 400 })
  const page = await app.open('/', DESKTOP)
  await signIn(page, 'lena')
  await page.getByRole('button', { name: 'My Health' }).waitFor()
  // The failure was ordered without a limit and lasts until this line lifts it, so the menu has
  // first been drawn without a profile.
  await app.platform.answers({ key: 'profile', status: 200 })
  await page.goto(`${app.address}/#/todos/`)
  await page.getByRole('navigation', { name: 'Main menu' }).getByRole('link', { name: 'Visits' }).waitFor()
})

test('on each page views of outside packages hear who the member is', async () => {
  const page = await app.open('/', PHONE)
  await signIn(page)
  await page.getByRole('button', { name: 'My Health' }).waitFor()
  // Not awaited yet, because the subscription has to be in place before the page changes. The goto
  // below may change only the hash, since loading a new document would destroy this waiting call.
  const heard = page.evaluate(() => new Promise((resolve) => {
    window.Orvia.services.commonUtils.subscribe('user_demographics', resolve)
  }))
  await page.goto(`${app.address}/#/health-id/labs/`)
  expect(await heard).toMatchObject({ first_name: 'Ada', email: 'ada@sample.test' })
})
