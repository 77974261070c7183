import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()

test('a member adds a second plan whose portal wants a better password and a code, then connects an insurer that signs them in itself', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/insurance-payors/' })
  await press('Go Explore')
  await press('Add New Insurance')

  await press(/Health Insurance Provider/)
  await page.getByRole('searchbox').fill('corw')
  await press('Corwen Health')
  await press(/Health Insurance Plan/)
  await press('Corwen Health Gold')
  await page.getByLabel(/^Member ID/).fill('CW1234')
  await page.getByLabel('Current').check()
  await page.getByLabel('Username').fill('ada')
  await page.getByLabel(/^Password/).fill('wrong')
  await press('Add Insurance')
  await press('Add as secondary insurance')
  await page.getByText('The given credentials are invalid.').waitFor()

  await page.getByLabel(/^Password/).fill('code')
  await press('Add Insurance')
  await press('Add as secondary insurance')
  await page.getByLabel(/2FA Code/).fill('123456')
  await press('Submit')
  await page.getByRole('heading', { name: 'Corwen Health' }).waitFor()
  expect(await page.getByText('Current Plan', { exact: true }).count()).toBe(2)

  const [added] = await app.platform.requests('add_member_payor')
  expect(added!.body).toMatchObject({ payor: 72, plan: { plan_id: 722, tier: 1, insurance_status: 1 }, is_rsa_encrypted: true })
  expect(added!.body.password).not.toContain('wrong')
  expect((await app.platform.requests('payor.base')).map(({ method }) => method)).toEqual(['PUT'])
  expect((await app.platform.requests('payor_2FA.submit_code')).map(({ body }) => body.tfa_code)).toEqual(['123456'])

  await press('Add New Insurance')
  await press(/Health Insurance Provider/)
  await press('Linden Valley Health')
  await press('Continue')
  await page.getByRole('link', { name: 'Sign in and share my claims' }).click()
  await page.getByText('Your insurance is connected.').waitFor()
  const { body } = (await app.platform.requests('oauth_callback'))[0]!
  expect(body).toMatchObject({ payor_slug: 'linden-valley', nonce: 'n-204' })
  // The code is gone from the URL once it is used.
  expect(page.url()).not.toContain(String(body.code))
  await press('Go to Dashboard')
  await page.waitForURL(/#\/dashboard\//)
})

test('what is refused or fails while a plan is changed and archived stays on its page, and may be set right anywhere', async () => {
  const page = await app.open('/insurance-payors/')
  const press = (name: string) => page.getByRole('button', { name }).last().click()
  await signIn(page)
  await press('Go Explore')
  await press('View Plan')

  // The insurer's portal can't be signed in to any more, so that an old user name needs no password.
  const portal = { id: 31, payor: 'Orvia Health Plans', member_insurance_id: 'OV2', username: 'ada', is_payor_scraper_integrated: false }
  await app.platform.answers({
    key: 'payor.base', method: 'GET', status: 200, times: 1, body: { ...portal, plan: { id: 5, name: 'Gold', tier: 0, insurance_status: 1 } },
  })
  await press('Edit')
  await press('Edit Insurance')
  await page.getByRole('button', { name: 'Archive' }).waitFor()
  const sent = (await app.platform.requests()).map(({ key, method }) => `${method} ${key}`)
  expect(sent.slice(sent.indexOf('PUT payor.base'))).toContain('GET profile')

  await press('Edit')
  await page.getByLabel('Username').fill('adda')
  await page.getByLabel(/^Password/).fill('right')
  await app.platform.answers({ key: 'payor.base', method: 'PUT', status: 400, times: 1, body: { data: { password: ['It doesn’t belong to this name.'] } } })
  await press('Edit Insurance')
  await page.getByText('It doesn’t belong to this name.').waitFor()
  await page.getByLabel('Username').fill('ada')
  await press('Edit Insurance')
  await page.getByRole('button', { name: 'Archive' }).waitFor()

  await app.platform.answers({ key: 'insurance_payors_list', method: 'GET', status: 500, times: 1 })
  await press('Archive')
  await page.getByText('An error occurred while updating member payor.').waitFor()
  await press('Archive')
  await press('Archive Plan')
  await page.getByRole('button', { name: 'Archived Connections (2)' }).waitFor()
})

test('whoever goes on while a plan is added is still asked for the insurer\'s code', async () => {
  const page = await app.open('/add-insurance-plan/')
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click()
  await signIn(page)
  await press(/Health Insurance Provider/)
  await press('Corwen Health')
  await press(/Health Insurance Plan/)
  await press('Corwen Health Gold')
  await page.getByLabel(/^Member ID/).fill('CW1234')
  await page.getByLabel('Historic').check()
  await page.getByLabel('Username').fill('ada')
  await page.getByLabel(/^Password/).fill('code')
  await app.platform.answers({ key: 'get_empty_payor', method: 'GET', status: 200, delay: 1000, times: 1, body: { payor_id: null } })
  await press('Add Insurance')
  await page.evaluate(() => { location.hash = '#/claims-financials/' })
  await page.getByLabel(/2FA Code/).fill('123456')
  expect(page.url()).toContain('/claims-financials/')
})

test('whose insurer has sent a code at sign-in is asked for that one, and gets no other', async () => {
  const page = await app.open('/dashboard/')
  await signIn(page, 'tfa')
  await page.getByLabel(/2FA Code/).fill('123456')
  await page.getByRole('button', { name: 'Submit' }).click()
  await expect.poll(() => page.getByLabel(/2FA Code/).count()).toBe(0)
  await page.reload()
  await page.getByRole('heading').first().waitFor()
  await page.waitForLoadState('networkidle')
  const sent = await app.platform.requests('payor_2FA.submit_code')
  expect([sent.map(({ body }) => body.tfa_data_string), await app.platform.requests('scraper_login')]).toEqual([['pending-code'], []])
})
