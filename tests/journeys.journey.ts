/*
 * Drives the health journey and reward pages in a browser and checks both what the member sees and
 * what the platform was asked. The tests share one `app`: it opens the pages, and its `platform`
 * hands out prepared answers and keeps the requests it received. A test signs in, waits for the
 * dashboard and then changes the hash, which moves the loaded app to another route. A prepared
 * answer has to be in place before the click that needs it. Where the page changes in its own
 * time, the tests wait for an element or an address, or poll a value.
 */
import { beforeEach, expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()
// Registered for each test and not once for the file, so that every test begins with it, whatever
// the one before it did.
beforeEach(() => app.platform.hasMet('show_health_journey_explainer_modal'))

test('a member finds a challenge, completes it, and is asked how it was; one that was put off can be called back', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/journeys/' })
  await page.getByRole('heading', { name: 'Level: 2 Stage: 3' }).waitFor()
  // Once the page is scrolled, the header shows the whole title.
  await page.evaluate(() => { scrollTo(0, 200) })
  const title = page.locator('.header__title')
  await title.waitFor()
  // A line that is cut off has a `scrollWidth` larger than its `clientWidth`, so a difference of 0
  // means that the whole title fits.
  expect(await title.evaluate((line) => line.scrollWidth - line.clientWidth)).toBe(0)

  // A locator is looked up anew each time it is used, so this one also finds the button that comes
  // back after UNDO. The pattern is open at its end because the button's name may go on after the
  // title.
  const first = page.getByRole('button', { name: /^Walk This Week/ })
  await page.getByRole('button', { name: 'Complete this challenge later' }).first().press('Enter')
  await press('UNDO')
  await first.waitFor()
  // UNDO also works after the member has left the page and come back.
  await page.getByRole('button', { name: 'Complete this challenge later' }).first().press('Enter')
  await press(/^Know Your Numbers/)
  await page.waitForURL(/\/challenges\//)
  await page.goBack()
  await press('UNDO')
  await first.waitFor()

  await press('Previous stage')
  await page.getByRole('heading', { name: 'Level: 2 Stage: 2' }).waitFor()
  await page.reload()
  await press('Next stage')

  await page.getByPlaceholder('Search for challenges').fill('sleep: try')
  await page.getByPlaceholder('Search for challenges').press('Enter')
  // Waiting until this challenge is gone makes sure that the search has taken effect before a
  // result is pressed.
  await first.waitFor({ state: 'hidden' })
  await press(/^Sleep: Try It for a Week/)
  await press('Complete')
  await press('Like')
  await page.getByText('Challenge Complete!').waitFor()
  // The dialog closes before the member's "Like" is saved, so wait for the request.
  await expect.poll(async () => (await app.platform.requests('journey_challenge.challenge_feedback')).at(-1)?.body).toEqual({ response: 1 })
  await page.goBack()
  await expect.poll(() => page.getByPlaceholder('Search for challenges').inputValue()).toBe('sleep: try')
})

test('a stage with nothing left to do shows what was done in it', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  const done = { id: 90, level: 1, stage: 1, completed_date: '2027-01-01', challenge: { name: 'First Steps', completion_method: 104 } }
  // Level 1, stage 1 is the current stage, and its only challenge has a completion date. The keys
  // of `stages` are stage numbers.
  const journey = {
    current_level: 1, current_stage: 1, stages_per_level: 4, level: { level_number: 1, stages: { 1: { challenges: [done] } } },
    targeted_reward: {}, level_details: { current_level: {}, next_level: {} },
  }
  const answer = (key: string, data: object) => app.platform.answers({ key: `journey_challenge.${key}`, status: 200, body: { data } })
  await answer('level_completed_stages', journey)
  // With no results and no next page, the open challenges give the list nothing to show. "First
  // Steps" can only come from the completed stages above.
  await answer('current_stage_detail', { results: [], next: null })
  await page.evaluate(() => { location.hash = '#/journeys/7/' })
  // Without a goal, the app asks for one.
  await page.getByRole('button', { name: 'Not Now' }).click()
  await page.getByRole('button', { name: /^First Steps/ }).click()
  // The 7 is the journey from the address, and the 90 is the `id` of `done`.
  await page.waitForURL(/#\/journeys\/7\/challenges\/90\//)
})

test('the first challenge is explained, though the form that completed it leads to another page', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  const done = { id: 90, my_health_journey_id: 1, completed_date: '2027-01-01', challenge: { name: 'First Steps', completion_method: 102 } }
  // The completed challenge stands beside `data` in the answer to the profile form, so saving the
  // profile is what sets off the explanation.
  await app.platform.answers({ key: 'update_profile', method: 'PUT', status: 200, body: { data: {}, completed_challenges: [done] } })
  await page.evaluate(() => { location.hash = '#/profile/edit/' })
  await page.getByRole('button', { name: 'Update Profile' }).click()
  await page.getByText(/^Amazing! You completed/).waitFor()
  // The address is read once, after the message is in sight: the message has to show on the page
  // that the form leads to. The `$` rules out `/profile/edit/`.
  expect(page.url()).toMatch(/#\/profile\/$/)
})

test('a reward becomes the goal after a question; another one is claimed and stands in the history', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/rewards/' })
  await press(/^Your Goal Fitness Watch/)
  await page.getByRole('button', { name: 'Deselect this goal' }).waitFor()
  await page.goBack()
  await press(/^Ten Yoga Classes/)
  await press('Make this reward your goal')
  await press('Yes')
  await page.waitForURL(/#\/journeys\/1\//)

  await page.evaluate(() => { location.hash = '#/rewards/5/' })
  await press('Claim This Reward')
  await press('want to be contacted at another number?')
  await press('send to another address?')
  // A ZIP code has five digits, or five and four. Two digits after the hyphen are neither, so the
  // form has to hold the claim back, and the empty list of requests below shows that it did.
  await page.getByLabel('Zip').fill('35203-12')
  await press('Send Me My Reward!')
  expect(await app.platform.requests('reward.claim_confirm')).toEqual([])
  await page.getByLabel('Zip').fill('35205')
  await press('Send Me My Reward!')
  await page.waitForURL(/#\/rewards\/history\//)
  await page.getByText('Reward claimed').waitFor()
  await page.goBack()
  await page.getByRole('button', { name: 'Claim This Reward' }).waitFor()
  // The test never types a phone number, so the one in the request was filled in by the form.
  // `toMatchObject` lets the request carry further fields.
  expect((await app.platform.requests('reward.claim_confirm')).at(-1)!.body).toMatchObject({ zipcode: '35205', phone_number: '2025550164' })
  // Only the goal chosen earlier was sent as a target; the claim added no second one.
  expect((await app.platform.requests('reward.target')).length).toBe(1)
})

test('what is completed while the member goes back shows as completed there, and leaves the list', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate(() => { location.hash = '/journeys/1/' })
  const challenge = page.getByRole('main').getByText('Sleep: What Helps')
  await challenge.click()
  // The answer takes 1.5 seconds, so the member is back on the list before the completion is
  // confirmed.
  await app.platform.answers({ key: 'journey_challenge.complete_manual', status: 200, delay: 1_500, times: 1 })
  await page.getByRole('button', { name: 'Complete', exact: true }).click()
  await page.goBack()
  await challenge.waitFor()
  // First the challenge is there, then it goes without another click, so the list itself has to
  // react to the late answer.
  await challenge.waitFor({ state: 'detached' })
  await page.getByText('870/1,200').waitFor()

  await page.evaluate(() => { location.hash = '/journeys/1/challenges/23/' })
  const complete = page.getByRole('button', { name: 'Complete', exact: true })
  await complete.waitFor()
  // Completes the challenge, as another tab would.
  await page.evaluate(() => window.Orvia.services.journeysService.updateChallengeQuestionAnswer(23, []))
  // Nothing on the page was pressed, so this event is the app's cue to look again, as when a
  // member returns to the tab.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await complete.waitFor({ state: 'detached' })
})
