import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()
beforeEach(() => app.platform.hasMet(
  ...HEALTH_INTRODUCTIONS, 'show_doctors_section_explainer_modal', 'show_doctors_profile_explainer_modal'))

test('a quiz keeps its answers through a reload and a refusal, says what follows from them, and shows them again', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  const choose = (question: string, answer: string) => page.getByRole('group', { name: question }).getByLabel(answer, { exact: true }).check()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/assessments-overview/' })
  await page.getByRole('listitem').filter({ hasText: 'Diabetes' }).getByRole('button').click()
  await press('Start Survey')
  await press('Submit')
  await page.getByText('Select a valid option.').first().waitFor()
  await choose('How old are you?', '60 or older')
  await choose('Does a parent, sister or brother have diabetes?', 'Yes')
  await choose('Do you have high blood pressure?', 'Yes')
  await choose('Are you physically active?', 'No')
  await press('Submit')
  await page.getByText('you are at an increased risk').waitFor()
  expect(await app.platform.requests('diabetes_survey_quiz')).toHaveLength(1)

  await page.reload()
  await page.getByText('you are at an increased risk').waitFor()
  await press('Modify')
  await choose('Are you physically active?', 'Yes')
  await press('Submit')
  await app.platform.answers({ key: 'diabetes_survey_quiz', method: 'POST', status: 500, times: 1 })
  await press('Complete')
  await page.getByText('An error occurred while submitting quiz.').waitFor()
  await press('Complete')
  await page.waitForURL(/#\/assessments-overview\//)
  expect((await app.platform.requests('diabetes_survey_quiz')).at(-1)!.body).toEqual({ 901: 4, 902: true, 903: true, 904: true })

  await page.evaluate(() => { location.hash = '#/quiz/diabetes/' })
  await page.getByText('60 or older').waitFor()

  // A typed number also brings up the question that depends on it.
  await page.evaluate(() => { location.hash = '#/quiz/base-health/' })
  await page.getByLabel('Servings').pressSequentially('0.5')
  expect(await page.getByText('What keeps you').count()).toBe(0)
  await page.getByLabel('Servings').fill('0')
  await page.getByText('What keeps you').waitFor()

  // A list without entries and an optional height don't block the quiz, and a reload keeps the result.
  const quiz_data = {
    1: { text: 'Who is your doctor? <a href="" data-action="goToMedicalHelp">Talk to one</a>', required: true, answer: { type: 'choice', options: [] } },
    2: { text: 'How tall are you?', required: false, is_height_question: true, answer: { type: 'integer' } },
  }
  await app.platform.answers({ key: 'help_survey_quiz', method: 'GET', status: 200, body: { data: { quiz_data } } })
  await page.evaluate(() => { location.hash = '#/quiz/help-survey/' })
  // A search for care from this link doesn't offer to pick a provider for the quiz.
  await page.getByRole('link', { name: 'Talk to one' }).click()
  await press(/Ortiz/)
  await page.getByText('About This Provider').waitFor()
  expect(await page.getByRole('button', { name: 'Select provider' }).count()).toBe(0)
  await page.evaluate(() => { location.hash = '#/quiz/help-survey/' })
  await page.getByText('Who is your doctor?').waitFor()
  for (const height of ['5', 'No answer']) {
    await page.getByLabel(/^Ft/).click()
    await page.getByRole('option', { name: height, exact: true }).click()
  }
  await press('Submit')
  await page.getByText('Thank you for completing this survey.').waitFor()
  await page.getByText('Your answers haven’t been sent yet.').waitFor()
  await page.reload()
  await page.getByText('Thank you for completing this survey.').waitFor()
})

