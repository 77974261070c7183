import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()

async function signInAsAlma() {
  await app.platform.hasMet('show_medicines_explainer_modal', ...HEALTH_INTRODUCTIONS)
  const page = await app.open('/health-id/allergies/', DESKTOP)
  await signIn(page, 'alma')
  await page.waitForURL(/allergies/)
  return page
}
const choose = async (page: Page, name: string) => {
  await page.getByRole('banner').getByRole('button', { name: 'Your' }).click()
  await page.getByRole('dialog').getByRole('button', { name }).click()
}
const goTo = (page: Page, route: string) => page.evaluate((to) => { location.hash = to }, route)

test('a member acts for her mother, sees only what is shared, and comes back', async () => {
  const page = await signInAsAlma()
  await choose(page, 'Cora Marsh')
  await page.getByText("Viewing Cora's (mother) Account").waitFor()
  await page.waitForURL(/medications-pharmacies/)
  await goTo(page, '/health-id/allergies/')
  await page.getByText('You’re not authorized to view this information for this user.').waitFor()
  await page.getByRole('main').getByRole('button', { name: 'Back', exact: true }).last().click()
  await page.waitForURL(/medications-pharmacies/)

  await choose(page, 'Alma Marsh')
  await page.getByText("Viewing Cora's (mother) Account").waitFor({ state: 'detached' })
  await goTo(page, '/health-id/allergies/')
  await page.waitForFunction(() => document.title.startsWith('Allergies'))
})

test('a refused switch says why and changes nothing', async () => {
  const page = await signInAsAlma()
  // Gil is a minor whom nobody has acted for yet.
  await choose(page, 'Gil Marsh')
  await page.getByRole('button', { name: 'Accept' }).click()
  await page.getByRole('alert').getByText('This account is locked for now.').waitFor()
  await page.getByRole('button', { name: 'Decline' }).click()
  await page.getByRole('dialog').getByText('Alma Marsh').waitFor()

  await goTo(page, '/kinfold-switch/gil/')
  await page.getByRole('main').getByText('This account is locked for now.').waitFor()
  expect(await page.getByText(/^Viewing/).count()).toBe(0)
})
