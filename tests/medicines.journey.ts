/*
 * Walks through the cabinet, reminders, refills, prescribers and pharmacies as a member would, and
 * compares what the screen shows with what the platform received. Failures are ordered from the
 * platform by endpoint key, and with times: 1 just one request is affected, so that a second try
 * can get through. The hash is changed where the running app should stay as it is, and a reload
 * shows what survives it. Checks of counts and lists don't wait by themselves, so a visible result
 * is awaited before them or the check is polled.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, PHONE, signIn, useApp } from './app'

const app = useApp()

/**
 * Has no wait of its own for the content of the route, so callers begin by waiting for an element
 * there or by using one.
 */
async function open(route: string, viewport = DESKTOP, member = 'ada') {
  const page = await app.open(route, viewport)
  await signIn(page, member)
  return page
}

test('a medicine is added with the reminder and the product that were chosen, whatever happens on the way', async () => {
  const page = await open('/medications-pharmacies/prescriptions/?isAddNewMedicationModal', PHONE)
  await page.getByRole('tab', { name: 'Prescription' }).waitFor()
  await page.getByPlaceholder('Search by medicine name').fill('lor')
  await page.getByRole('button', { name: 'Lorazepam' }).click()
  // The exact match matters for short options: '1' would otherwise also fit any option that
  // contains it, such as '10'.
  const choose = async (field: RegExp, option: string) => {
    await page.getByRole('combobox', { name: field }).click()
    await page.getByRole('option', { name: option, exact: true }).click()
  }
  await choose(/^Dosage/, '0.5 mg')
  // Cancelled leaving by the menu, a detour to the search for providers and a reload all come
  // before the first Next. The dosage isn't chosen again, so it has to survive all three.
  await page.getByRole('navigation').getByRole('button', { name: 'Cabinet' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await choose(/^Prescribing Doctor/, 'Other')
  await page.getByText(/results found/).waitFor()
  await page.goBack()
  await choose(/^Prescribing Doctor/, 'Dr. Lena Ortiz')
  await page.reload()
  await page.getByRole('button', { name: 'Next' }).click()

  await choose(/^How often/, 'Every Day')
  await choose(/^How many times/, '1')
  await choose(/^Time of day/, '09:15 pm')
  await page.getByRole('textbox', { name: /^Date of last refill/ }).fill('12/01/2025')
  await page.getByLabel(/^How many refills/).fill('0')
  await page.getByLabel(/^Days Supply/).fill('30')
  // Going back two pages at once asks first. A member who stays is still on this step, and "Back" leads to the one before.
  await page.evaluate(() => { history.go(-2) })
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.goBack()
  await page.getByLabel('RX#').waitFor()
  // Goes forward again without filling anything in, so the second step has to have kept its
  // values. Enter in one of its fields then does the work of its Next button.
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByLabel(/^Days Supply/).press('Enter')
  await page.getByRole('button', { name: 'Use This Image' }).click()
  // The medicine is saved, and only the answer is lost.
  await app.platform.answers({ key: 'prescription_add', status: 502, isDone: true, times: 1 })
  await page.getByRole('button', { name: 'Next' }).click()

  await page.getByRole('button', { name: 'Go to Cabinet' }).click()
  await page.getByRole('button', { name: 'Go Explore' }).click()
  await page.getByRole('button', { name: /^Lorazepam 0.5/ }).click()
  await page.getByText('Every day at 9:15 PM').waitFor()
  // Whatever follows the first request lands in "again", so an empty list means that the lost
  // answer caused no repeat and no second medicine.
  const [sent, ...again] = await app.platform.requests('prescription_add')
  expect(again).toEqual([])
  // The text of the form is converted on the way: '09:15 pm' is sent as '21:15', '12/01/2025' as
  // '2025-12-01', and '0' refills as the number 0 instead of being dropped as empty.
  expect(sent!.body).toMatchObject({
    physician: 21, pharmaceutical_not_found: false, alert: { day_time: ['21:15'], frequency: 3, interval: 1 },
    prescription_fill: { date: '2025-12-01', refills_remaining: 0, days_supply: 30 },
  })

  // A dose marked as taken on another device shows here, so that nobody takes it twice.
  await page.evaluate(() => { location.hash = '/medication-reminders/' })
  const status = (device: Page) => device.getByRole('group', { name: 'Lorazepam' })
  await status(page).getByText('Not Yet Taken').waitFor()
  const other = await open('/medication-reminders/', PHONE)
  await status(other).getByRole('button', { name: 'Not Yet Taken' }).click()
  await status(other).getByRole('button', { name: 'Taken', exact: true }).click()
  // The platform must have the new status before the first page looks again, or that page would
  // fetch the old one. The event sent below stands in for the member returning to the first
  // device.
  await expect.poll(() => app.platform.requests('medication_alert.update_status')).toHaveLength(1)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  // Without exact, 'Taken' would also match 'Not Yet Taken' and pass before anything has changed.
  await status(page).getByText('Taken', { exact: true }).waitFor()
})

test('what the platform refuses stays in the form; a cabinet that fails is not an empty one', async () => {
  await app.platform.answers({ key: 'prescription_search', status: 500, times: 1 })
  const page = await open('/medications-pharmacies/')
  await page.getByText('An error occurred while loading your medicines.').waitFor()
  expect(await page.getByText('You don\'t have any medicines').count()).toBe(0)
  await page.getByRole('button', { name: 'Try Again' }).click()
  await page.getByRole('button', { name: 'Go Explore' }).click()
  await page.getByRole('button', { name: /^Metformin/ }).click()

  await page.getByRole('button', { name: 'Edit the reminder' }).click()
  await app.platform.answers({ key: 'medication_alert.create_update', status: 400, body: { data: { day_time: ['Choose another time.'] } }, times: 1 })
  const dialog = page.getByRole('dialog')
  // Escape asks before a changed choice is lost.
  await dialog.getByRole('combobox', { name: 'How many times per day?' }).click()
  await page.getByRole('option', { name: '1', exact: true }).click()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog', { name: 'Wait!' }).getByRole('button', { name: 'Cancel' }).click()
  await dialog.getByLabel('Instructions for use').fill('With dinner')
  await dialog.getByRole('button', { name: 'Submit' }).click()
  await dialog.getByText('Choose another time.').waitFor()
  // The refusal was for one request. The same values are sent again untouched, which works only if
  // the refused input is still in the form.
  await dialog.getByRole('button', { name: 'Submit' }).click()
  await page.getByText('With dinner').first().waitFor()

  await page.getByRole('button', { name: 'Edit Medicine' }).click()
  await page.getByLabel('RX#').fill('0')
  for (let step = 0; step < 2; step++) await page.getByRole('button', { name: 'Next' }).click()
  await page.getByRole('button', { name: 'None of These Match' }).click()
  await page.getByRole('button', { name: 'Next' }).click()
  // The refusal comes with the last Next, long after the field was filled in. The form has to
  // return to the step with the RX# and show the message there, next to the refused value.
  await page.getByText('This RX# is not a valid one.').waitFor()
  expect(await page.getByLabel('RX#').inputValue()).toBe('0')
  await page.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Yes, I\'m Sure' }).click()
  await page.getByRole('tab', { name: 'What is it?' }).waitFor()
  await page.goBack()
  await page.getByRole('tab', { name: 'What is it?' }).waitFor({ state: 'detached' })

  await page.evaluate(() => { location.hash = '/add-medication/' })
  await page.getByPlaceholder('Search by medicine name').fill('metformin')
  await page.getByRole('button', { name: 'Metformin', exact: true }).click()
  await page.getByRole('combobox', { name: /^Dosage/ }).click()
  await page.getByRole('option', { name: '500 mg' }).click()
  for (const name of ['Next', 'Skip', 'Use This Image', 'Next']) await page.getByRole('button', { name }).click()
  await page.getByText('Looks like Metformin is already shown in your current medicines.').waitFor()
})