test('the COVID-19 checker keeps its answers for whoever opens it again, but gives them no earlier advice', async () => {
  const page = await app.open()
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const open = (route: string) => page.evaluate((hash) => { location.hash = hash }, route)
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await open('/quiz/covid19-symptom-checker-survey/')
  await press('Agree')
  for (const [answer, next] of [['Not that I know of', 'Next'], ['A cough', 'Next'], ['None of the above', 'Submit']] as const) {
    await page.getByLabel(answer).check()
    await press(next)
  }
  const advice = page.getByRole('heading', { name: 'Seek Care' })
  await advice.waitFor()
  await page.reload()
  await page.getByRole('link', { name: 'here' }).click()
  await page.getByRole('heading', { name: 'My Providers' }).waitFor()
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await advice.waitFor()

  await open('/assessments-overview/')
  await page.getByText('Nutrition Goals').waitFor()
  await open('/quiz/covid19-symptom-checker-survey/')
  await press('Agree')
  expect(await page.getByLabel('Not that I know of').isChecked()).toBe(true)
})

test('assessments are asked for up to the very day that was chosen, and the page stays when they fail to come', async () => {
  const page = await app.open('/', undefined, { timezoneId: 'Asia/Tokyo' })
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/assessments-overview/' })
  await page.getByText('Nutrition Goals').waitFor()
  await app.platform.answers({ key: 'health_assessment_list', status: 500, times: 1 })
  await press(/^filter/i)
  await page.getByRole('textbox', { name: 'End Date' }).fill('06/30/2024')
  await press('Done')
  await press('Try Again')
  await page.getByText('You do not have any assessments that meet the filter criteria.').waitFor()
  expect((await app.platform.requests('health_assessment_list')).at(-1)!.query).toEqual({ completed_at: '2024-06-30' })
})

/** Sends answers as another device would. */
const tellHistory = (page: Page, answers: object) =>
  page.evaluate((told) => window.Orvia.services.medicalService.submitMedicalQuestionnaire(told as never), answers)
const typed = { other_diseases: [{ category: 'heart', id: 'Murmur', value: 2 }] }

test('the medical history comes back as it was told, and a surgery is added to it from the health summary', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await tellHistory(page, {
    ...typed, detailed_surgeries: [{ id: 21, value: '1996-07-01', which_bone: 'Left wrist' }],
    surgeries: [{ id: 1, value: '2009-08-01' }, { id: 5, value: '2019-12-01' }], detailed_surgeries_category: [{ id: 5, selected_options: [51] }],
    other_surgeries: [{ id: 'Tonsils', value: '1992-12-01' }, { id: 'Wisdom teeth', value: '2008-03-01' }],
  })
  await page.evaluate(() => { location.hash = '#/medical-history-quiz/' })
  await page.getByText('Other - Bee Venom - The whole arm swells').waitFor()
  await press('Edit')
  for (const name of ['Next', 'Next', 'Next']) await press(name)
  // Each step begins at its top, however far down the last one was left.
  expect((await page.getByText('Step 4 of 4').boundingBox())!.y).toBeGreaterThan(0)
  await press('Save')
  await page.getByText('Nutrition Goals').waitFor()
  const told = (await app.platform.requests('medical_questionnaire')).at(-1)!.body

  // What was typed into the form on the page is kept while the same form is used in a dialog.
  await page.evaluate(() => { location.hash = '#/medical-history-quiz/' })
  for (const name of ['Edit', 'Next']) await press(name)
  await page.getByLabel('Enter Disease').fill('Palpitations')
  await page.evaluate(() => { location.hash = '#/health-id/clinical/?isShowModal=true&typeOfModal=surgeries' })
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Edit' }).click()
  await dialog.getByRole('button', { name: 'Next' }).click()
  await dialog.getByLabel('Enter Disease').fill('Leaky valve')
  await dialog.getByRole('button', { name: 'Next' }).click()
  // Escape asks first, since text was typed on the step before.
  await dialog.getByText('Step 3 of 3').waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Cancel' }).click()
  await dialog.getByRole('button', { name: 'Previous' }).click()
  await dialog.getByLabel('Enter Disease').fill('Murmur')
  await dialog.getByRole('button', { name: 'Next' }).click()
  await dialog.getByLabel('Hip Replacement').check()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await dialog.getByText('Both Month and Year are required.').waitFor()
  for (const option of ['March', '2021']) {
    await dialog.getByRole('combobox').filter({ hasText: /^$/ }).first().click()
    await page.getByRole('option', { name: option }).click()
  }
  await dialog.getByRole('button', { name: 'Save' }).click()
  await dialog.waitFor({ state: 'detached' })
  const { diseases, surgeries } = told as Record<string, object[]>
  // The dialog doesn't ask about allergies.
  for (const name of ['allergies', 'other_allergies', 'other_reactions']) delete told[name]
  expect((await app.platform.requests('medical_questionnaire')).at(-1)!.body).toEqual(
    { ...told, diseases: expect.arrayContaining(diseases!), surgeries: expect.arrayContaining([...surgeries!, { id: 4, value: '2021-03-01' }]) })
  await page.evaluate(() => { location.hash = '#/medical-history-quiz/' })
  await page.getByText('Step 2 of 4').waitFor()
  expect(await page.getByLabel('Enter Disease').inputValue()).toBe('Palpitations')
  await press('Next')
  expect(await page.getByLabel('Hip Replacement').isChecked()).toBe(true)
})

