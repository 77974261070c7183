/*
 * Follows a member who searches for places, keeps one as a favorite, and is reminded of an
 * arrival. Pages are reached by changing the hash within one visit, so the app keeps its state
 * between them until the deliberate reload.
 */
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()

test('a member finds a place on the campus, marks it, and meets it among the favorites', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).first().click()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate(() => { location.hash = '#/explore/' })
  await page.getByRole('searchbox').fill('la')
  await page.getByRole('searchbox').press('Enter')
  await page.getByRole('heading', { name: 'On Campus' }).waitFor()
  // Two letters already show the campus group, but no search is sent to the platform for them.
  expect(await app.platform.requests('place_list')).toEqual([])

  await page.getByRole('searchbox').fill('lakeview')
  await page.getByRole('searchbox').press('Enter')
  await press('Lakeview Medical Center')
  await press('Add to Favorites')
  await page.getByRole('button', { name: 'Remove from Favorites' }).waitFor()
  await page.goBack()
  // The search box may be filled a moment after the page is back, so its value is polled.
  await expect.poll(() => page.getByRole('searchbox').inputValue()).toBe('lakeview')
  await page.evaluate(() => { location.hash = '#/explore/favorites/' })
  await press('Lakeview Medical Center')
  await press('View Amenities')
  await page.getByRole('button', { name: 'Bayside Heart Center' }).waitFor()
  // Places also open from this list if it is the first page of a visit, as after a reload.
  await page.reload()
  await press('Gift Shop 1')
  await page.waitForURL(/#\/places\/\w/)
})

test('every reminder of an arrival is answered, also the second one at the same place', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  for (const _ of ['first', 'second']) {
    // Setting a hash that is already there does nothing in a browser. The second turn therefore
    // works only if answering the first reminder has changed the address.
    await page.evaluate(() => { location.hash = '#/places/43/?destinationReached=true' })
    await page.getByRole('heading', { name: 'Indoor Map Navigation' }).waitFor()
    await page.getByRole('button', { name: 'Cancel' }).click()
    await page.getByRole('dialog').waitFor({ state: 'hidden' })
  }
})
