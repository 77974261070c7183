import { expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()

test('a new release while the app is open loses nothing that was typed, and the next press leads on', async () => {
  const page = await app.open('/', DESKTOP)
  // Speed up the page's clock, so that the app counts the page as open for a long time.
  await page.addInitScript(() => {
    const now = performance.now.bind(performance)
    performance.now = () => now() * 1_000
  })
  await page.reload()
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await page.evaluate(() => { location.hash = '#/calendar/event/add-event/' })
  const title = page.getByLabel('Title')
  await title.fill('Blood test')

  // The old release's files are gone; loading the page again brings the new ones.
  const lost: string[] = []
  let pages = 0
  await page.route(/\/assets\//, (request) => {
    if (pages) return request.continue()
    lost.push(request.request().url())
    return request.fulfill({ status: 404 })
  })
  page.on('request', (request) => { if (request.isNavigationRequest()) pages++ })

  const question = page.getByRole('dialog', { name: 'Wait!' })
  const leave = () => page.getByRole('link', { name: 'Achievements' }).click()
  await leave()
  await question.getByRole('button', { name: 'Cancel' }).click()
  await question.waitFor({ state: 'detached' })
  expect([await title.inputValue(), lost]).toEqual(['Blood test', []])

  await leave()
  await question.getByRole('button', { name: 'Yes, I\'m Sure' }).click()
  await page.getByRole('heading', { name: 'Achievements' }).waitFor()
  expect([lost.length > 0, pages]).toEqual([true, 1])
})