test('whoever is about to close the refill dialog as its buttons arrive keeps the medicine', async () => {
  // Without prices, the whole dialog fits on the phone.
  await app.platform.answers({ key: 'goodrx_price_compare', status: 500 })
  const page = await open('/medication-alerts/', PHONE)
  // A promise runs its callback at once, so "arrive" is set before anything calls it. TypeScript
  // can't see that, hence the exclamation mark.
  let arrive!: () => void
  const late = new Promise<void>((done) => { arrive = done })
  // Holds back matching requests until arrive() is called, so that the dialog first shows without
  // the buttons that depend on them. Later requests pass straight through, as the promise stays
  // resolved.
  await page.route(/prescription-fill/, async (asked) => {
    await late
    await asked.continue()
  })
  await page.getByRole('button', { name: 'Refill Lisinopril' }).click()
  const last = page.getByRole('dialog').getByRole('button').last()
  // Hovering waits until the button has stopped moving, so the box measured next is its resting
  // place.
  await last.hover()
  const { x, y, width, height } = (await last.boundingBox())!
  arrive()
  await page.getByRole('button', { name: 'I No Longer Take This' }).waitFor()
  // Taps the middle of the old place, where x 20 and width 100 would give 70, and not the button
  // itself. A locator would follow the button to wherever the late ones have pushed it.
  await page.touchscreen.tap(x + width / 2, y + height / 2)
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  expect(await app.platform.requests('prescription.historical')).toEqual([])
})

