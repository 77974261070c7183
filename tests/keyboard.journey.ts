/*
 * Works the app with the keyboard and checks the order in which controls get the focus, where the
 * focus lands after loading, going back or trying again, and what Escape closes. Keys go to
 * whatever has the focus, so a test first puts the focus somewhere and waits for the next view
 * before it presses on; a key sent too early would reach the old element. The results are read
 * from `document.activeElement` or from what the keys brought about. Refused and slow answers are
 * prepared on `app.platform` before the key that asks for them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()
/**
 * Sends the keys one after another to the element that has the focus at that moment. It doesn't
 * wait for the page to react, so callers have to do that themselves.
 */
async function press(page: Page, ...keys: string[]) {
  for (const key of keys) await page.keyboard.press(key)
}

test('a date is chosen with the keyboard alone, offline too, and nothing is called missing on the way', async () => {
  const page = await app.open('/guides/', DESKTOP)
  // The files of the date dialog load by themselves, shortly after the field.
  const dialogFiles = ['date_picker_modal', 'DatePickerCtrl'].map((file) =>
    page.waitForEvent('requestfinished', (request) => request.url().includes(file)))
  // The two waits above are set up before this click because `waitForEvent` only notices what
  // happens after it was called. A file that had finished earlier would be waited for in vain.
  await page.getByText('Components', { exact: true }).click()
  await Promise.all(dialogFiles)
  // From here on nothing can be fetched, so the dialog has to open from the files that are already
  // there.
  await page.context().setOffline(true)
  await page.locator('#date-of-birth-2-calendar').press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Choose a date' })
  await dialog.getByRole('gridcell', { name: '2020' }).waitFor()
  await dialog.getByRole('textbox', { name: 'Date' }).focus()
  // Two Tabs lead from the text field to the years, ArrowUp moves to another year and Enter takes
  // it, which shows in the months appearing.
  await press(page, 'Tab', 'Tab', 'ArrowUp', 'Enter')
  await dialog.getByRole('gridcell', { name: 'January' }).waitFor()
  await press(page, 'Enter')
  await dialog.getByRole('gridcell', { name: 'Monday' }).first().waitFor()
  // The focus has passed through the empty text field by now, and leaving it must not raise the
  // message.
  expect(await dialog.getByText('Date is required.').count()).toBe(0)

  // Enter takes a day, Tab moves on, and the second Enter closes the dialog.
  await press(page, 'Enter', 'Tab', 'Enter')
  await dialog.waitFor({ state: 'detached' })
  // Only the form of the date is checked, because the day depends on what the dialog offers.
  await expect.poll(() => page.locator('#date-of-birth-2').inputValue()).toMatch(/^\d\d\/\d\d\/\d{4}$/)
})

test('Escape closes an open list first, and then the dialog around it', async () => {
  const page = await app.open('/guides/modals/')
  await page.getByRole('button', { name: 'Location', exact: true }).click()
  const dialog = page.getByRole('dialog', { name: 'Filters' })
  const distance = dialog.getByRole('combobox', { name: 'Distance' })
  await distance.press('ArrowDown')
  // Screen readers only find options that are inside the dialog.
  await dialog.getByRole('option', { name: '10 miles' }).hover()
  // With the pointer away from the list, the choice is left to the keys: one ArrowDown and Enter
  // end at "25 miles".
  await page.mouse.move(1, 1)
  await press(page, 'ArrowDown', 'Enter')
  await expect.poll(() => distance.textContent()).toBe('25 miles')

  // The option that Enter would choose has the focus, so screen readers read it.
  await distance.press('ArrowDown')
  const chosen = dialog.getByRole('option', { name: '25 miles' })
  await expect.poll(() => chosen.evaluate((option) => option === document.activeElement)).toBe(true)
  await press(page, 'Escape')
  await dialog.getByRole('option').first().waitFor({ state: 'detached' })
  // The dialog is counted only after the options are gone, so it has outlived the first Escape.
  expect(await dialog.count()).toBe(1)
  await press(page, 'Escape')
  await dialog.waitFor({ state: 'detached' })
})

test('the arrows pass the choices of a filter, and the space bar takes one', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate(() => { location.hash = '/find-a-doctor/' })
  await page.getByRole('button', { name: /^Filters/ }).click()
  await page.getByRole('button', { name: /^Condition/ }).click()
  await page.getByRole('radio').first().focus()
  // The arrows only move on; the filter's "Remove" button shows that Space has taken the choice.
  await press(page, 'ArrowDown', 'ArrowDown', 'Space')
  await page.getByRole('button', { name: 'Remove Diabetes' }).waitFor()
})

