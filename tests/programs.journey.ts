/*
 * Plays through wellness programs, signed affidavits, a screening form and a counselling partner,
 * and checks what is sent to the platform and what the member sees when something is refused.
 * Forms are filled in by label and signed by typing a name where a signature is needed. Refusals
 * are tested before the successful submission, so the same form also has to survive its
 * correction.
 */
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()

test('a member goes through the wellness programs, which completes the to-do, and does one of their challenges', async () => {
  const page = await app.open()
  // The name matches by part, and several buttons may contain it, so the first one is taken.
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await signIn(page, 'tom')
  await press('Look at your wellness programs')
  await page.getByRole('button', { name: 'Let\'s Get Started', exact: true }).click()
  // Starting the programs completes the to-do, and it must be reported exactly once.
  await expect.poll(async () => (await app.platform.requests('complete_wellness_program_todo')).length).toBe(1)

  await press(/Know Your Numbers/)
  await page.getByRole('heading', { name: /Know Your Numbers/ }).waitFor()
  await press(/^Blood Pressure/)
  await page.getByText('Small steps that your heart will feel.').waitFor()
  expect((await app.platform.requests('programs.list')).at(-1)!.query).toMatchObject({ program_id: '21' })
  await page.goBack()
  // Two steps back, one from the measurement and one from its program, lead to the list with the
  // other program.
  await page.goBack()

  await press(/Healthy Heart/)
  await page.getByRole('heading', { name: /Quarter \d Check List/ }).waitFor()
  await press('See your doctor once a year')
  await press('Sign the Affidavit')
  for (const [label, value] of Object.entries({ 'Physician Name': 'Lena Ortiz', 'Phone Number': '2055550101', 'Date of Visit': '01/05/2026' })) {
    await page.getByRole('textbox', { name: label }).fill(value)
  }
  await press('Authorize')
  await page.getByText('Challenge Complete!').waitFor()
})

test('an affidavit goes out with what its type asks for, and only for a member whom the employer knows', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/affidavit/retrohealth/' })
  await page.getByLabel('Employee ID Number').fill('0')
  const authorize = page.getByRole('button', { name: 'Authorize' })
  // A mere click on the signature field draws no line, so it doesn't count as a signature and the
  // button stays disabled.
  await page.getByRole('img', { name: 'Signature' }).click()
  expect(await authorize.isDisabled()).toBe(true)
  await page.getByRole('button', { name: 'Type your name instead' }).click()
  await page.getByLabel('Full name').fill('Ada Fenwick')
  await authorize.click()
  await page.getByText('We don’t know this employee ID.').waitFor()
  // The employee ID is checked first, so nothing signed leaves the app for an unknown one.
  expect(await app.platform.requests('physician_affidavit')).toEqual([])

  await page.getByLabel('Employee ID Number').fill('4711')
  await authorize.click()
  await page.getByText('Your form was submitted successfully.').waitFor()
  // Comparing the whole list also shows that the affidavit was sent once, though "Authorize" was
  // pressed twice.
  expect((await app.platform.requests('physician_affidavit')).map(({ body }) => body)).toEqual([expect.objectContaining({
    affidavit_type: 'retrohealth', user_verified_detail: 41, signature: expect.any(String),
  })])
  // "Back" doesn't lead to the signed form.
  await page.waitForURL(/#\/dashboard\//)
  await page.goBack()
  expect(page.url()).toContain('/dashboard/')
})

test('a visit from before the employer’s program is not accepted', async () => {
  const page = await app.open()
  await signIn(page, 'menu')
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/affidavit/vision/' })
  const day = page.getByRole('textbox', { name: 'Date of Visit' })
  await day.fill('12/31/2025')
  // The field has to lose the focus before its message is expected. The date is one day before the
  // first one allowed.
  await day.blur()
  await page.getByText('Date cannot be before 01/01/2026').waitFor()
})

test('what is refused of a screening stands at its fields, though it was sent a page later', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/dunmore-program-biometrics/' })
  // The two zeros are meant to be refused, while the 100 for LDL is fine and must stay without a
  // message.
  const values = { 'Physician Name': 'Lena Ortiz', 'Date of the Report': '01/05/2026', 'Waist Circumference': '0', Systolic: '120', Diastolic: '80', LDL: '100', Glucose: '0' }
  for (const [label, value] of Object.entries(values)) await page.getByRole('textbox', { name: label }).fill(value)
  await page.getByLabel('No', { exact: true }).check()
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByRole('button', { name: 'Type your name instead' }).click()
  await page.getByLabel('Full name').fill('Ada Fenwick')
  await page.getByRole('button', { name: 'Submit' }).click()

  await page.getByText('Please measure again.').waitFor()
  // Finds the message that a screen reader would read for the field. A field without
  // `aria-describedby` looks for an empty id, finds nothing and gives `undefined`. "No" has to
  // match exactly, because as a part it could fit other labels.
  const problemOf = (label: string) => page.getByLabel(label, { exact: label === 'No' })
    .evaluate((field) => document.getElementById(field.getAttribute('aria-describedby') ?? '')?.textContent)
  expect(await Promise.all(['Waist Circumference', 'No', 'LDL', 'Glucose'].map(problemOf))).toEqual([
    'The waist circumference can’t be 0. Please measure again.', 'Please check this answer.', undefined, 'This can’t be 0.',
  ])

  // Only the two zeros are corrected; the answer "No" stays as it is.
  await page.getByLabel('Waist Circumference').fill('34')
  await page.getByLabel('Glucose').fill('90')
  await page.getByRole('button', { name: 'Next' }).click()
  const ofAllTests = 'All tests have to be of one day.'
  // This problem concerns the tests as a whole and belongs to no single field, so it is expected
  // as an alert on the signature page, where the member stays and can submit again.
  await app.platform.answers({ key: 'submit_biometric', status: 400, times: 1, body: { data: { test_results: [ofAllTests] } } })
  await page.getByRole('button', { name: 'Submit' }).click()
  await page.getByRole('alert').getByText(ofAllTests).waitFor()
  expect(await page.getByRole('heading', { name: 'Signature' }).isVisible()).toBe(true)
  await page.getByRole('button', { name: 'Submit' }).click()
  await page.getByText('Your form was submitted successfully.').waitFor()
})

test('the counselling partner signs the member in; the way back leads to its introduction', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/lifeworks/' })
  await page.getByRole('button', { name: 'Start Now' }).click()
  await page.getByRole('link', { name: 'Back to the app' }).waitFor()
  // The partner gets a token of the session, whose value differs, so only its type is checked.
  expect((await app.platform.requests('lifeworks')).at(-1)!.body).toEqual({ token: expect.any(String) })
  await page.goBack()
  await page.getByRole('button', { name: 'Start Now' }).waitFor()
})
