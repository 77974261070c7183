import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()

test('a member finds a challenge, completes it, and is asked how it was; one that was put off can be called back', async () => {
  await app.platform.hasMet('show_health_journey_explainer_modal')
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/journeys/' })
  await page.getByRole('heading', { name: 'Level: 2 Stage: 3' }).waitFor()

  const first = page.getByRole('button', { name: /^Walk This Week/ })
  await page.getByRole('button', { name: 'Complete this challenge later' }).first().press('Enter')
  await press('UNDO')
  await first.waitFor()

  await press('Previous stage')
  await page.getByRole('heading', { name: 'Level: 2 Stage: 2' }).waitFor()
  await page.reload()
  await press('Next stage')

  await page.getByPlaceholder('Search for challenges').fill('sleep: try')
  await page.getByPlaceholder('Search for challenges').press('Enter')
  await press(/^Sleep: Try It for a Week/)
  await press('Complete')
  await press('Like')
  await page.getByText('Challenge Complete!').waitFor()
  expect((await app.platform.requests('journey_challenge.challenge_feedback')).at(-1)!.body).toEqual({ response: 1 })
})
