import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()
async function press(page: Page, ...keys: string[]) {
  for (const key of keys) await page.keyboard.press(key)
}

test('a date is chosen with the keyboard alone, offline too, and nothing is called missing on the way', async () => {
  const page = await app.open('/guides/', DESKTOP)
  // The dialog comes by itself, shortly after the field.
  const dialogFiles = ['date_picker_modal', 'DatePickerCtrl'].map((file) =>
    page.waitForEvent('requestfinished', (request) => request.url().includes(file)))
  await page.getByText('Components', { exact: true }).click()
  await Promise.all(dialogFiles)
  await page.context().setOffline(true)
  await page.locator('#date-of-birth-2-calendar').press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Choose a date' })
  await dialog.getByRole('gridcell', { name: '2020' }).waitFor()
  await dialog.getByRole('textbox', { name: 'Date' }).focus()
  await press(page, 'Tab', 'Tab', 'ArrowUp', 'Enter')
  await dialog.getByRole('gridcell', { name: 'January' }).waitFor()
  await press(page, 'Enter')
  await dialog.getByRole('gridcell', { name: 'Monday' }).first().waitFor()
  expect(await dialog.getByText('Date is required.').count()).toBe(0)

  await press(page, 'Enter', 'Tab', 'Enter')
  await dialog.waitFor({ state: 'detached' })
  await expect.poll(() => page.locator('#date-of-birth-2').inputValue()).toMatch(/^\d\d\/\d\d\/\d{4}$/)
})

test('Escape closes an open list first, and then the dialog around it', async () => {
  const page = await app.open('/guides/modals/')
  await page.getByRole('button', { name: 'Location', exact: true }).click()
  const dialog = page.getByRole('dialog', { name: 'Filters' })
  const distance = dialog.getByRole('combobox', { name: 'Distance' })
  await distance.press('ArrowDown')
  // Readers find only what stands inside the dialog.
  await dialog.getByRole('option', { name: '10 miles' }).hover()
  await page.mouse.move(1, 1)
  await press(page, 'ArrowDown', 'Enter')
  await expect.poll(() => distance.textContent()).toBe('25 miles')

  // What the keyboard would choose is what readers hear.
  await distance.press('ArrowDown')
  const chosen = dialog.getByRole('option', { name: '25 miles' })
  await expect.poll(() => chosen.evaluate((option) => option === document.activeElement)).toBe(true)
  await press(page, 'Escape')
  await dialog.getByRole('option').first().waitFor({ state: 'detached' })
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
  await press(page, 'ArrowDown', 'ArrowDown', 'Space')
  await page.getByRole('button', { name: 'Remove Diabetes' }).waitFor()
})