test('a prescriber can be looked up again and again, and belongs to that one medicine', async () => {
  const page = await open('/add-medication/')
  const prescriber = page.getByRole('combobox', { name: /^Prescribing Doctor/ })
  const shows = (name: string) => expect.poll(() => prescriber.innerText()).toContain(name)
  const choose = async (option: string) => {
    await prescriber.click()
    await page.getByRole('option', { name: option, exact: true }).click()
  }
  const addTo = async (medicine: string) => {
    await page.getByPlaceholder('Search by medicine name').fill(medicine)
    await page.getByRole('button', { name: medicine, exact: true }).click()
  }
  await addTo('Lorazepam')
  // In the first round a notice has to be closed, and the choice is set back to None at the end.
  // The second round therefore can't pass on a name left over from the first.
  for (let time = 0; time < 2; time++) {
    await choose('Other')
    await page.getByRole('button', { name: /^Dr. Katrin Lowe/ }).click()
    if (!time) await page.getByRole('button', { name: 'Got It' }).click()
    await page.getByRole('button', { name: 'Select provider' }).click()
    await shows('Dr. Katrin Lowe')
    if (!time) await choose('None')
  }
  await page.getByRole('button', { name: 'Search for another medicine' }).click()
  await addTo('Metformin')
  await page.reload()
  // The prescriber chosen for Lorazepam must neither show on the next medicine nor come back with
  // the reload.
  await shows('None')
})

test('reading rights show the medicines of somebody else without any way to change them', async () => {
  await app.platform.hasMet('show_medicines_explainer_modal', ...HEALTH_INTRODUCTIONS)
  const page = await open('/health-id/allergies/', DESKTOP, 'alma')
  await page.getByRole('banner').getByRole('button', { name: 'Your' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Cora Marsh' }).click()
  await page.getByRole('button', { name: /^Metformin/ }).click()
  await page.getByText('Every day at 7:30 AM, 7:00 PM').waitFor()
  const changes = page.getByRole('main').getByRole('button', { name: /Add|Edit|Move|Remove|Refill/ })
  expect(await changes.count()).toBe(0)
  // Missing buttons aren't enough: the form has to refuse as well when its address is entered
  // directly.
  await page.evaluate(() => { location.hash = '/add-medication/' })
  await page.getByText('You’re not authorized to view this information for this user.').waitFor()
})

test('a pharmacy is found by its ZIP code and becomes the current one; back leads to the same search', async () => {
  const page = await open('/medic-pharmacies/pharmacies/')
  await page.getByPlaceholder(/^Search by name/).fill('35205')
  await page.keyboard.press('Enter')
  await page.getByText('45 results found').waitFor()
  await page.getByRole('button', { name: /^Harborview Pharmacy/ }).click()
  await page.getByRole('button', { name: 'Make My Current Pharmacy' }).click()
  await page.getByRole('button', { name: 'I Understand' }).click()
  await page.getByText('Current Pharmacy', { exact: true }).waitFor()
  await page.getByRole('button', { name: 'Back to Search Results' }).click()
  await page.getByText(/miles from your ZIP code/).first().waitFor()
  // Exact, since 'Back' would otherwise also match 'Back to Search Results'.
  await page.getByRole('button', { name: 'Back', exact: true }).click()

  await app.platform.answers({ key: 'pharmacies.favorite', status: 500, times: 1 })
  const remove = async () => {
    await page.getByRole('button', { name: 'Remove' }).first().focus()
    await page.keyboard.press('Enter')
  }
  await remove()
  await page.getByText('An error occurred while changing the favorite status of Elm Street Pharmacy').waitFor()
  // Takes the first row again, which is the same pharmacy only if the failed attempt has left it
  // in the list.
  await remove()
  await page.getByRole('button', { name: /^Elm Street Pharmacy/ }).waitFor({ state: 'detached' })
  expect(await page.locator('.list .row__title').allInnerTexts()).toEqual(['Five Points Pharmacy', 'Harborview Pharmacy'])
})

test('a pin on the map leads to its pharmacy: by its row beside the map, by a card on the phone', async () => {
  const path = '/medic-pharmacies/pharmacies/?showMap=true&isSearch=true'
  // Sends the event straight to the pin, without Playwright's checks that it is visible, still and
  // uncovered, which a pin on a map may not pass.
  const press = (page: Page) => page.getByRole('region', { name: 'Map' }).getByRole('button', { name: 'Eastwood Pharmacy' }).dispatchEvent('click')
  const wide = await open(path)
  await press(wide)
  // The marked row must have moved up into the window: with a height of 800, a top of 1200 keeps
  // the test waiting and 300 ends the wait.
  await wide.waitForFunction(() => document.querySelector('.row[aria-current="true"]')!.getBoundingClientRect().top < innerHeight)

  const phone = await open(path, PHONE)
  await press(phone)
  await phone.getByText(/Distance:/).click()
  await phone.getByRole('button', { name: 'Make My Current Pharmacy' }).waitFor()
})

// The first entry just fills the %s of the title, which is why the test ignores it. The key
// decides which search fails.
test.each([
  ['pharmacies', '/medic-pharmacies/pharmacies/?showMap=true&isSearch=true', 'pharmacies_search'],
  ['providers', '/find-a-doctor/?viewFilter=map-view', 'doctor_search_by_text'],
])('on the phone\'s map of %s, too, members read that their search has failed', async (_, path, key) => {
  await app.platform.answers({ key, status: 500, times: 1 })
  const page = await open(path, PHONE)
  await page.getByText('An error occurred while fetching results.').waitFor()
  await page.getByRole('button', { name: 'Try Again' }).click()
  await page.getByRole('region', { name: 'Map' }).waitFor()
})
