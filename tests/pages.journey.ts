/*
 * Checks the pages around the app's main paths: unknown addresses, failures of the server, lost
 * connections, notifications, to-dos and links with foreign words in them. The tests mostly start
 * with `openSignedIn`, which opens a route as a visitor and expects sign-in to lead there, and
 * then move on by changing the hash. Prepared answers and the offline switch are set only after
 * this start, so that sign-in itself succeeds.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()
/**
 * The end of the pattern is open, so a route also matches with a query behind it.
 */
const at = (route: string) => new RegExp(`#${route}`)

/** Opens a page by way of sign-in. */
async function openSignedIn(name: string, route: string, viewport?: typeof DESKTOP): Promise<Page> {
  const page = await app.open(route, viewport)
  await signIn(page, name)
  // The route was asked for before sign-in, so this also checks that the app remembers it.
  await page.waitForURL(at(route))
  return page
}

test('an address that leads nowhere has a way on, for visitors and members', async () => {
  const visitor = await app.open('/no/such/page/')
  await visitor.getByRole('button', { name: 'Return to Login' }).click()
  await visitor.getByRole('button', { name: 'Continue to log in' }).waitFor()

  const member = await openSignedIn('ada', '/todos/', DESKTOP)
  await member.getByRole('heading', { name: 'To-do List' }).waitFor()
  await member.goto(`${app.address}/#/no/such/page/`)
  await member.getByRole('button', { name: 'Return to Dashboard' }).click()
  await member.waitForURL(at('/dashboard/'))
})

test('after a failure of the server one click leads on to the page that the member wanted', async () => {
  const page = await openSignedIn('ada', '/support/')
  await app.platform.answers({ key: 'kinfold_permissions', status: 500, times: 1 })
  await page.evaluate(() => {
    // With the permissions removed, the next navigation has to ask the platform for them again and
    // so runs into the prepared 500.
    window.Orvia.services.kinfoldService.removePermissions()
    location.hash = '#/notifications/'
  })
  await page.getByText('technical difficulties').waitFor()
  await page.getByRole('button', { name: 'Try Again' }).click()
  await page.getByRole('heading', { name: 'Notifications' }).waitFor()
})

test('a lost connection shows a page that leads back once there is one again', async () => {
  const page = await openSignedIn('ada', '/notifications/')
  const remove = page.getByRole('button', { name: 'Remove' })
  await remove.first().waitFor()
  // Requests still under way would fail when the connection goes, and the page would then show
  // another problem than the one tested here.
  await page.waitForLoadState('networkidle')
  await page.context().setOffline(true)
  // Changing the hash loads nothing from the server by itself, so the running app is what has to
  // notice the lost connection.
  await page.evaluate(() => { location.hash = '/labs/' })
  await page.getByRole('heading', { name: 'You are offline' }).waitFor()
  // Going back works without a connection. Going forward again returns to the offline page, whose
  // button is then tried both without and with a connection.
  await page.goBack()
  await page.waitForURL(at('/notifications/'))
  await page.goForward()
  await page.getByRole('button', { name: 'Try Again' }).click()
  await page.getByText('There is still no connection.').waitFor()

  await page.context().setOffline(false)
  await page.getByRole('button', { name: 'Try Again' }).click()
  await remove.first().waitFor()
  // The way back ends at the notifications, which were open before, and not at the page that could
  // not be loaded.
  expect(page.url()).toMatch(at('/notifications/'))
})

test('a connection that is lost while something is sent leaves the page as it is', async () => {
  const page = await openSignedIn('ada', '/notifications/')
  const remove = page.getByRole('button', { name: 'Remove' })
  await remove.first().waitFor()
  await page.waitForLoadState('networkidle')
  const all = await remove.count()
  // Wait until the dialog about a lost connection has loaded, shortly after the start.
  await page.waitForTimeout(3_500)
  await page.context().setOffline(true)
  await remove.first().click()
  const notice = page.getByRole('dialog', { name: 'Oops! No internet connection' })
  await notice.waitFor()
  await page.context().setOffline(false)
  await notice.getByRole('button', { name: 'Try again' }).click()
  await notice.waitFor({ state: 'detached' })
  // "Try again" only closes the notice and doesn't repeat the removal, so the count is unchanged
  // and the member has to press "Remove" once more.
  expect(await remove.count()).toBe(all)
  await remove.first().click()
  await expect.poll(() => remove.count()).toBe(all - 1)
})

