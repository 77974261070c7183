/*
 * Checks in a real browser what happens when members leave a page: to unsaved input, to requests
 * still on the way and to the order of the history. The tests move between pages by changing the
 * hash, which adds a history entry without loading the app again, so that a later "Back" has a
 * known place to lead to. Slow answers are ordered from the platform before the press that sends
 * the request, and its list of requests shows what was really sent.
 */
import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { DESKTOP, HEALTH_INTRODUCTIONS, PHONE, signIn, useApp } from './app'

const app = useApp()
const open = async (page: Page, address: string) => {
  await page.evaluate((to) => { location.hash = to }, address)
  await page.waitForURL(`**/#${address}**`)
}

test('the menu and the browser\'s Back ask before a half-filled form is lost, and leave it as it was', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await open(page, '/calendar/event/add-event/')
  const title = page.getByLabel('Title')
  await title.fill('Blood test')

  const question = page.getByRole('dialog', { name: 'Wait!' })
  // Both ways run against the same form, so the second round also needs the first Cancel to have
  // left the address and the title untouched.
  for (const leave of [() => page.getByRole('link', { name: 'Achievements' }).click(), () => page.goBack()]) {
    await leave()
    await question.getByRole('button', { name: 'Cancel' }).click()
    await question.waitFor({ state: 'detached' })
    expect([await title.inputValue(), page.url()]).toEqual(['Blood test', expect.stringContaining('/calendar/event/')])
  }

  // The wait is set up before the reload, and the reload isn't awaited, because it hangs on the
  // browser's own question until that is answered below. Once dismissed it may fail, which the
  // empty catch absorbs.
  const asked = page.waitForEvent('dialog')
  void page.reload().catch(() => {})
  const browsers = await asked
  expect(browsers.type()).toBe('beforeunload')
  await browsers.dismiss()
  expect(await title.inputValue()).toBe('Blood test')

  await page.goBack()
  await question.getByRole('button', { name: 'Yes, I\'m Sure' }).click()
  await page.waitForURL('**/dashboard/**')
  await title.waitFor({ state: 'detached' })
})

test('a page\'s own "Back" asks as well', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  const question = page.getByRole('dialog', { name: 'Wait!' })
  for (const [address, field] of [['/profile/edit/', 'City'], ['/add-id-card/', 'Label (Optional)']] as const) {
    await open(page, address)
    await page.getByLabel(field).fill('Fairhope')
    await page.getByRole('main').getByRole('button', { name: /^Back/ }).click()
    await question.getByRole('button', { name: 'Yes, I\'m Sure' }).click()
    await page.waitForURL((url) => !url.hash.startsWith(`#${address}`))
  }
})

test('nothing closes a dialog that is sending, and what was decided is done', async () => {
  const page = await app.open('/', PHONE)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  await open(page, '/appointments/details/403/')
  await page.getByRole('button', { name: 'Cancel appointment' }).click()
  const dialog = page.getByRole('dialog', { name: 'Cancel this appointment' })
  await dialog.getByRole('button', { name: /Selection/ }).click()
  await page.getByRole('button', { name: 'I am feeling better' }).click()
  // The answer takes two seconds, and both attempts to close the dialog are meant to fall within
  // that time. Without the delay the dialog could be gone before they are made.
  await app.platform.answers({ key: 'appointments.cancel', status: 200, delay: 2_000, times: 1 })
  await dialog.getByRole('button', { name: 'Cancel appointment' }).click()
  await dialog.getByRole('button', { name: 'Keep appointment' }).click()
  await page.keyboard.press('Escape')
  expect(await dialog.count()).toBe(1)
  await dialog.waitFor({ state: 'detached' })
  expect(await app.platform.requests('appointments.cancel')).toHaveLength(1)
})