test('the calendar’s filters come before its days, of which the first in sight is next', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate(() => { location.hash = '/calendar/events/' })
  const today = new Date().toLocaleDateString('en-US', { dateStyle: 'long' })
  await page.getByRole('heading', { name: today }).waitFor()
  // Names the focused element by its `aria-label`, or by its trimmed text if it has no such
  // attribute. An empty label counts as a label, since `??` only passes over null and undefined.
  const focused = () => page.evaluate(() => document.activeElement!.getAttribute('aria-label') ?? document.activeElement!.textContent.trim())
  expect(await focused()).toBe('Calendar')
  const passed: string[] = []
  // Tabs on until an element names today's date. The limit of 15 ends the loop if none does, and
  // the comparison below then fails. At the start `passed` is empty, so `at(-1)` is undefined and
  // the loop begins.
  while (passed.length < 15 && !passed.at(-1)?.includes(today)) {
    await press(page, 'Tab')
    passed.push(await focused())
  }
  // Only the last six stops are compared; whatever the focus passes before the filters is left
  // open.
  expect(passed.slice(-6)).toEqual(['Reset Filters', 'Add Event', 'Find an event', 'Back', 'Today', expect.stringContaining(today)])

  await page.getByRole('button', { name: 'Today' }).press('Enter')
  await page.waitForURL('**/calendar/events/?date=*')
  await expect.poll(focused).toContain(today)
  // Shift+Tab skips earlier days: the list would load ever more of them.
  await press(page, 'Shift+Tab')
  expect(await focused()).toBe('Today')

  // Back from an event, the focus is on its day again.
  await page.getByRole('link', { name: /^Annual Physical/ }).or(page.getByRole('button', { name: /^Annual Physical/ })).first().press('Enter')
  await page.waitForURL('**/event-detail/**')
  await page.goBack()
  await page.waitForURL('**/calendar/events/?date=*')
  await expect.poll(focused).toMatch(/\d{4}/)
})

test('filters come before what they are for', async () => {
  const page = await app.open('/', DESKTOP)
  await app.platform.hasMet(...HEALTH_INTRODUCTIONS, 'show_medicines_explainer_modal')
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  for (const [heading, address] of [
    ['Labs', '/health-id/labs/'], ['Health Summary', '/health-id/clinical/'], ['Medical Documents', '/health-id/clinical/medical/'],
    ['Rewards', '/rewards/'], ['Cabinet', '/medications-pharmacies/prescriptions/'], ['Medical Records', '/medical-record-connections/'],
  ] as const) {
    await page.evaluate((hash) => { location.hash = hash }, address)
    // All the pages are visited in one tab, so without this wait the checks below could still look
    // at the page before.
    await page.getByRole('heading', { level: 1, name: heading }).waitFor()
    await page.locator('.page').locator('li, .record-block').first().waitFor()
    // Takes the first button or input in document order and asks whether it lies within an
    // `aside`, where the filters are.
    const isFilter = await page.locator('.page').locator('button, input').first().evaluate((first) => !!first.closest('aside'))
    // The heading is compared with itself so that a failure names the page it happened on.
    expect([heading, isFilter]).toEqual([heading, true])
  }
})

// Each row has an address, the key of its list on the platform and the button that loads more. A
// row without a button loads more when it is scrolled.
test.each([
  ['/claims-list/', 'claims_list', 'View more'],
  ['/health-id/timeline/', 'medical_history', undefined],
])('%s goes on at the first new row, also after a refusal', async (address, key, more) => {
  const page = await app.open('/', DESKTOP)
  await app.platform.hasMet(...HEALTH_INTRODUCTIONS)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate((hash) => { location.hash = hash }, address)
  const rows = page.locator('main li')
  await rows.first().waitFor()
  const before = await rows.count()
  // Prepared only after the first rows have come, so the refusal meets the request for more and
  // the one after it goes through.
  await app.platform.answers({ key, status: 400, times: 1 })
  if (more) await page.getByRole('button', { name: more }).press('Enter')
  else await page.mouse.wheel(0, 100_000)
  await page.getByRole('button', { name: 'Try Again' }).press('Enter')
  await expect.poll(() => rows.count()).toBeGreaterThan(before)
  // If the new row begins a new month, the focus is on that section.
  await expect.poll(() => rows.nth(before).evaluate((row) => {
    // Either the row itself has the focus, or a section whose first `li` is that row. With 20 rows
    // before, `nth(20)` is the 21st and so the first new one.
    const at = document.activeElement!
    return at === row || (at.localName === 'section' && at.querySelector('li') === row)
  })).toBe(true)
})

test('"Try Again" leaves the focus with what it brings, however late that is', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await app.platform.answers({ key: 'notifications', method: 'GET', status: 400, times: 1 })
  await page.evaluate(() => { location.hash = '/notifications/' })
  const again = page.getByRole('button', { name: 'Try Again' })
  await again.waitFor()
  // The second answer comes a second late, so the focus has to wait for the list as well. It must
  // be prepared before "Try Again" is pressed.
  await app.platform.answers({ key: 'notifications', method: 'GET', status: 200, delay: 1_000, times: 1 })
  await again.press('Enter')
  await page.getByText('Time to refill Metformin').waitFor()
  // A browser drops the focus to the body when the focused button disappears. Finding it on the
  // `ul` shows that the app has moved it to the list.
  await expect.poll(() => page.evaluate(() => document.activeElement!.localName)).toBe('ul')
})
