/*
 * Links a member's account with the patient portal and checks where the app leads afterwards, both
 * after success and after failure. The portal runs in a frame, and its login page offers one link
 * for each outcome. The first test starts from a portal page that needs the link, the second opens
 * the connecting dialog directly from two different pages.
 */
import { test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()

test('a member links the patient portal on the way to one of its pages, and comes back to what was wanted', async () => {
  const page = await app.open('/', DESKTOP)
  const press = (name: string) => page.getByRole('button', { name }).last().click()
  const portal = page.frameLocator('.portal-frame')
  await signIn(page, 'kin')
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/mychart/appointments/?iframeKey=0bba' })
  await press('Connect to Patient Portal')
  await page.getByRole('link', { name: 'Fail to log in' }).click()
  await page.getByRole('heading', { name: 'An unexpected error occurred' }).waitFor()
  await press('Okay')

  await page.evaluate(() => { location.hash = '#/mychart/appointments/?iframeKey=0bba' })
  await press('Connect to Patient Portal')
  await page.getByRole('link', { name: 'Log in and link my account' }).click()
  await page.getByRole('heading', { name: 'Schedule Appointment' }).waitFor()
  await portal.getByText('relationshipid=R-204').click()

  // Typing in the portal counts as activity, so the app doesn't sign the member out.
  const aMinuteAgo = String(Date.now() - 60_000)
  // The function runs in the browser and can't see the test's variables, so the time is handed
  // over as an argument.
  await page.evaluate((then) => localStorage.setItem('lastActive', then), aMinuteAgo)
  // The click above left the focus inside the frame, so this key goes to the portal and not to the
  // app's own page.
  await page.keyboard.press('a')
  await page.waitForFunction((then) => localStorage.getItem('lastActive') !== then, aMinuteAgo)

  await page.evaluate(() => { location.hash = '#/mychart/letters/?iframeKey=320b' })
  await portal.getByText('Patient Portal: letters').waitFor()
  // "Back" skips the page that checks the connection.
  await page.goBack()
  await portal.getByText('Patient Portal: appointments').waitFor()
})

test('the portal leads back to the page that it was opened from, whether the account was linked or not', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page, 'kin')
  await page.waitForURL(/#\/dashboard\//)
  const connect = async (outcome: string) => {
    // A returned promise would make `evaluate` wait for it, but the dialog is only answered by the
    // next clicks.
    await page.evaluate(() => { void window.Orvia.services.myChartUtils.openConnectMychartModal() })
    await page.getByRole('button', { name: 'Connect to Patient Portal' }).last().click()
    await page.getByRole('link', { name: outcome }).click()
  }
  await connect('Fail to log in')
  await page.getByRole('heading', { name: 'An unexpected error occurred' }).waitFor()
  // The page under the message is the dashboard, from which the dialog was opened.
  await page.getByRole('heading', { name: 'Home' }).waitFor()
  await page.getByRole('button', { name: 'Okay' }).click()

  await page.evaluate(() => { location.hash = '#/todos/' })
  await page.getByRole('heading', { name: 'To-do List' }).waitFor()
  await connect('Log in and link my account')
  await page.getByRole('heading', { name: 'To-do List' }).waitFor()
})