test('no words from a link stand as the app\'s own', async () => {
  const said = 'evil.example/Call 555 0100'
  const text = encodeURIComponent(said)
  // Parameters that hold a record are JSON, encoded twice in the address.
  const record = (of: object) => encodeURIComponent(encodeURIComponent(JSON.stringify(of)))
  // These parameters are added to each link below with `&`, so every link in the list needs a `?`
  // of its own.
  const way = `params=${record({ back: 'support', categoryTitle: said, displayText: said, previousStateName: said })}`
  // Each link comes with words that its page shows when it has loaded properly. They are awaited
  // first, since an empty page wouldn't contain the foreign words either.
  const links: [link: string, shows: string][] = [
    [`/places/?groupingId=1&displayText=${text}&icon=${text}`, 'Places'],
    [`/valet-list/?displayText=${text}&icon=${text}`, 'Campus Valet'],
    [`/mrc-walkthrough/?portalName=${text}`, 'for this provider or location?'],
    [`/talk-to-doctor/partner-error/?previousStateName=${text}`, 'Back to Support'],
    ['/program-resources/category/?categoryId=1', 'Moving More'],
    [`/kinfold-account-management/notification-sent/?minorName=${text}`, 'Notice Has Been Sent!'],
    [`/facility/43/?locationText=${text}&searchPositionLatitude=34.0901&searchPositionLongitude=-118.4065`, 'miles from your search location'],
    [`/find-a-doctor/?providerData=${record({ locationSelect: { id: 1 }, zipcode: said })}`, 'results found'],
    [`/kinfold/add/?errorOccurred=${record({ email: said, invitee_first_name: said })}`, 'First Name'],
  ]
  const page = await openSignedIn('alma', '/support/')
  for (const [link, shows] of links) {
    await page.goto(`${app.address}/#${link}&${way}`)
    await page.getByRole('main').getByText(shows).first().waitFor()
    // The whole markup is searched, so words hidden in an attribute count too. The link is passed
    // along as the message, to tell which one failed.
    expect(await page.content(), link).not.toContain(said)
  }
})

test('notifications are read, opened, removed and cleared', async () => {
  const page = await openSignedIn('alma', '/notifications/')
  const entries = page.getByRole('main').getByRole('listitem')
  await expect.poll(() => entries.count()).toBe(4)
  // Reading the count is a request with the same key, so only the PUT that changes it is counted.
  await expect.poll(async () => (await app.platform.requests('internal_notification_count')).filter(({ method }) => method === 'PUT').length).toBe(1)
  expect(await page.title()).not.toBe('taken')

  await page.getByRole('link', { name: 'his allergies' }).click()
  await page.getByRole('heading', { name: 'Allergies' }).waitFor()
  await page.getByText('Viewing Ben\'s (son) Account').waitFor()
  // The link above switched to Ben's account. This address switches back to the member's own and
  // then opens the notifications again.
  await page.goto(`${app.address}/#/kinfold-switch/alma/?redirectTo=${encodeURIComponent('{"name":"notifications"}')}`)

  // A double click must remove one entry and not the one that moves up into its place: 4 entries
  // become 3, with a single request.
  await page.getByRole('button', { name: 'Remove' }).first().dblclick()
  await expect.poll(() => entries.count()).toBe(3)
  expect(await app.platform.requests('remove_notification')).toHaveLength(1)
  await page.getByRole('button', { name: 'Clear All' }).click()
  await page.getByText('No notifications at this time.').waitFor()
})

test('to-dos lead to where they are done, and those that are done can be looked at', async () => {
  // One task of each kind is enough: the completed one must appear only behind its button, and the
  // open one carries the address that its click should lead to.
  await app.platform.answers({
    key: 'onboarding_task_list', status: 200, body: { data: {
      incomplete_task: [{ title: 'Add Provider', title_display: 'Add your providers', points: 50, internal_action_url: '/doctors/' }],
      completed_task: [{ title: 'Digital Wallet', title_display: 'Add an ID card', points: 25 }],
    } },
  })
  const page = await openSignedIn('ada', '/todos/')
  await page.getByRole('button', { name: 'Completed To-dos' }).click()
  await page.getByText('Add an ID card').waitFor()
  await page.getByRole('button', { name: 'Back' }).click()
  await page.getByRole('button', { name: /Add your providers/ }).click()
  await page.waitForURL(at('/doctors/'))
})
