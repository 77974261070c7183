import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()

test('a member finds an article, writes to the team, and books a call that can be given up again', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/support/?showOther=true' })
  await press('Got It')
  await press('Other Support')
  await page.getByRole('heading', { name: 'App Support' }).waitFor()
  // The new heading has the focus, so screen readers begin there.
  await page.locator('h1:focus').waitFor()
  await page.goBack()
  await page.getByRole('heading', { name: 'Support', exact: true }).waitFor()
  await press('Other Support')

  await press('Knowledge Center')
  await page.getByRole('searchbox').fill('bill')
  await page.getByRole('searchbox').press('Enter')
  await press('Why did I get two bills?')
  await page.getByRole('heading', { name: 'Why did I get two bills?' }).waitFor()
  // Back goes step by step: to what was found, to the library, and out.
  await page.goBack()
  await page.getByRole('heading', { name: 'Search Results for: bill' }).waitFor()
  await page.goBack()
  await page.getByRole('button', { name: 'Health Records' }).waitFor()
  await page.goBack()

  await press('Email Us')
  await page.getByLabel('Select a Category').click()
  await page.getByRole('option', { name: 'A question' }).click()
  await page.getByLabel('Subject').fill('refuse')
  await page.getByLabel('Details').fill('Where are my labs?')
  await press('Send Email')
  await page.getByText('You have written to us a moment ago.').waitFor()
  await page.getByLabel('Subject').fill('Labs')
  await press('Send Email')
  await page.getByText('Thank you!').waitFor()
  expect((await app.platform.requests('support_email')).at(-1)!.body).toEqual({ category: 2, subject: 'Labs', detail: 'Where are my labs?' })
  await press('Got it')
  // The emptied form can't be sent again, so the focus goes to the heading.
  await page.locator('h1:focus').waitFor()
  await page.goBack()

  await press('Schedule a Call')
  await page.getByRole('button', { name: /Book a time slot/ }).last().click()
  await page.getByRole('button', { name: /^\w\w \d\d:\d\d [ap]m-/ }).first().click()
  await page.getByLabel('Provide a brief message...').fill('I can not find my labs.')
  await press('Submit')
  await press('View Appointments')
  await press(/App Support Team/)
  await press('Remove')
  await page.getByText('You have cancelled your appointment for:').waitFor()
  expect(await page.getByRole('button', { name: /App Support Team/ }).count()).toBe(0)
  // "Back" leads from the app's support page to the client's, also after a visit to a further page.
  await page.goBack()
  await page.getByRole('heading', { name: 'App Support' }).waitFor()
  await page.goBack()
  await page.getByRole('heading', { name: 'Support', exact: true }).waitFor()
})
