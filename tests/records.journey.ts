import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()
beforeEach(() => app.platform.hasMet(...HEALTH_INTRODUCTIONS))

async function openAt(address: string, member?: string, viewport?: typeof DESKTOP) {
  const page = await app.open('/', viewport)
  await signIn(page, member)
  await page.waitForURL('**/dashboard/**')
  await go(page, address)
  return page
}
const go = (page: Page, address: string) => page.evaluate((hash) => { location.hash = hash }, address)
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()

test('a new result is opened, counts as seen, and leads back to where it stood', async () => {
  const page = await openAt('/health-id/labs/')
  await page.getByPlaceholder('Search by panel or test').fill('a1c')
  await press(page, /Diabetes Check/)
  await press(page, /^New Results Hemoglobin A1c/)
  await page.getByRole('heading', { name: 'Hemoglobin A1c' }).waitFor()
  await page.getByText('4 - 5.6 %').waitFor()
  await page.goBack()
  await page.getByRole('button', { name: /^Hemoglobin A1c/ }).waitFor()
  expect(await page.getByPlaceholder('Search by panel or test').inputValue()).toBe('a1c')
  expect(await app.platform.requests('labs')).toHaveLength(1)
})

test('a vital is added to the summary, after the platform has refused it once', async () => {
  const page = await openAt('/health-id/clinical/')
  await press(page, 'Add to Vitals')
  await page.getByLabel(/Select Vital/).click()
  await page.getByRole('option', { name: 'Heart Rate' }).click()
  await page.getByLabel(/^Heart Rate/).fill('64')
  await app.platform.answers({ key: 'vitals_add', status: 400, times: 1, body: { data: { non_field_errors: ['Not this one.'] } } })
  await press(page, 'Save')
  await page.getByText('Not this one.').waitFor()
  await press(page, 'Save')
  await press(page, /^Vitals/)
  await page.getByText('64 bpm').waitFor()
})

test('a summary that can\'t be loaded says so, and offers neither an empty record nor sharing', async () => {
  await app.platform.answers({ key: 'clinical_summary_overview', status: 400, times: 1 })
  const page = await openAt('/health-id/clinical/', 'ada', DESKTOP)
  await page.getByText('Your health summary could not be loaded.').waitFor()
  await press(page, 'Share')
  expect(page.url()).toContain('/health-id/clinical/')
  await press(page, 'Try Again')
  await page.getByRole('button', { name: /^Allergies 5/ }).waitFor()
})

test('whoever may only read opens no form, not even by its address', async () => {
  const page = await openAt('/health-id/allergy/add/', 'lea')
  await page.getByText('You’re not authorized to view this information for this user.').waitFor()
})