test('a page that opens before a change has arrived shows it once it has', async () => {
  const page = await app.open('/', PHONE)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')
  const sure = 'Yes, I\'m Sure'
  // Address, endpoint key, buttons to press, the next page if it changes, and the button that shows until the change has arrived.
  for (const [address, key, presses, next, offer] of [
    ['/event-detail/?event_id=2', 'single_event.base', ['Delete', sure], '/calendar/events/', /^Annual Physical/],
    ['/medic-pharmacies/pharmacies/52/', 'pharmacies.favorite', ['Make My Current Pharmacy', 'I Understand'], undefined, 'Make My Current Pharmacy'],
    ['/medical-record-connections/11/', 'medical_connection_detail.revoke', ['Revoke Connection', sure], undefined, 'Revoke Connection'],
  ] as const) {
    await open(page, address)
    await page.getByRole('button', { name: presses[0] }).waitFor()
    await app.platform.answers({ key, status: 200, delay: 2_500, times: 1 })
    for (const name of presses) await page.getByRole('button', { name }).click()
    // Leaves while the answer is still up to 2.5 seconds away, so that the next page opens with
    // the old state.
    await page.goBack()
    await page.waitForURL((url) => !url.hash.startsWith(`#${address}`))
    await open(page, next ?? address)
    const offered = page.getByRole('button', { name: offer })
    // The button has to be seen before it goes. In the first case the list of events still offers
    // Annual Physical and drops it when the deletion is through. Waiting for its absence alone
    // would also pass on a page that hasn't loaded yet.
    await offered.waitFor()
    await offered.waitFor({ state: 'detached' })
  }
})

test('"Back" closes what lies over a page, and leads past what was sent', async () => {
  const page = await app.open()
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
  await app.platform.hasMet('show_doctors_section_explainer_modal', 'show_doctors_profile_explainer_modal', ...HEALTH_INTRODUCTIONS)
  await signIn(page)
  await page.waitForURL('**/dashboard/**')

  // On the phone, filters cover the page. "Back" closes them, and what they wrote into the URL stays.
  await open(page, '/health-id/timeline/')
  await press(/filter/i)
  const start = page.getByRole('textbox', { name: 'Starting from' })
  // The URL has the start of that day in UTC.
  const from = `from=${new Date(2026, 0, 5).toISOString().slice(0, 10)}`
  // In a zone one hour ahead of UTC, local midnight on 5 January is 23:00 on the 4th in UTC, and
  // the expected text is from=2026-01-04. At UTC or west of it, the text ends in 05. The test and
  // the browser need the same time zone for this to agree.
  await start.fill('01/05/2026')
  await start.press('Tab')
  await page.waitForURL(`**/timeline/?${from}**`)
  await page.goBack()
  await page.getByRole('heading', { name: 'Health Timeline', exact: true }).waitFor()
  expect(page.url()).toContain(from)
  // The second "Back" already leaves the timeline, so writing the filter into the URL must not
  // have added a history entry of its own.
  await page.goBack()
  await page.waitForURL('**/dashboard/**')

  // "Back" closes the dialog with the terms, but not the form below it.
  await open(page, '/medical-record-connections/authorize/22/')
  const accepts = page.getByRole('checkbox', { name: /^I accept/ })
  await accepts.check()
  await press('Terms & Conditions')
  await page.getByRole('dialog', { name: 'Terms & Conditions' }).waitFor()
  await page.goBack()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  expect(await accepts.isChecked()).toBe(true)

  // This form has a separate page for the specialty. "Back" leads from there to the form, which keeps its input.
  await open(page, '/support/')
  await open(page, '/doctor/add/?doctorFirstName=Mara&doctorLastName=Quill&zipcode=35203')
  await page.getByLabel(/^Phone/).fill('2055550111')
  await press(/^Specialty/)
  await press('Cardiology')
  await page.goBack()
  await page.getByRole('button', { name: /^Specialty/ }).getByText('Cardiology').waitFor()
  expect(await page.getByLabel(/^Phone/).inputValue()).toMatch(/205.*555.*0111/)
  await page.getByLabel(/^Practice/).fill('Quill Care')
  await page.getByLabel(/^Address Line 1/).fill('1 Elm Street')
  await press('Next')
  await page.getByRole('dialog').waitFor()
  await page.keyboard.press('Escape')
  await page.waitForURL(/#\/doctor\/\d+\//)
  // The support page was opened just before the form, so landing there shows that neither the form
  // nor the page for the specialty is left in between.
  await page.goBack()
  await page.waitForURL('**/support/**')

  // After a deletion the list replaces the record in the history, so "Back" leads to the page before both.
  await open(page, '/doctors/')
  await press(/Mara Quill/)
  await press('Delete provider')
  await press('Yes, I\'m Sure')
  await page.waitForURL('**/doctors/**')
  await page.goBack()
  await page.waitForURL('**/support/**')
})
