import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()
beforeEach(() => app.platform.hasMet(...HEALTH_INTRODUCTIONS))

async function openAt(address: string, viewport?: typeof DESKTOP) {
  const page = await app.open('/', viewport)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate((hash) => { location.hash = hash }, address)
  return page
}
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click()

test('a reading is entered by hand after the platform has refused it, and stands among the past ones', async () => {
  // This address opens a dialog. Once closed, it doesn't open again with "Back".
  const page = await openAt('/health-id/all/')
  await page.getByRole('dialog').getByRole('heading', { name: 'Health Data' }).waitFor()
  await page.keyboard.press('Escape')
  await press(page, /^Weight 171/)
  await press(page, 'Add Weight')
  await page.getByRole('textbox', { name: 'When did this happen?' }).fill('12/05/2025')
  await page.getByRole('textbox', { name: 'Time' }).fill('08:15 AM')
  const value = page.getByLabel('Value (lbs)')
  await value.fill('169')
  await value.hover()
  await page.mouse.wheel(0, 100)
  await app.platform.answers({ key: 'health_id.add', status: 400, times: 1, body: { data: { value: ['Not this one.'] } } })
  await press(page, 'Save Weight')
  await page.getByText('Not this one.').waitFor()
  await press(page, 'Save Weight')
  await page.getByText('You\'ve successfully added new data.').waitFor()
  const [, added] = await app.platform.requests('health_id.add')
  expect(added!.body.value).toBe(169)

  await press(page, 'View Past Readings')
  await page.getByRole('heading', { name: 'Weight Records' }).waitFor()
  await page.getByRole('cell', { name: '171 lbs' }).first().waitFor()
  await press(page, 'Back')
  await page.getByRole('heading', { name: 'Weight', exact: true }).waitFor()
  await press(page, 'Back')
  await page.getByRole('heading', { name: 'Connected Health' }).waitFor()

  // Without the list of activities there is no form, and nothing to save.
  await app.platform.answers({ key: 'activity_type_choices', status: 400, times: 1 })
  await press(page, /^Steps Today/)
  await press(page, 'Add Steps')
  const save = page.getByRole('button', { name: 'Save Fitness / Steps' })
  await page.getByText('An error occurred while trying to load the activity choices.').waitFor()
  expect(await save.isDisabled()).toBe(true)
  await press(page, 'Try Again')
  await page.getByLabel('Number of Steps').waitFor()
  expect(await save.isDisabled()).toBe(false)
})

test('values that can\'t be loaded don\'t look like none; a device is connected and another disconnected', async () => {
  await app.platform.answers({ key: 'health_id.base', status: 500, times: 1 })
  const page = await openAt('/health-id/fitness/', DESKTOP)
  await page.getByText('An error occurred while getting fitness detail.').waitFor()
  await press(page, 'Try Again')
  await page.getByRole('button', { name: /^Steps Today/ }).waitFor()

  // The browser's Back only closes the connect page, and the focus returns to the button that opened it.
  const aggregator = page.frameLocator('#human-connect')
  await press(page, 'Add / Edit')
  await aggregator.getByRole('button', { name: 'Connect Tempo Band' }).waitFor()
  expect(await page.locator('main').evaluate((main) => !!main.closest('[inert]'))).toBe(true)
  await page.goBack()
  await page.locator('#human-connect').waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Add / Edit' }).and(page.locator(':focus')).waitFor()
  await page.getByRole('button', { name: /^Steps Today/ }).waitFor()

  await press(page, 'Add / Edit')
  await aggregator.getByRole('button', { name: 'Connect Tempo Band' }).click()
  await page.getByText('Device Connected!').waitFor()
  await press(page, /^Stride Watch/)
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Remove' }).click()
  await dialog.getByText('Disconnect it and delete its data').click()
  await dialog.getByRole('button', { name: 'Remove' }).click()
  await app.platform.answers({ key: 'human_api_sources', status: 500, times: 1 })
  await app.platform.answers({ key: 'delete_source_data', status: 500, times: 1 })
  await aggregator.getByRole('button', { name: 'Disconnect Stride Watch' }).click()
  await page.getByRole('button', { name: /^Stride Watch/ }).waitFor({ state: 'detached' })
  await page.getByText('An error occurred while deleting historical information.').waitFor()
  await press(page, 'Try Again')
  await page.getByText('An error occurred while deleting historical information.').waitFor({ state: 'detached' })
  await page.getByRole('button', { name: /^Tempo Band/ }).waitFor()
  const [, deleted] = await app.platform.requests('delete_source_data')
  expect(deleted!.query).toEqual({ remove_data: 'true', remove_connection: 'true' })
  // The sources are reloaded once for each change, not in a loop.
  expect((await app.platform.requests('human_api_sources')).length).toBeLessThan(11)
})
