/*
 * Browser tests of appointments and calendar events, which sign in through openAs and then work in
 * dialogs and lists. Bookings go through the same stages: questions, a time, a confirmation and
 * the pre-visit form. Some time slots are refused by the platform, so the tests pick them by
 * position to bring about a refusal or avoid it. What was sent is read from the recorded requests
 * at the end, where their number shows that nothing was booked or asked more often than intended.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()
/**
 * Exact and without taking the first match, so a name that two buttons share makes the click fail.
 * Such buttons are looked up within their dialog or region instead.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

async function openAs(route: string, name = 'ada') {
  const page = await app.open()
  await signIn(page, name)
  await page.waitForURL(/#\/dashboard\//)
  // Set after the dashboard has appeared, since signing in changes the address by itself. The
  // function doesn't wait for the new route.
  await page.evaluate((hash) => { location.hash = hash }, route)
  return page
}

test('an appointment moves to another time, even when the first one is taken, and is canceled with a reason', async () => {
  const page = await openAs('/appointments/details/403/')
  await press(page, 'Reschedule appointment')
  // The first slot is refused when the change is confirmed, and the dialog offers "Choose another
  // time". The test chooses it twice, with a change of the city in between.
  await page.locator('.slots .chip').first().click()
  await press(page, 'Update appointment')
  await press(page, 'Looks good')
  await press(page, 'Choose another time')
  await page.locator('.slots .chip').first().click()
  await press(page, 'Update appointment')
  await press(page, 'Edit information')
  await page.getByLabel(/^City/).fill('Tuscaloosa')
  await press(page, 'Update information')
  await press(page, 'Choose another time')
  // Positions count from 0, so this is the third slot, which the platform accepts.
  await page.locator('.slots .chip').nth(2).click()
  await press(page, 'Update appointment')
  // The city that was changed before the refusal is still there.
  await page.getByText(/Tuscaloosa/).waitFor()
  await press(page, 'Looks good')
  await press(page, 'Got it')

  await press(page, 'Cancel appointment')
  await page.getByRole('button', { name: /Selection/ }).click()
  await press(page, 'I am feeling better')
  // The page behind has a button of the same name, the one that opened this dialog, so the search
  // is limited to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel appointment' }).click()
  await press(page, 'Done')
  await page.getByText('Canceled', { exact: true }).waitFor()
  // A canceled appointment offers no new time. The word "Canceled" has been waited for, so the
  // zero isn't that of a page still loading.
  expect(await page.getByRole('button', { name: 'Reschedule appointment' }).count()).toBe(0)
})

test('a visit is booked by its questions, time and patient, and the form before it is filled in', async () => {
  const page = await openAs('/appointments/upcoming/')
  await page.getByText('Annual Physical').waitFor()
  // Opens the dialog through the app's own service, without a search for a provider. This needs a
  // page that is ready, hence the wait above. Provider 22 returns as the physician in the booking.
  await page.evaluate(() => {
    window.Orvia.services.modalService.open({
      templateUrl: 'modules/find_care/modals/schedule_appointment/schedule_appointment_modal',
      controller: 'scheduleAppointmentsStepsModalCtrl', resolve: { providerData: { id: 22 } },
    })
  })
  const dialog = page.getByRole('dialog')
  await dialog.getByText('No', { exact: true }).click()
  await dialog.getByText('Myself').click()
  // A place that only takes bookings by phone doesn't stay chosen.
  const place = dialog.getByLabel(/Practice location/)
  // The first place is refused with a message, and after Escape the field must no longer show it.
  // The second one can be booked, so the loop ends before waiting for a message.
  for (const name of ['Lakeview Medical Center', 'Bayside Heart Center']) {
    await place.click()
    await page.getByRole('option', { name }).click()
    if (name.startsWith('Bayside')) break
    await page.getByText(/can’t book this appointment online/).waitFor()
    await page.keyboard.press('Escape')
    await expect.poll(() => place.innerText()).not.toContain(name)
  }
  await dialog.getByRole('group', { name: /last three years/ }).getByText('Yes').click()
  await dialog.getByLabel(/Selection/).click()
  await page.getByRole('option', { name: 'Check-up' }).click()
  await dialog.getByLabel(/Your answer/).fill('99')
  // Leaving the field makes the app judge the 99. The next question, the date of birth, must not
  // appear for an answer above 60.
  await dialog.getByLabel(/Your answer/).press('Tab')
  await dialog.getByText('Input should be smaller than or equal to 60').waitFor()
  expect(await dialog.getByLabel(/Date of Birth/).count()).toBe(0)
  await dialog.getByLabel(/Your answer/).fill('')
  // Half a number isn't sent, however slowly it is typed.
  await dialog.getByLabel(/Your answer/).pressSequentially('30', { delay: 1_000 })
  await page.keyboard.press('Enter')
  // The next question takes the focus by itself. The keyboard input further down depends on it, as
  // it goes to whichever field has the focus.
  await expect.poll(() => dialog.getByLabel(/Date of Birth/).evaluate((field) => field === document.activeElement)).toBe(true)
  const asked = await app.platform.requests('appointments.appointmentProtocol')
  // Four requests: the opening one without an answer, then one for each accepted answer. A refused
  // 99 or a lone 3, sent during the second between two keys, would show up here.
  expect(asked.map(({ body }) => (body.current_protocol as { answer?: unknown }).answer)).toEqual([undefined, 'True', 'Check-up', '30'])
  // Digits alone are enough; the field puts in the separators.
  await page.keyboard.type('05141984')
  await press(page, 'Continue')
  await dialog.getByRole('button', { name: /Reason for visit/ }).waitFor()
  // Back from the choice of a time leads to the questions, which are still answered, so Continue
  // works at once.
  await page.goBack()
  await press(page, 'Continue')
  await dialog.getByRole('button', { name: /Reason for visit/ }).click()
  await press(page, 'Annual Physical')
  await dialog.getByLabel(/40 characters/).fill('My knee')
  await page.locator('.slots .chip').nth(1).click()
  await press(page, 'Continue')
  await press(page, 'Confirm')

  await dialog.getByRole('button', { name: /Complete pre-visit form/ }).click()
  await dialog.getByText('No', { exact: true }).click()
  await press(page, 'Add a photo of insurance card')
  await dialog.getByRole('button', { name: 'Orvia Choice PPO' }).click()
  // The picture shows that the card has been taken over; without it the next step could start on
  // an empty card.
  await dialog.getByAltText('Front of the card').waitFor()
  // A card keeps its type when something else is changed.
  await press(page, 'View and edit primary insurance card')
  await press(page, 'Update')
  await dialog.getByLabel('Country of origin').waitFor()
  // A type lost during the update would be reported here as a required field. The form is waited
  // for first, because count() doesn't wait.
  expect(await dialog.getByText('This is required.').count()).toBe(0)
  for (const [list, choice] of [['Country of origin', 'United States'], ['Marital status', 'Married'], ['Employment status', 'Retired']] as const) {
    await dialog.getByLabel(list).click()
    await page.getByRole('option', { name: choice }).click()
  }
  await press(page, 'Save responses')
  // The refusal arrives only after "Looks good", when the booking itself has been made. It leads
  // back to the form, where the same responses can be saved again.
  await app.platform.answers({
    key: 'appointments.registerAppointmentMember', method: 'PUT', status: 400, times: 1, body: { marital_status: ['It is unknown here.'] },
  })
  await press(page, 'Looks good')
  await dialog.getByText('It is unknown here.').waitFor()
  await press(page, 'Save responses')
  await press(page, 'Looks good')
  await page.getByRole('button', { name: 'Edit pre-visit form' }).waitFor()
  const [booked] = await app.platform.requests('appointments.scheduleAppointment')
  expect(booked!.body).toMatchObject({ physician: 22, practice_location: 34, visit_reason_text: 'Annual Physical', appointment_modality: 'in_person' })
  const registered = await app.platform.requests('appointments.registerAppointmentMember')
  // The last request is the accepted one; the refused one before it is recorded as well. The card
  // is sent by its number, not as a picture.
  expect(registered.at(-1)!.body).toMatchObject({
    interpreter: 'N', relation_to_guarantor: 'SE', documents: [{ document_type: 'insurance_card', member_card_id: 1 }],
  })
})

test('a spot at urgent care is reserved with the details on file, and never twice', async () => {
  const page = await openAs('/appointments/upcoming/')
  await page.getByText('Annual Physical').waitFor()
  // The place is given by its code and not by a provider. BHM38 is found again as facility_id in
  // the booking.
  await page.evaluate(() => {
    window.Orvia.services.modalService.open({
      templateUrl: 'modules/find_care/modals/urgent_care/schedule_urgent_care_appointment_modal',
      controller: 'scheduleUrgentCareAppointmentModalCtrl',
      resolve: { practiceLocationData: { facilityName: 'Bayside Urgent Care, Southside', facilityCode: 'BHM38' } },
    })
  })
  const dialog = page.getByRole('dialog')
  await dialog.getByText('No', { exact: true }).click()
  await dialog.getByText('Myself').click()
  await dialog.getByLabel(/Selection/).click()
  await page.getByRole('option', { name: 'Check-up' }).click()
  await press(page, 'Continue')
  await dialog.getByRole('button', { name: /Reason for visit/ }).click()
  await press(page, 'Injury')
  await page.locator('.slots .chip').first().click()
  await press(page, 'Continue')
  await press(page, 'Confirm')
  // The first slot is taken, so this Confirm was refused; the third slot is chosen next.
  await press(page, 'Choose another time')
  await page.locator('.slots .chip').nth(2).click()
  await press(page, 'Continue')

  // Changes that aren't confirmed are dropped.
  await press(page, 'Edit information')
  await dialog.getByLabel(/^City/).fill('Tuscaloosa')
  await dialog.getByRole('button', { name: 'Back' }).click()
  await press(page, 'Confirm')
  await press(page, 'Complete info')
  await dialog.getByRole('heading', { name: 'Pre-visit Form' }).waitFor()
  const bookings = await app.platform.requests('appointments.scheduleAppointment')
  // One booking for the refused slot and one for the accepted slot. Going on with "Complete info"
  // opens the pre-visit form and must not book a third time.
  expect(bookings).toHaveLength(2)
  // Birmingham is the city on file. Tuscaloosa was typed but left with Back, so it must not be
  // sent.
  expect(bookings[1]!.body).toMatchObject({ city: 'Birmingham', facility_id: 'BHM38', is_booking_for_someone_else: false })
})

test('a weekly event is added, changed as a whole, marked and deleted', async () => {
  const page = await openAs('/calendar/event/add/')
  await page.getByLabel(/^Title/).fill('Yoga')
  // Opens a list by its label and takes an option. The options are looked up in the whole page and
  // not inside the field.
  const choose = async (field: RegExp, option: string) => {
    await page.getByLabel(field).click()
    await page.getByRole('option', { name: option }).click()
  }
  await choose(/^Select Category/, 'Exercise')
  await page.getByLabel('Repeat', { exact: true }).check()
  await choose(/^Repeats \*/, 'Weekly')
  // Limited to the main region, because the exact name alone could also match a button outside the
  // form.
  await page.getByRole('main').getByRole('button', { name: 'Add Event' }).click()

  await press(page, 'Edit')
  await page.getByLabel(/^Location/).fill('Linden Park')
  await press(page, 'Save Changes')
  // Changing one event of a series asks how far the change should reach; the answer here is the
  // whole series.
  await page.getByText('Edit all events').click()
  await press(page, 'Submit')
  await page.getByText('Linden Park').waitFor()
  await page.evaluate(() => { location.hash = '/calendar/events/' })
  const search = page.getByRole('searchbox')
  await search.fill('yoga')
  await search.press('Enter')
  // A weekly event has several entries in the list, and the first one is used.
  const yoga = page.getByRole('listitem').filter({ hasText: 'Yoga' }).first()
  // Pressed with the keyboard on purpose of the check: Enter on the inner button must mark the
  // event and leave the list open. The picture of the same name then takes the button's place.
  await yoga.getByRole('button', { name: 'Attended', exact: true }).press('Enter')
  await yoga.getByRole('img', { name: 'Attended' }).waitFor()
  await page.getByRole('button', { name: /Yoga/ }).first().click()
  await page.waitForURL(/event-detail/)
  await page.getByText('Attended', { exact: true }).waitFor()
  await press(page, 'Delete')
  await press(page, 'Submit')
  await page.getByText('Event deleted').waitFor()
  await page.getByText('No Events Found.').waitFor()
  // Deleting leads back to the list with its search intact, so the empty result refers to "yoga"
  // and not to the whole calendar.
  expect(await search.inputValue()).toBe('yoga')
  // "Back" leads from the list to the page of the deleted event.
  await page.goBack()
  await page.getByText('This event could not be found.').waitFor()
  await page.goForward()

  // A series can be changed even if it began before the first day on which events can be added.
  await search.fill('refill')
  await search.press('Enter')
  await page.getByRole('button', { name: /Refill/ }).first().click()
  await press(page, 'Edit')
  await page.getByLabel(/^Start Time/).fill('11:00 AM')
  await press(page, 'Save Changes')
  // Both choices are offered for this series; the test waits for one and takes the other, so only
  // this occurrence moves to 11:00.
  await page.getByText('Edit all events').waitFor()
  await page.getByText('Edit only current event').click()
  await press(page, 'Submit')
  await page.getByText('11:00 am').waitFor()
  // "Back" skips the event's page at its old time.
  await page.goBack()
  // A single step back reaches the list, recognized by its search field.
  await search.waitFor()
})
