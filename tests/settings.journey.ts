/*
 * Drives the profile and security screens in a browser and checks both what the page shows and
 * which requests reached the platform that `useApp` provides. Each test opens a page, signs in and
 * waits for the dashboard before it changes the route. `app.platform.answers` prepares an answer
 * for an endpoint key, so it has to come before the click that causes the request.
 * `app.platform.requests` then gives back what was sent, for counting and for comparing bodies.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()
/**
 * The name has to match exactly, because Playwright otherwise accepts any button whose name
 * contains the text, in upper or lower case.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
/**
 * Only the hash changes, so the loaded app handles the route itself and requests still under way
 * are not cut off by a reload.
 */
const open = (page: Page, route: string) => page.evaluate((hash) => { location.hash = hash }, route)
const flip = (page: Page, name: string) => page.getByRole('switch', { name }).click()

test('a changed profile is checked field by field, saved, and shown wherever the member goes on', async () => {
  const page = await app.open()
  await signIn(page, 'kid')
  await page.waitForURL(/#\/dashboard\//)
  await open(page, '/profile/')
  await page.getByRole('button', { name: /My Profile/ }).click()
  await page.getByText('Prefer not to say').waitFor()
  await press(page, 'Edit Profile')

  // The picture is saved by itself, and shows at once unless it is refused.
  const choosePicture = async () => {
    // The path is relative to the working directory, so the tests have to run from the folder that
    // holds `docs`.
    await page.locator('input[type=file]').first().setInputFiles('docs/dashboard.png')
    await press(page, 'Save image')
    await page.locator('main img.avatar').waitFor()
  }
  const refusal = { data: { profile_photo: ['This is no face.'] } }
  // The delay of 500 ms leaves time to see the picture before the refusal arrives. With `times: 1`
  // only the first upload is refused, and the second gets the usual answer.
  await app.platform.answers({ key: 'update_profile_image', status: 400, body: refusal, delay: 500, times: 1 })
  await choosePicture()
  await page.getByText('This is no face.').waitFor()
  // A refused picture has to be taken off the page again, not just reported.
  expect(await page.locator('main img.avatar').count()).toBe(0)
  await choosePicture()
  await expect.poll(async () => (await app.platform.requests('update_profile_image')).length).toBe(2)

  // A number from abroad stays as it is.
  expect(await page.getByLabel('Phone').inputValue()).toMatch(/^\+44/)
  await page.getByLabel('First Name').fill('Christopher')
  expect(await page.getByLabel('Email').isDisabled()).toBe(true)
  await press(page, 'Update Profile')

  await page.getByRole('heading', { name: 'Christopher Sayer' }).waitFor()
  // The same key also records other methods, such as the GET that another test slows down, so the
  // PUT is picked out.
  const saved = (await app.platform.requests('update_profile')).find(({ method }) => method === 'PUT')!.body
  expect(saved).toMatchObject({ first_name: 'Christopher', phone: '+442079460018', gender: 'U' })
  expect(saved, 'children have no address of their own yet').not.toHaveProperty('email')
})

test('an e-mail address that is taken is told as soon as its field is left, and can\'t be saved', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await open(page, '/profile/edit/')
  await page.getByLabel('Email').fill('taken@sample.test')
  // Filling a field leaves the focus in it. Moving on to Zip is what triggers the check of the
  // address.
  await page.getByLabel('Zip').focus()
  await page.getByText('This email is taken.').waitFor()
  expect(await page.getByRole('button', { name: 'Update Profile' }).isDisabled()).toBe(true)
  await page.getByLabel('Email').fill('ada@sample.test')
  // The click waits until the button is enabled, so this also shows that a free address lifts the
  // block.
  await press(page, 'Update Profile')
  await page.waitForURL(/#\/profile\/$/)
})

test('the second step goes on with the app, and the new password ends the session', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await open(page, '/security/')
  await flip(page, 'Use Google Authenticator App')
  await page.getByLabel('Enter 6 digit code').fill('111111')
  await press(page, 'OK')
  await page.getByText('The code is not right.').waitFor()
  await page.getByLabel('Enter 6 digit code').fill('123456')
  await press(page, 'OK')
  await press(page, 'GET BACKUP CODES')
  await page.getByText('4821-0937').waitFor()
  await press(page, 'OK')
  expect(await page.getByRole('switch', { name: 'Use Google Authenticator App' }).isChecked()).toBe(true)

  await press(page, 'Change Password')
  await page.getByLabel('Current Password').fill('Str0ng!pass')
  await page.getByLabel('New Password').fill('N3wer!pass')
  await page.getByLabel('Confirm Password').fill('N3wer!pass')
  await page.getByText('not a common password: done').waitFor()
  await press(page, 'Update Password')
  await press(page, 'Confirm')
  // "Back" leads nowhere in a session that has ended.
  await page.getByText('You will now be automatically logged out').waitFor()
  await page.goBack()
  await press(page, 'Logout Now')

  await page.getByLabel(/^Email/).fill('ada@sample.test')
  await page.getByLabel(/^Password/).fill('N3wer!pass')
  await press(page, 'Log in')
  // Two more parts after `/login/` mean that the new password alone is not enough and the second
  // step follows.
  await page.waitForURL(/#\/login\/.+\/.+\//)
})

test('what was changed right before "Log Out" arrives, though the answers are slow', async () => {
  const page = await app.open()
  const slow = (key: string, method: string) => app.platform.answers({ key, method, status: 200, isDone: true, delay: 1_500, times: 1 })
  const sent = async (key: string) => (await app.platform.requests(key)).flatMap(({ body, method }) => method === 'PUT' ? [body] : [])
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await open(page, '/security/')
  await slow('update_client_data_sharing_settings', 'PUT')
  // The second flip comes while the first PUT still waits for its 1.5 seconds. Both have to
  // arrive, in the order false, true, or the platform would keep the wrong choice.
  await flip(page, 'Orvia')
  await flip(page, 'Orvia')
  await open(page, '/profile/')
  await press(page, 'Log Out')
  await page.getByLabel(/^Password/).waitFor()
  expect(await sent('update_client_data_sharing_settings')).toEqual([{ is_data_shared_with_client: false }, { is_data_shared_with_client: true }])

  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await open(page, '/profile/edit/')
  await page.getByLabel('First Name').fill('Adele')
  // This time the GET is slow, not the PUT. A save that waits for such a read would still be
  // unsent when "Log Out" is pressed.
  await slow('update_profile', 'GET')
  await press(page, 'Update Profile')
  await open(page, '/profile/')
  await press(page, 'Log Out')
  await page.getByLabel(/^Password/).waitFor()
  expect(await sent('update_profile')).toEqual([expect.objectContaining({ first_name: 'Adele' })])
})
