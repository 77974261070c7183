/*
 * Takes members through finding, saving, adding and editing providers, and through ordering care
 * by symptom, by video or in a certain state. Each test opens a page, signs in and lets `goTo`
 * change the route within the running app. Answers of the platform are prepared before the request
 * that should meet them, and `times` limits for how many requests they hold. Many steps go away
 * from a page and come back, to check that searches, forms and maps keep what the member entered.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, PHONE, signIn, useApp } from './app'

const app = useApp()
async function goTo(page: Page, route: string) {
  // Sign-in ends on the dashboard. A route set before that could be replaced by this last
  // navigation.
  await page.waitForURL('**/dashboard/**')
  await page.evaluate((hash) => { location.hash = hash }, route)
}

test('a member finds a doctor by speciality and filter, changes the favorites, and comes back to the same search', async () => {
  const page = await app.open('/', PHONE, { isMobile: true, hasTouch: true })
  await signIn(page)
  await goTo(page, '/find-a-doctor/')
  await page.getByText('62 results found').waitFor()

  await page.getByRole('combobox', { name: 'Doctor Name, Specialty, Facility' }).fill('derm')
  await page.getByRole('option', { name: 'Dermatology', exact: true }).click()
  await page.getByRole('heading', { name: 'Nolan Brandt' }).waitFor()
  await page.getByRole('button', { name: 'Filters' }).click()
  await page.getByRole('button', { name: /^Gender/ }).click()
  await page.getByText('Female', { exact: true }).click()
  await page.getByRole('button', { name: 'Apply Filters' }).click()
  // Waiting for this doctor to vanish shows that the filter has taken effect; the results before
  // it would still contain him.
  await page.getByRole('heading', { name: 'Nolan Brandt' }).waitFor({ state: 'detached' })

  // A locator is looked up again at each use, so the same one serves for the list before and after
  // the visit to the profile.
  const falk = page.getByRole('heading', { name: /Ines Falk/ })
  await falk.getByRole('img', { name: 'Favorite' }).waitFor()
  await page.getByRole('button', { name: /Ines Falk/ }).click()
  await page.getByRole('button', { name: 'Got It' }).click()
  // The URL of a doctor's profile doesn't contain the member's location.
  expect(page.url()).toMatch(/doctor\/23(?!.*33\.5112)/)
  await page.getByRole('switch', { name: 'Save to favorites' }).click()
  await page.getByRole('switch', { name: 'Save to favorites', checked: false }).waitFor()
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  // `count` doesn't wait, so the list has to be back before the checks for missing things below
  // mean anything.
  await page.getByRole('heading', { name: 'Odile Tran' }).waitFor()
  expect(await falk.getByRole('img', { name: 'Favorite' }).count()).toBe(0)
  expect(await page.getByRole('combobox').first().inputValue()).toBe('Dermatology')
  expect(await page.getByRole('heading', { name: 'Nolan Brandt' }).count()).toBe(0)

  // Typed text that wasn't submitted counts once filters are applied.
  await page.getByRole('button', { name: 'Clear' }).click()
  await page.getByRole('combobox').first().fill('tran')
  await page.getByRole('button', { name: 'Filters' }).click()
  // The text was never submitted with Enter or an option, so only the filters can have passed it
  // on to the search.
  await page.getByRole('button', { name: 'Apply Filters' }).click()
  await page.getByText('1 results found').waitFor()
})

test('a doctor whom nobody knows is added by hand, removed and restored', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  // Keeps the geocoder waiting until the test calls `lookUp`. That way its answer surely arrives
  // after the city was typed.
  let lookUp!: () => void
  const isAsked = new Promise<void>((asked) => { lookUp = asked })
  await page.route(/geocoder/, async (route) => {
    await isAsked
    await route.continue()
  })
  await goTo(page, '/add-doctor-facility/?doctorsOnly=true')
  await page.getByLabel(/^First Name/).fill('Odo')
  await page.getByLabel(/^Last Name/).fill('Zander')
  await page.getByLabel(/^Zip Code/).fill('35205')
  // A member who goes back during the search for similar doctors isn't led on to the form.
  await app.platform.answers({ key: 'doctor_search_by_text', status: 200, delay: 1_000, times: 1, body: { count: 0, results: [] } })
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByRole('heading', { name: 'Add a Doctor' }).waitFor()
  await page.goBack()
  // The prepared answer takes one second, so waiting for one and a half covers it. Running into
  // the timeout is the success here, as the form must not open.
  await expect(page.waitForURL('**/doctor/add/**', { timeout: 1_500 })).rejects.toThrow()
  // The delayed answer was used up by the first try, so this search gets the platform's usual one.
  await page.getByRole('button', { name: 'Next' }).click()

  // Without similar doctors, the form opens. A late answer of the geocoder doesn't replace a typed city.
  await page.getByLabel(/^City/).fill('Homewood')
  lookUp()
  await page.getByLabel(/^Practice Name/).fill('Zander Clinic')
  await page.getByRole('button', { name: /^Specialty/ }).click()
  // On the list of specialties, leaving for another page than the form asks first.
  await page.getByRole('button', { name: 'Cardiology' }).first().waitFor()
  await page.getByRole('link', { name: /^View your notifications/ }).click()
  // "Cancel" stays on the list of specialties, where the choice can then be made.
  await page.getByRole('dialog', { name: 'Wait!' }).getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Cardiology' }).first().click()
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByLabel(/^Address Line 1/).fill('1 Elm Street')
  await page.getByLabel(/^Phone Number/).fill('2025550100')
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByText('This phone number belongs to another provider.').waitFor()
  // The city has to survive both the late answer of the geocoder and the refused phone number.
  expect(await page.getByLabel(/^City/).inputValue()).toBe('Homewood')
  await page.getByLabel(/^Phone Number/).fill('2025550177')
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByRole('button', { name: 'View Profile' }).click()

  await page.getByRole('button', { name: 'Got It' }).click()

  // Leaving the specialties before they have loaded keeps the chosen ones.
  await page.route(/doctors\/specialities/, () => {})
  // The handler above neither continues nor answers the request, so the specialties never finish
  // loading. The reload makes the app start without any that it loaded before.
  await page.reload()
  await page.getByRole('button', { name: 'Edit provider profile' }).click()
  await page.getByRole('button', { name: /^Specialty/ }).click()
  // Going back with nothing loaded must not be taken for an empty choice; the saved profile below
  // still has to show the specialty.
  await page.getByRole('button', { name: 'Back to Edit Doctor' }).click()
  await page.getByRole('button', { name: 'Save Changes' }).click()
  await page.getByRole('button', { name: 'Edit provider profile' }).waitFor()
  await page.getByText('Cardiology').first().waitFor()
  // The profile is in the history only once, so one Back leads to the page before it.
  await page.goBack()
  await page.getByRole('heading', { name: 'Find a Provider' }).waitFor()
  await page.goForward()

  await page.getByRole('button', { name: 'Delete provider' }).click()
  await page.getByRole('button', { name: 'Yes, I\'m Sure' }).click()
  // The removal can be undone, and the profile has to come back under the name that was entered by
  // hand.
  await page.getByRole('button', { name: 'UNDO' }).click()
  await page.getByRole('heading', { name: 'Odo Zander' }).waitFor()
})

test('a quiz gets the doctor whom the member picks for it', async () => {
  const page = await app.open('/', PHONE)
  await signIn(page)
  await goTo(page, '/quiz/diabetes-management-survey/')
  await page.getByText('Yes', { exact: true }).click()
  // Picking another doctor leaves the quiz for the search, so the "Yes" given before has to be
  // kept until the return.
  await page.getByRole('button', { name: 'Other Doctor' }).click()
  // Answers given elsewhere meanwhile don't replace the ones on this page.
  await page.evaluate(() => window.Orvia.services.hraService.submitSurvey('diabetes_management_survey', { 3601: false }))
  // The line above submits the opposite answer, `false`, for the same survey while the search is
  // open. The "Yes" on the page must win.
  await page.getByRole('button', { name: /Katrin Lowe/ }).click()
  await page.getByRole('button', { name: 'Got It' }).click()
  await page.getByRole('button', { name: 'Select provider' }).click()
  await page.getByRole('radio', { name: 'Dr. Katrin Lowe', checked: true }).waitFor()
  await page.getByRole('radio', { name: 'Yes', checked: true }).waitFor()
  // A doctor chosen instead of the picked one stays chosen after a reload.
  await page.getByText('Dr. Lena Ortiz').click()
  // The pick from the search must not be applied a second time when the page loads again, or it
  // would replace the newer choice.
  await page.reload()
  await page.getByRole('radio', { name: 'Dr. Lena Ortiz', checked: true }).waitFor()
})

test('a search that fails says so and can be tried again', async () => {
  // Prepared before sign-in, so that the first search is the one that fails and the retry gets the
  // usual answer.
  await app.platform.answers({ key: 'doctor_search_by_text', status: 400, times: 1 })
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await goTo(page, '/find-a-doctor/')
  await page.getByRole('alert').getByRole('button', { name: 'Try Again' }).click()
  await page.getByText('62 results found').waitFor()
})

test('a search without an address asks for one, and leads nobody away from the page they open instead', async () => {
  const page = await app.open('/', PHONE)
  // Without features from the client there is no default place for the search. The member has no
  // address either, so the app has to ask.
  await app.platform.answers({ key: 'client_features', status: 200, times: 9, body: {} })
  await signIn(page, 'gus')
  await goTo(page, '/find-a-doctor/')
  const question = page.getByRole('dialog', { name: 'Address not found' })
  await question.waitFor()
  await page.evaluate(() => { location.hash = '/calendar/' })
  await page.getByRole('heading', { name: 'Calendar', level: 1 }).waitFor()
  // The question belongs to the search and has to go with it; left open, it would cover the
  // calendar.
  await question.waitFor({ state: 'detached' })
  // Nothing may lead on to the dashboard afterwards, so the timeout is the expected result.
  await expect(page.waitForURL('**/dashboard/**', { timeout: 1_000 })).rejects.toThrow()
  // The list of the member's own providers needs no place, so the "Filters" button shows no count.
  await page.evaluate(() => { location.hash = '/doctors/' })
  await page.getByRole('button', { name: 'Filters', exact: true }).waitFor()
})

test('who has no address searches around the place that the client names, and around themselves once they allow it', async () => {
  const page = await app.open('/', PHONE)
  // The client's place is a zip code with a distance of its own. The results have to name 35203 as
  // the point from which they are measured.
  const default_search_location = { enable_zipcode: true, distance: 30, arguments: { zipcode: '35203' } }
  await app.platform.answers({ key: 'client_features', status: 200, times: 9, body: { provider_search: { default_search_location } } })
  await signIn(page, 'gus')
  await goTo(page, '/find-a-doctor/')
  await page.getByText(/from 35203/).first().waitFor()
  // The client's distance is among the choices.
  await page.getByRole('button', { name: 'Filters' }).click()
  await page.getByRole('button', { name: /^Distance/ }).click()
  // "Apply" can only be pressed here if the distance of 30 is a valid choice in the filter.
  await page.getByRole('button', { name: 'Apply', exact: true }).click()
  await page.getByRole('button', { name: 'Close' }).click()

  // The position is set before the permission is granted, so it is there as soon as the app may
  // ask for it. The open list then has to search again without a click.
  await page.context().setGeolocation({ latitude: 33.5, longitude: -86.8 })
  await page.context().grantPermissions(['geolocation'])
  await page.getByText(/from your current location/).first().waitFor()
})

test('somebody who is ill finds care for a relative by need, by symptom and by video, and comes back each time', async () => {
  const page = await app.open('/', PHONE, { isMobile: true, hasTouch: true })
  await signIn(page)
  await goTo(page, '/find-care-search/')
  await page.getByRole('combobox').fill('cardio')
  await page.getByRole('option', { name: 'Cardiology' }).click()
  await page.getByRole('button', { name: /^Who is this visit for/ }).click()
  await page.getByText('Someone Else').click()
  const findCare = page.getByRole('main').getByRole('button', { name: 'Find Care' })
  // For somebody else the date of birth is required, and the search stays closed until it is
  // filled in.
  expect(await findCare.isDisabled()).toBe(true)
  await page.getByLabel(/^Patient date of birth/).fill('04/05/2019')
  await findCare.click()
  await page.getByText('6 results found').waitFor()
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  // The form still has the person of the last search.
  await page.getByRole('button', { name: 'Specialty Care' }).waitFor()
  expect(await page.getByLabel(/^Patient date of birth/).inputValue()).toBe('04/05/2019')

  await page.evaluate(() => { location.hash = '/find-care/symptom-checker/' })
  // Opens the list of conditions, ticks the given ones in its dialog and applies them.
  const choose = async (...names: string[]) => {
    await page.getByRole('button', { name: /^Search health conditions/ }).click()
    for (const name of names) await page.getByRole('dialog').getByText(name).click()
    await page.getByRole('button', { name: 'Apply' }).click()
  }
  await choose('Loss of taste')
  await page.getByRole('link', { name: 'Call 911' }).waitFor()
  // While this symptom is chosen the page points to the emergency number. It is removed so that
  // the ordinary ways to care can be followed.
  await page.getByRole('button', { name: 'Remove Loss of taste' }).click()
  await page.getByRole('button', { name: 'Urgent Care' }).click()
  await page.getByText('6 results found').waitFor()

  // "Back" skips the page that redirects.
  await page.evaluate(() => { location.hash = '/talk-to-doctor/redirect/' })
  await page.getByRole('heading', { name: 'Care Telemedicine' }).waitFor()
  await page.goBack()
  await page.getByText('6 results found').waitFor()

  // Opens the page about a provider directly by id, to check that its button leads to the medical
  // records.
  await page.evaluate(() => { location.hash = '/nice-work/?providerId=27' })
  await page.getByRole('button', { name: 'Get My Records' }).click()
  await page.getByRole('heading', { name: 'Medical Records', exact: true }).waitFor()
})

/** A photo as phones take it: 40 x 20 pixels, with an Exif note to turn it. */
async function lyingPhoto(page: Page) {
  const drawn = await page.evaluate(() => Object.assign(document.createElement('canvas'), { width: 40, height: 20 }).toDataURL('image/jpeg'))
  // A data URL has the encoded bytes after its comma.
  const bytes = Buffer.from(drawn.split(',')[1]!, 'base64')
  const note = Buffer.from('ffe100224578696600004d4d002a00000008000101120003000000010006000000000000', 'hex')
  // A JPEG begins with a marker of two bytes, and the note has to come right after it. So the
  // picture is cut there and the note put in between.
  return Buffer.concat([bytes.subarray(0, 2), note, bytes.subarray(2)])
}
/**
 * Lets the browser decode the photo and tell its size. Browsers follow an Exif note when they do
 * so, which is why the test checks separately that the received photo has none.
 */
