import { expect, test } from 'vitest'
import { HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()

test('a quiz keeps its answers while the member looks something up and when sending fails, and tells what was right', async () => {
  const page = await app.open()
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  await app.platform.hasMet(...HEALTH_INTRODUCTIONS)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate(() => { location.hash = '/questionnaire/2b0c6a1e-0003/?journeyId=1&challengeId=13' })

  await page.getByLabel('The first one').check()
  await page.getByRole('link', { name: 'Labs' }).click()
  await page.getByRole('heading', { name: 'Labs' }).waitFor()
  await page.goBack()
  expect(await page.getByLabel('The first one').isChecked()).toBe(true)
  await press('Next')
  await page.getByText('Select a valid option.').waitFor()
  expect(await page.getByLabel('Every ten years').getAttribute('aria-invalid')).toBe('true')
  await page.getByLabel('Every ten years').check()
  await press('Next')

  // The browser's Back leads to the page before, and a reload keeps all answers.
  await page.getByLabel('I walk').check()
  await page.goBack()
  await page.getByLabel('Every ten years').waitFor()
  await page.reload()
  expect(await page.getByLabel('The first one').isChecked()).toBe(true)
  await press('Next')
  expect(await page.getByLabel('I walk').isChecked()).toBe(true)

  await app.platform.answers({ key: 'questionnaire.base_journeys_questionnaire', status: 500, times: 1 })
  await page.getByLabel('None of these').check()
  await page.getByLabel('I walk').check()
  await press('Submit')
  await page.getByText('Oops. Something went wrong.').waitFor()
  await press('Submit')
  await page.getByText('Correct!').waitFor()
  await page.getByText('Not Correct').waitFor()

  const [, { body, headers }] = await app.platform.requests('questionnaire.base_journeys_questionnaire') as [object, { body: object, headers: object }]
  expect(headers).toHaveProperty('response-token', 'answers-3')
  expect(body).toEqual({
    quiz_data: [{ question: 41, answers: [411] }, { question: 42, answers: [422] }, { question: 43, answers: ['431'] }],
    member_stage_challenge_id: 13,
  })
  await press('Like')
  // The points were enough for the next level, so a dialog about it comes first.
  await press('Continue')
  await press('Take another Challenge')
  await page.waitForURL('**/journeys/1/**')

  // "Back" leads to the result, not to the form that was sent.
  await page.goBack()
  await page.getByText('Not Correct').waitFor()
  await page.goBack()
  await page.waitForURL('**/dashboard/**')

  // "Back" first requests the next open challenge. A member who has gone elsewhere meanwhile stays there.
  await page.evaluate(() => { location.hash = '/questionnaire/2b0c6a1e-0001/?journeyId=1&challengeId=12' })
  await page.getByText('Do you have a blood pressure monitor at home?').waitFor()
  await app.platform.answers({ key: 'journey_challenge.get_latest_stage_challenge', status: 500, delay: 1000, times: 1 })
  const answer = page.waitForResponse(/get-latest-stage-challenge/)
  await press('Back')
  await page.evaluate(() => { location.hash = '/support/' })
  await answer
  await page.waitForTimeout(500)
  expect(page.url()).toContain('#/support/')
})

test('notification preferences come with the earlier answers, and lead back to the settings once they are sent', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate(() => { location.hash = '/member-questionnaire/questionnaire/notification-preference/detail/' })

  await page.getByLabel('Text message').check()
  await page.getByRole('button', { name: 'Continue', exact: true }).click()
  await page.waitForURL('**/notifications/settings/**')
  const [sent] = await app.platform.requests('submit_notification_questionnaire')
  expect(sent!.body).toHaveProperty('quiz_data.0', { question: 121, answers: ['1211', '1212'] })
})
