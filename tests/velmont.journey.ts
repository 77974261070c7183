/*
 * Walks members of the `velmont` client through booking a visit, through vaccinations and through
 * its patient portal. `open` signs a member in and waits for the dashboard, on a phone's screen
 * unless told otherwise, and `press` clicks the one button of a given name. The invitation test
 * goes through `app.open` instead, because it has to begin signed out.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, PHONE, signIn, useApp } from './app'

const app = useApp('velmont')
/**
 * `exact` applies to strings only; a pattern such as `/Let’s Go/` still matches a part of the
 * name. If two buttons match, the click throws, so places with several use `first` instead.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()

async function open(name: string, viewport = PHONE) {
  const page = await app.open('/', viewport)
  await signIn(page, name)
  await page.waitForURL(/#\/dashboard\//)
  return page
}

test('a provider is found on the map and booked, by pressing alone, and the visit stands among the appointments', async () => {
  const page = await open('ada', DESKTOP)
  await press(page, 'Find Care')
  await press(page, /Let’s Go/)
  await page.getByRole('combobox').fill('sports')
  await page.getByRole('option', { name: 'Sports Medicine', exact: true }).click()
  await press(page, 'Map')
  await page.getByRole('region', { name: 'Map' }).getByRole('button', { name: /Marcus Tilley/ }).click()
  await page.getByRole('article').getByRole('button', { name: /Marcus Tilley/ }).click()
  await press(page, 'Got It')
  await press(page, 'Book appointment')

  const dialog = page.getByRole('dialog')
  const pressKeys = async (...keys: string[]) => { for (const key of keys) await page.keyboard.press(key) }
  await dialog.getByRole('radio', { name: 'Yes' }).focus()
  // The arrows pass "Yes", which would end it all with a call for help.
  await pressKeys('ArrowDown', 'ArrowDown', 'ArrowUp', 'Enter')
  const known = dialog.getByRole('group', { name: /last three years/ })
  // The next question has to take the focus by itself, or someone without a mouse would be lost
  // here.
  await expect.poll(() => known.getByRole('radio', { name: 'Yes' }).evaluate((field) => field === document.activeElement)).toBe(true)
  await pressKeys('ArrowDown', 'ArrowUp')
  // Moving through answers must not send them. If each arrow did, there would be more than one
  // request by now.
  expect(await app.platform.requests('appointments.appointmentProtocol')).toHaveLength(1)
  await pressKeys('Tab')
  await dialog.getByLabel(/Selection/).click()
  await page.getByRole('option', { name: 'Check-up' }).click()
  await dialog.getByLabel(/Your answer/).fill('3')
  // Types digit by digit, so the field handles each key as it would for a member. `fill` would set
  // the whole text at once.
  await dialog.getByLabel(/Date of Birth/).pressSequentially('05141984')
  await press(page, 'Continue')
  await press(page, /^Reason for visit/)
  await press(page, 'Annual Physical')
  await dialog.getByLabel(/40 characters/).fill('My knee')
  await page.locator('.slots .chip').nth(1).click()
  await press(page, 'Continue')
  await press(page, 'Confirm')
  await press(page, /^View my appointments/)
  // Both texts have to stand in the same entry, not just somewhere in the list.
  await page.getByRole('listitem').filter({ hasText: 'Annual Physical' }).filter({ hasText: 'Marcus Tilley' }).waitFor()
})

test('after the registration a vaccination is offered once, and Back leads past the offer', async () => {
  const page = await open('ada')
  const offer = page.getByRole('dialog', { name: 'COVID-19 Vaccination' })
  const todos = page.getByRole('heading', { name: 'To-do List' })
  // Gives the history a page before the dashboard, so that Back has somewhere to lead.
  await page.evaluate(() => { location.hash = '/todos/' })
  await todos.waitFor()
  await page.evaluate(() => { location.hash = '/dashboard/?registrationComplete=true' })
  await offer.waitFor()
  // Back while the offer is open has to reach the to-dos, not merely close the dialog. Going
  // forward brings the offer again, since it has not been taken up yet.
  await page.goBack()
  await todos.waitFor()
  await page.goForward()
  await offer.getByRole('button', { name: 'Schedule a vaccination' }).click()
  await page.waitForURL('**/vaccine-doses/**')
  await page.goBack()
  // After the offer was taken up, Back must not show it again: an open dialog would keep this
  // button from being pressed.
  await press(page, 'Find Care')
  await page.waitForURL('**/doctors/**')
})

test('whoever leaves a vaccination once it is booked is told so, and sees it', async () => {
  const page = await open('uma')
  await page.evaluate(() => { location.hash = '/vaccine-doses/' })
  await page.getByRole('button', { name: 'Schedule a vaccination' }).first().click()
  // The first attempt ends with this answer, and the second one goes on to the booking.
  await press(page, 'No')
  await page.getByRole('button', { name: 'Schedule a vaccination' }).first().click()
  await page.getByLabel(/Selection/).click()
  await page.getByRole('option', { name: 'Check-up' }).click()
  await press(page, 'Continue')
  await page.locator('.radio-tile').nth(1).click()
  await press(page, 'Book Appointment')
  // This question comes after "Book Appointment", so leaving from here can't undo the visit and
  // the member has to hear of it.
  await page.getByLabel(/^Ethnicity/).waitFor()
  await page.goBack()
  await page.getByRole('dialog').getByText('You’ve successfully booked the appointment').waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('main').getByText('Covid-19 Vaccine Dose 1').waitFor()
})

test('an invitation outlives the trip through the patient portal, also from the registration', async () => {
  const page = await app.open('/kinfold/?acceptInviteToken=INV1')
  await press(page, 'Create an Account')
  await page.getByRole('heading', { name: 'Create Your Account' }).waitFor()
  await press(page, 'Log in with Velmont Patient Portal')
  await page.getByRole('dialog').getByRole('button', { name: 'Continue' }).click()
  await page.getByText('Log in as Saul Amler').click()
  // The token has to be in the address again after the portal. Reaching the page without it would
  // not match.
  await page.waitForURL(/kinfold\/.*acceptInviteToken=INV1/)
})