const sizeOf = (page: Page, photo: Buffer) => page.evaluate(async (source) => {
  const picture = Object.assign(new Image(), { src: source })
  await picture.decode()
  return [picture.naturalWidth, picture.naturalHeight]
}, `data:image/jpeg;base64,${photo.toString('base64')}`)

test('a consultation is ordered once: after it every way leads out', async () => {
  const page = await app.open('/', PHONE, { isMobile: true, hasTouch: true })
  await signIn(page)
  // A link may give a pharmacy any name: the app goes by its id.
  await goTo(page, `/talk-to-doctor/?data=${encodeURIComponent(encodeURIComponent('{"pharmacy":{"id":520,"name":"Elm Street Pharmacy"}}'))}`)
  await page.getByText('Ivy Pharmacy').waitFor()
  // Opens the field with this label and takes the first option, whichever it is.
  const choose = async (label: RegExp) => {
    await page.getByLabel(label).click()
    await page.getByRole('option').first().click()
  }
  await choose(/^Who is this/)
  await choose(/^Your pharmacy/)
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByRole('heading', { name: 'Add photos' }).waitFor()
  const photo = await lyingPhoto(page)
  // Three files that all claim to be JPEGs: a real photo, plain text, and one that only starts
  // like HEIC. Two of them are expected to be sent, and the text is what the message is about.
  await page.locator('input[type=file]').setInputFiles([
    { name: 'skin.jpg', mimeType: 'image/jpeg', buffer: photo }, { name: 'letter.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('Dear doctor') },
    // Chromium can't draw HEIC photos.
    { name: 'iphone.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('\0\0\0\x18ftypheic') },
  ])
  await page.getByText('Please upload a valid image file').waitFor()
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByRole('checkbox').first().waitFor()
  // The body holds one address for each uploaded photo, so its values can be counted and fetched.
  const sent = Object.values((await app.platform.requests('teladoc_upload_images'))[0]!.body) as string[]
  const received = Buffer.from(await (await fetch(app.address + sent[0])).arrayBuffer())
  // The search runs over the raw bytes: the photo that was chosen has the note, the one that
  // arrived has not.
  expect([photo, received].map((one) => one.includes('Exif'))).toEqual([true, false])
  // A photo of 40 x 20 arrives as 20 x 40. As the note is gone, the pixels themselves must have
  // been turned.
  expect([sent.length, await sizeOf(page, received)]).toEqual([2, [20, 40]])
  // All the terms are ticked before the request is submitted.
  for (const term of await page.getByRole('checkbox').all()) await term.check()

  // After a timeout the request may have worked, as the app says.
  await app.platform.answers({ key: 'teladoc_request_consultation', status: 504, times: 1 })
  await page.getByRole('button', { name: 'Submit Request' }).click()
  await page.getByText('The connection was lost, so a doctor may still call you.').waitFor()
  await page.keyboard.press('Escape')
  // Within half a second, the app takes a second click for a double tap.
  await page.waitForTimeout(500)
  await page.getByRole('button', { name: 'Submit Request' }).click()
  await page.getByText('Thank You. You\'re all set!').waitFor()
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  // After the order, "Back" leads to the providers and not into the finished form, from which it
  // could be sent again.
  await page.getByRole('heading', { name: 'My Providers' }).waitFor()
})

test('members who look at the list find the map as they left it', async () => {
  const page = await app.open('/', PHONE)
  await signIn(page)
  await goTo(page, '/find-a-doctor/')
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const pin = page.getByRole('region', { name: 'Map' }).getByRole('button', { name: /Lena Ortiz/ })
  await press('Map')
  // The style of a pin holds its place on the map, so it changes with the zoom and can stand for
  // the whole view.
  const first = await pin.getAttribute('style')
  await press('Zoom in')
  // The map may take a moment to zoom, so the new place is polled before it is kept for the
  // comparison.
  await expect.poll(() => pin.getAttribute('style')).not.toBe(first)
  const nearer = await pin.getAttribute('style')
  await press('List')
  await press('Map')
  // A trial doesn't click, but waits until the pin is visible and has stopped moving. Read
  // earlier, the style could come from the middle of a movement.
  await pin.click({ trial: true })
  expect(await pin.getAttribute('style')).toBe(nearer)
})

test('a facility tells who practises there', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  // The place of the search is part of the address, so it can be handed on from the facility to
  // the doctor.
  await goTo(page, '/facility/43/?searchPositionLatitude=34.0901&searchPositionLongitude=-118.4065')
  await page.getByRole('button', { name: /Abel Norwood/ }).click()
  await page.getByRole('heading', { name: /Abel Norwood/ }).waitFor()
  // The doctor's distance is measured from the same place as the facility's.
  await page.getByText('1816 miles from your search location').waitFor()
})

test('Find Care Now searches in the state that was chosen, for somebody who pays alone', async () => {
  const page = await app.open('/', DESKTOP)
  await signIn(page)
  await goTo(page, '/find-care-now/')
  const choose = async (label: RegExp, option: string) => {
    await page.getByLabel(label).click()
    await page.getByRole('option', { name: option }).click()
  }
  await choose(/^Location/, 'City and State')
  await page.getByLabel(/^City/).fill('Birmingham')
  // The city has the name of one in another state. Finding nothing shows that the chosen state
  // counts and not only the city.
  await choose(/^State/, 'California')
  await page.getByRole('button', { name: /^Insurance/ }).click()
  await page.getByRole('button', { name: 'I\'ll self pay or file a claim' }).click()
  await page.getByRole('main').getByRole('button', { name: 'Find Care' }).click()
  await page.getByText('No results were found based on your search criteria.').waitFor()
  await page.getByRole('button', { name: 'Filters' }).click()
  // Paying alone has to arrive in the search as a filter that can be removed, together with the
  // place.
  await page.getByRole('button', { name: 'Remove I\'ll self pay or file a claim' }).waitFor()
  await page.getByText('Birmingham, California').waitFor()
})

test('whom only the platform finds can be booked from the list, as all others can', async () => {
  const page = await app.open('/', DESKTOP)
  // The flag is stored before sign-in, so the app finds it when the search starts.
  await page.evaluate(() => localStorage.setItem('flag:useProviderSearchService', 'true'))
  await signIn(page)
  // The filters are JSON, encoded twice, as the app's addresses carry them.
  const virtual = encodeURIComponent(encodeURIComponent(JSON.stringify({ search: 'Sloan', in_person_or_virtual: [2] })))
  await goTo(page, `/find-a-doctor/?providerData=${virtual}`)
  await page.getByRole('article').getByRole('button', { name: 'Book appointment' }).waitFor()
  // With `doctorsOnly`, the search finds no facilities.
  const facilities = encodeURIComponent(encodeURIComponent(JSON.stringify({ search: 'Homewood' })))
  await page.goto(`${app.address}/#/find-a-doctor/?doctorsOnly=true&providerData=${facilities}`)
  await page.getByText('No results were found based on your search criteria.').waitFor()
})

test('a provider whom only the second search knows shows no switch or question that needs the platform’s record', async () => {
  const page = await app.open('/', DESKTOP)
  // Both flags are needed here: one for the search and one for the details on the profile.
  await page.evaluate(() => { for (const flag of ['useProviderSearchService', 'providerSearchServiceDetails']) localStorage.setItem(`flag:${flag}`, 'true') })
  await signIn(page)
  // The platform fails once for the doctor's record, so the profile has to get by with what the
  // second search knows.
  await app.platform.answers({ key: 'doctor.base', status: 500, times: 1 })
  await goTo(page, '/doctor/1204550022/?useNpi=true')
  await page.getByRole('heading', { name: 'Accepted Insurance (3)' }).waitFor()
  // The heading above is awaited first, because `count` would also be 0 on a page that is still
  // loading. Neither the question about coverage nor the switch may show.
  expect(await page.getByRole('button', { name: 'Check Your Coverage' }).or(page.getByRole('switch')).count()).toBe(0)
  // The prepared failure is used up, so after the reload the record arrives and the question
  // appears.
  await page.reload()
  await page.getByRole('button', { name: 'Check Your Coverage' }).waitFor()
  // Links name a facility by its code alone.
  await page.goto(`${app.address}/#/facility/BHM38/`)
  await page.getByRole('heading', { name: 'Bayside Urgent Care, Southside' }).first().waitFor()
})
