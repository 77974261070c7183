import { expect, test } from 'vitest'
import { PHONE, signIn, useApp } from './app'

const app = useApp()

test('from the summary to one claim, whose explanation is read and mailed', async () => {
  const page = await app.open('/claims-financials/', PHONE)
  await signIn(page)
  await page.getByRole('tab', { name: 'Out of Network' }).click()
  await page.getByText('paid $0 of $3,000').waitFor()

  await app.platform.answers({ key: 'claims_list', status: 500, times: 1 })
  await page.getByRole('button', { name: /^You have had 49 claims/ }).click()
  await page.getByText('An error occurred while getting claim details.').waitFor()
  await page.getByRole('button', { name: 'Try Again' }).click()
  await page.getByRole('button', { name: /Elm Street Pharmacy/ }).first().waitFor()

  await page.getByRole('banner').getByRole('button', { name: /Filter/ }).click()
  await page.getByRole('combobox', { name: 'Family Member' }).click()
  for (const name of ['Ada Fenwick', 'Thomas Fenwick']) await page.getByRole('option', { name }).click()
  await page.keyboard.press('Escape')
  await page.getByRole('banner').getByRole('button', { name: 'Done' }).click()
  await page.getByRole('button', { name: /Elm Street Pharmacy/ }).first().waitFor({ state: 'detached' })
  expect((await page.locator('.claim .row__note').allInnerTexts()).every((note) => note.endsWith('Claim For Theo Fenwick'))).toBe(true)
  await page.getByRole('banner').getByRole('button', { name: /Filter/ }).click()
  await page.getByRole('button', { name: 'Reset Filters' }).click()
  // With an invalid period, the list has no "View more".
  await page.getByRole('textbox', { name: 'Starting from' }).fill('02/02/2020')
  await page.getByRole('textbox', { name: 'Ending on' }).fill('02/01/2020')
  await page.getByRole('banner').getByRole('button', { name: 'Done' }).click()
  await page.locator('.page__main').getByText('Start date cannot be greater than end date').waitFor()
  expect(await page.getByRole('button', { name: 'View more' }).count()).toBe(0)
  await page.getByRole('banner').getByRole('button', { name: /Filter/ }).click()
  await page.getByRole('button', { name: 'Reset Filters' }).click()
  await page.getByRole('banner').getByRole('button', { name: 'Done' }).click()

  await page.getByRole('button', { name: 'View more' }).click()
  const claim = page.getByRole('button', { name: /Bayside Heart Center/ }).nth(3)
  await claim.click()
  await page.getByRole('button', { name: 'Explanation of Benefits' }).click()
  await page.getByRole('button', { name: 'Share' }).click()
  await page.getByLabel(/^First name/).fill('Rosa')
  await page.getByLabel(/^Last name/).fill('Pell')
  await page.getByLabel(/^Relation/).fill('Sister')
  await page.getByLabel(/^Email/).fill('Rosa@sample.test')
  await page.getByRole('button', { name: 'Send' }).click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  expect(await app.platform.requests('eob_doc_share')).toEqual([])
  await app.platform.answers({ key: 'eob_doc_share', status: 400, body: { data: { email: ['This address can\'t be reached.'] } }, times: 1 })
  for (const refusal of ['This address can\'t be reached.', undefined]) {
    await page.getByRole('button', { name: 'Send' }).click()
    await page.getByRole('button', { name: 'Got it, Send' }).click()
    if (refusal) await page.getByText(refusal).waitFor()
  }
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  const sent = (await app.platform.requests('eob_doc_share')).at(-1)!
  expect(sent.body).toMatchObject({ email: 'rosa@sample.test', relationship: 'Sister', is_claim_number: null })
  await page.reload()
  await page.getByRole('button', { name: 'Download' }).waitFor()
  // The document belongs to its claim: other claims load their own, or have none.
  const document = page.waitForResponse(/Explanation-of-Benefits-900/)
  await page.evaluate(() => { location.hash = '/claim-detail/eob/900/' })
  await document
  await page.evaluate(() => { location.hash = '/claim-detail/eob/899/' })
  await page.getByText('we don\'t have a benefit summary for your claim').waitFor()
  await page.goBack()
  await page.getByRole('button', { name: 'Download' }).waitFor()
  await page.goBack()
  await page.goBack()
  await expect.poll(() => claim.getAttribute('aria-expanded')).toBe('true')
})

test('claims of earlier plans show below the way to connect a new one', async () => {
  const page = await app.open('/claims-list/', PHONE)
  await page.evaluate(() => localStorage.setItem('flag:newInsuranceFlow', 'true'))
  const claim = { id: 7, claim_type: 'Medical', practice_name: 'Elder Practice', date: '2020-01-05' }
  await app.platform.answers({ key: 'claims_list', status: 200, body: { data: { results: [claim] } } })
  await signIn(page, 'saml')
  await page.getByRole('button', { name: 'Connect My Insurance' }).waitFor()
  await page.getByRole('button', { name: /Elder Practice/ }).waitFor()
})

test('whoever was mailed the explanation opens it without an account, once the password is right', async () => {
  const page = await app.open('/claim/eob-share/1/', PHONE)
  await page.getByText('to access Ada Fenwick\'s Explanation of Benefit').waitFor()
  await page.keyboard.press('Escape')
  for (const password of ['guess', 'Str0ng!pass']) {
    await page.getByLabel(/^Password/).fill(password)
    await page.getByRole('button', { name: 'Submit' }).click()
    if (password === 'guess') await page.getByText('The password is not right.').waitFor()
  }
  await page.getByRole('button', { name: 'Download' }).waitFor()
})
