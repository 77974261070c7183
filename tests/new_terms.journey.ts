/*
 * Takes a member with unanswered updates to the terms through a real browser and checks both ways
 * out, accepting and declining. Both tests sign in as `terms` and work against the shared `app`,
 * whose platform records requests and can be told how to answer. The first test depends on its
 * order: the terms come before the privacy policy, and only the second acceptance sends anything.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const heading = (page: Page, name: string) => page.getByRole('heading', { level: 1, name }).waitFor()

test('new terms are read and accepted one after the other before anything else opens', async () => {
  const page = await app.open()
  await signIn(page, 'terms')
  await heading(page, 'Updates to our Terms of Service')

  await page.goto(`${app.address}/#/privacy-policy/`)
  await heading(page, 'Privacy Policy')
  // The whole page is in the document's language.
  await page.getByText('en Español').click()
  await heading(page, 'Política de privacidad')
  expect([await page.title(), await page.locator('html').getAttribute('lang')]).toEqual([expect.stringContaining('Política'), 'es'])
  await page.getByText('In English').click()
  await page.goto(`${app.address}/#/profile/`)
  await heading(page, 'Updates to our Terms of Service')

  // A double tap accepts only one document, as the member hasn't seen the next one yet.
  await page.evaluate(async () => {
    // Each turn looks the button up anew, so the second tap, 100 ms later, lands on whichever
    // "Accept" is shown by then. If it counted, both documents would be accepted here.
    for (let taps = 0; taps < 2; taps++) {
      const accept = [...document.querySelectorAll('button')].find((button) => button.textContent.trim() === 'Accept')!
      accept.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX: 100, clientY: 100 }))
      await new Promise((done) => setTimeout(done, 100))
    }
  })
  await heading(page, 'Updates to our Privacy Policy')
  // Accepting the first document sends nothing yet, and this also proves that the second tap had
  // no effect.
  expect(await app.platform.requests('terms_conditions')).toEqual([])
  await app.platform.answers({ key: 'terms_conditions', status: 400, times: 1 })
  await press(page, 'Accept')
  await page.getByText('An error occurred while fetching data.').waitFor()
  // Another tab has accepted the terms first, and the platform takes them only once.
  await app.platform.answers({ key: 'terms_conditions', status: 400, isDone: true, times: 1 })
  await press(page, 'Accept')
  await page.waitForURL(/#\/dashboard\//)
  // "Accept" was pressed more than once, so only the latest request is compared.
  expect((await app.platform.requests('terms_conditions')).at(-1)!.body)
    .toEqual({ accept_new_tos_pp: true, applicableNewPolicyTriggerId: '7' })
  await page.goBack()
  expect(page.url()).not.toContain('documents-update')
})

test('whoever declines them is asked once more, and signed out', async () => {
  const page = await app.open()
  await signIn(page, 'terms')
  await press(page, 'Decline')
  await press(page, 'Never mind, go back')
  await heading(page, 'Updates to our Terms of Service')
  // Going back from the question leaves the documents unanswered, so declining starts from the
  // beginning again.
  await press(page, 'Decline')
  await press(page, 'Yes, decline the update')
  await page.getByRole('button', { name: 'Log in', exact: true }).waitFor()
})
