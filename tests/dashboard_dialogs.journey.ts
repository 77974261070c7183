import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { DESKTOP, PHONE, signIn, useApp } from './app'

const app = useApp()

async function dialog(page: Page, heading: string) {
  const shown = page.getByRole('dialog', { name: heading })
  await shown.waitFor()
  expect(await page.locator('.modal').count()).toBe(1)
  return shown
}

test('members are told one thing after the other, and not again what they don’t want to hear', async () => {
  await app.platform.hasMet('show_medicines_explainer_modal')
  const page = await app.open('/', PHONE)
  // Only this client's members have an authorization to sign.
  await page.evaluate(() => { Object.assign(window.THEME_CONSTANTS, { APP_PORTAL: 'bh_employee' }) })
  await signIn(page, 'alma')
  const health = await dialog(page, 'View Your Health Information')
  const neverAgain = health.getByLabel('Don’t show this message again')
  await neverAgain.check()
  await app.platform.answers({ key: 'update_member_preferences', status: 400, times: 1 })
  await health.getByRole('button', { name: 'Close' }).click()
  await health.getByRole('alert').waitFor()
  expect(await neverAgain.isChecked()).toBe(false)
  await neverAgain.check()
  // The member leaves as soon as the dialog is gone, so the next one waits until they are back on the dashboard.
  await page.getByRole('button', { name: 'Medicines', includeHidden: true }).evaluate((medicines: HTMLElement) => {
    new MutationObserver((_, observer) => {
      if (document.querySelector('[role="dialog"]')) return
      observer.disconnect()
      medicines.click()
    }).observe(document.body, { childList: true, subtree: true })
  })
  await health.getByRole('button', { name: 'Close' }).click()
  await page.waitForURL('**/medications-pharmacies/**')
  await page.waitForTimeout(1_000)
  expect(await page.getByRole('dialog').allInnerTexts()).toEqual([])
  await page.goBack()
  await (await dialog(page, 'No Medical Records Found')).getByRole('button', { name: 'Got it' }).click()

  await page.evaluate(() => window.Orvia.services.accountsService.logout())
  await page.getByLabel(/^Email/).fill('alma@sample.test')
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  await page.getByRole('button', { name: 'Log in', exact: true }).click()
  await dialog(page, 'No Medical Records Found')
})

test('invitations come before the portals, and a failed part leaves the rest', async () => {
  await app.platform.hasMet('show_medicines_explainer_modal')
  await app.platform.answers({ key: 'kinfold_family_invite_list', status: 200, body: { data: [{ id: 9 }] }, times: 1 })
  for (const key of ['member_settings', 'dashboard_api']) await app.platform.answers({ key, status: 400 })
  const page = await app.open('/', DESKTOP)
  await signIn(page, 'rosa')
  await (await dialog(page, 'You’re Popular!')).getByRole('button', { name: 'Not Now' }).click()
  await (await dialog(page, 'We’ve found your doctors')).getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Medicines' }).press('Enter')
  await page.waitForURL('**/medications-pharmacies/**')

  await page.goBack()
  await page.getByRole('button', { name: 'Medicines' }).waitFor()
  await page.waitForTimeout(1_500)
  expect(await page.getByRole('dialog').count()).toBe(0)
})