test('what was told on another device meanwhile is not overwritten by answers that were only looked at', async () => {
  const page = await app.open()
  const press = (name: string) => page.getByRole('button', { name, exact: true }).first().click()
  const open = (route: string) => page.evaluate((hash) => { location.hash = hash }, route)
  const tell = (...ids: number[]) => tellHistory(page, { allergies: ids.map((id) => ({ id, selected_options: [1] })) })
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await tellHistory(page, typed)
  await open('/medical-history-quiz/')
  await press('Edit')
  await press('Next')
  await open('/assessments-overview/')
  await page.getByText('Nutrition Goals').waitFor()
  await tell(401, 413)
  await open('/medical-history-quiz/')
  await page.getByText('Shellfish').waitFor()
  // A page that stayed open also gets the new answers.
  await tell(401, 412)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.getByText('Milk').waitFor()
  await press('Edit')
  for (const name of ['Next', 'Next', 'Next', 'Save']) await press(name)
  await page.waitForURL(/#\/assessments-overview\//)
  const told = (await app.platform.requests('medical_questionnaire')).at(-1)!.body.allergies
  expect(told).toEqual([401, 412].map((id) => expect.objectContaining({ id })))

  // The answers are saved though the platform reports a failure, so no draft is left after a reload.
  await open('/medical-history-quiz/')
  for (const name of ['Edit', 'Next']) await press(name)
  await page.getByLabel('Enter Disease').fill('Palpitations')
  await app.platform.answers({ key: 'medical_questionnaire', method: 'POST', status: 500, isDone: true, times: 1 })
  for (const name of ['Next', 'Next', 'Save']) await press(name)
  await page.getByText('An error occurred while submitting').waitFor()
  await page.reload()
  await page.getByText('Heart - Other - Palpitations').waitFor()

  // An unsaved draft survives a reload, and is added to newer answers from another device.
  for (const name of ['Edit', 'Next']) await press(name)
  await page.getByLabel('Enter Disease').fill('Murmur')
  await tell(401)
  await page.reload()
  for (const name of ['Next', 'Next', 'Save']) await press(name)
  await page.waitForURL(/#\/assessments-overview\//)
  expect((await app.platform.requests('medical_questionnaire')).at(-1)!.body).toMatchObject({
    other_diseases: expect.arrayContaining([expect.objectContaining({ id: 'Murmur' })]), allergies: [{ id: 401 }],
  })
})

test('a member is asked about the app after signing in; a low rating is answered', async () => {
  const page = await app.open()
  await signIn(page, 'nps')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('slider').press('ArrowRight')
  await dialog.getByRole('button', { name: 'Submit' }).click()
  await dialog.getByLabel('Yes').check()
  await dialog.getByRole('button', { name: 'Submit' }).click()
  await dialog.getByText('We\'ll make this right!').waitFor()
  // "Back" doesn't lead to the answers that were sent.
  await page.goBack()
  await dialog.waitFor({ state: 'detached' })
  expect(page.url()).toMatch(/#\/dashboard\//)
})
