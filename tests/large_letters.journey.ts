/*
 * Opens the app with doubled text and checks that pages still fit and work in a desktop window and
 * on a phone. Overflow is read from the browser as scrollWidth minus clientWidth, so zero means
 * that nothing has to be scrolled sideways. The tests share one app, whose health introductions
 * are marked as met before each of them.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, PHONE, signIn, useApp } from './app'

/** Twice the usual size. */
const app = useApp(undefined, 32)
beforeEach(() => app.platform.hasMet(...HEALTH_INTRODUCTIONS))

async function openLabs(viewport: typeof PHONE) {
  const page = await app.open('/health-id/labs/', viewport)
  await signIn(page)
  await page.getByRole('button', { name: /Diabetes Check/ }).waitFor()
  return page
}

test('a wide window has the layout of a phone, and its menu opens', async () => {
  const page = await openLabs(DESKTOP)
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('dialog', { name: 'Main menu' }).getByRole('link', { name: 'Labs' }).waitFor()
})

test('on the phone nothing lies beside the screen', async () => {
  const page = await openLabs(PHONE)
  await page.getByRole('button', { name: /Diabetes Check/ }).click()
  await page.getByRole('button', { name: /Hemoglobin A1c/ }).click()
  await page.getByRole('region', { name: 'Test Results' }).getByText('6.8 %').waitFor()
  // One zero is for the page itself and one for the single table frame on it. Content 410 wide in
  // a page of 390 would give 20.
  expect(await hiddenBeside(page)).toEqual([0, 0])

  for (const [address, text] of [['/facility/32/', 'a.m. -'], ['/procedure-price-compare/', 'https://']]) {
    await page.goto(`${app.address}/#${address}`)
    await page.getByText(text!).first().waitFor()
    expect(await hiddenBeside(page), address).toEqual([0])
  }
})

test('the lists of a time are whole, and leave the next field free', async () => {
  const page = await app.open('/', PHONE)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate(() => { location.hash = '/calendar/event/add/' })
  const start = page.getByRole('textbox', { name: 'Start Time' })
  await start.evaluate((field) => scrollBy(0, field.getBoundingClientRect().top - 100))
  await start.click()
  // A point 5 pixels inside the top and the bottom edge must hit the list itself. Where the list
  // is covered or runs out of the window, the browser returns another element or null.
  const isWhole = page.getByLabel('Hour').evaluate((list) => {
    const { bottom, left, top } = list.getBoundingClientRect()
    return [top + 5, bottom - 5].every((height) => document.elementFromPoint(left + 20, height) === list)
  })
  expect(await isWhole).toBe(true)
  // The click waits until nothing covers the field, so a list still in the way makes it time out.
  await page.getByRole('textbox', { name: 'End Time' }).click({ timeout: 3_000 })
})

/** How much of the page, and of each table in it, can only be reached by scrolling sideways. */
const hiddenBeside = (page: Page) => page.locator('html, .table-frame').evaluateAll((all) =>
  all.map(({ clientWidth, scrollWidth }) => scrollWidth - clientWidth))
