import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { DESKTOP, PHONE, signIn, useApp } from './app'

const app = useApp()
const open = async (page: Page, address: string) => {
  await page.evaluate((to) => { location.hash = to }, address)
  await page.waitForURL(`**/#${address}**`)
}

test('the menu and the browser\'s Back ask before a half-filled form is lost, and leave it as it was', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await open(page, '/calendar/event/add-event/')
  const title = page.getByLabel('Title')
  await title.fill('Blood test')

  const question = page.getByRole('dialog', { name: 'Wait!' })
  for (const leave of [() => page.getByRole('link', { name: 'Achievements' }).click(), () => page.goBack()]) {
    await leave()
    await question.getByRole('button', { name: 'Cancel' }).click()
    await question.waitFor({ state: 'detached' })
    expect([await title.inputValue(), page.url()]).toEqual(['Blood test', expect.stringContaining('/calendar/event/')])
  }

  await page.goBack()
  await question.getByRole('button', { name: 'Yes, I\'m Sure' }).click()
  await page.waitForURL('**/dashboard/**')
  await title.waitFor({ state: 'detached' })
})

test('a page\'s own "Back" asks as well', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  const question = page.getByRole('dialog', { name: 'Wait!' })
  for (const [address, field] of [['/profile/edit/', 'City'], ['/add-id-card/', 'Label (Optional)']] as const) {
    await open(page, address)
    await page.getByLabel(field).fill('Fairhope')
    await page.getByRole('main').getByRole('button', { name: /^Back/ }).click()
    await question.getByRole('button', { name: 'Yes, I\'m Sure' }).click()
    await page.waitForURL((url) => !url.hash.startsWith(`#${address}`))
  }
})

test('nothing closes a dialog that is sending, and what was decided is done', async () => {
  const page = await app.open('/', PHONE)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await open(page, '/appointments/details/403/')
  await page.getByRole('button', { name: 'Cancel appointment' }).click()
  const dialog = page.getByRole('dialog', { name: 'Cancel this appointment' })
  await dialog.getByRole('button', { name: /Selection/ }).click()
  await page.getByRole('button', { name: 'I am feeling better' }).click()
  await app.platform.answers({ key: 'appointments.cancel', status: 200, delay: 2_000, times: 1 })
  await dialog.getByRole('button', { name: 'Cancel appointment' }).click()
  await dialog.getByRole('button', { name: 'Keep appointment' }).click()
  await page.keyboard.press('Escape')
  expect(await dialog.count()).toBe(1)
  await dialog.waitFor({ state: 'detached' })
  expect(await app.platform.requests('appointments.cancel')).toHaveLength(1)
})
