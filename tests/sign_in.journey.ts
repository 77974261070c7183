/*
 * Tries the ways into a session (password, second step, link, guest, handover by the
 * administration) and the ways out of it, such as signing out, an expired session or a long pause.
 * Most tests open a page, prepare platform answers where the usual ones don't do, act on the form
 * and wait for a route with `arriveAt`. They then count or compare the recorded requests, because
 * a login or code sent twice can't be seen on the screen. Where no button is at hand, they call
 * the app's own services through `window.Orvia`.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()

const route = (page: Page) => new URL(page.url()).hash
/**
 * The route is compared by its beginning, so `/login/` also accepts the ids and the query that
 * follow it.
 */
const arriveAt = (page: Page, path: string) => page.waitForURL((url) => url.hash.startsWith(`#${path}`))
/**
 * Without `exact` the name would also match "Continue to log in". It returns the locator, not a
 * click, so that callers can also double-click it or wait for it.
 */
const logIn = (page: Page) => page.getByRole('button', { name: 'Log in', exact: true })
const openForm = (page: Page) => page.getByRole('button', { name: 'Continue to log in' }).click()

test('a password leads to the screen that was wanted, and the e-mail is remembered without being shown', async () => {
  // Nobody is signed in yet, so the app leads to the start page and keeps the wanted screen as
  // `next=labs`.
  const page = await app.open('/health-id/labs/', DESKTOP)
  await arriveAt(page, '/?next=labs')
  await openForm(page)
  await page.getByText('Save email').click()
  await page.getByLabel(/^Email/).fill('Ada@sample.test')
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  await logIn(page).click()
  await arriveAt(page, '/health-id/labs/')

  await page.evaluate(() => window.Orvia.services.accountsService.logout())
  await arriveAt(page, '/')
  const email = page.getByLabel(/^Email/)
  // The address was typed with a capital letter and comes back in lower case, with its domain
  // hidden. The field is filled some time after the form appears, hence the poll.
  await expect.poll(() => email.inputValue()).toBe('ada@xxxxxxx')
  await page.getByLabel(/^Password/).fill('wrong')
  await logIn(page).click()
  await page.getByText('Username and password do not match').waitFor()
  // With the focus in it, the field doesn't show the remembered address. Being empty for that
  // reason must not count as missing input.
  await email.focus()
  expect(await page.getByText('This is required.').count()).toBe(0)
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  await logIn(page).click()
  await arriveAt(page, '/dashboard/')
  // Three logins were sent: the first sign-in, the wrong password and the right one. Skipping two
  // entries leaves the last, whose username has to be the full address and not the hidden form on
  // the screen.
  const [, , second] = await app.platform.requests('login')
  expect(second!.body.username).toBe('ada@sample.test')
  // The password leaves the browser as 128 hexadecimal digits, not as it was typed.
  expect(second!.body.password).toMatch(/^[0-9a-f]{128}$/)
})

describe('a member who is turned away', () => {
  test.each([
    ['nobody', 'Username and password do not match'],
    ['warn', 'Your account has been locked for a day. Please contact support.'],
    ['off', 'This account has been closed.'],
  ])('%s reads why, and can try again', async (name, text) => {
    const page = await app.open()
    await signIn(page, name)
    await page.getByText(text).waitFor()
    expect(await page.getByLabel(/^Email/).inputValue()).toBe(`${name}@sample.test`)
    await page.getByLabel(/^Password/).fill('another')
    // The reason belongs to the last attempt, so typing a new password has to remove it.
    expect(await page.getByText(text).count()).toBe(0)
  })

  test('nobody keeps reading why in the language before', async () => {
    const page = await app.open()
    await signIn(page, 'nobody')
    await page.getByText('Username and password do not match').waitFor()
    await page.getByLabel('Language').selectOption({ label: 'Español (Spanish)' })
    // The Spanish label shows that the language has changed. Counting before that would look at
    // the old page.
    await page.getByLabel('Idioma').waitFor()
    expect(await page.getByText('Username and password do not match').count()).toBe(0)
  })

  test.each([
    ['claim', '/email-unclaimed/'], ['client', '/already-registered/'], ['plan', '/plan-unapproved/'], ['fix', '/onboarding-complete/'],
  ])('%s is led to %s', async (name, path) => {
    const page = await app.open()
    await signIn(page, name)
    await arriveAt(page, path)
  })

  test('lock learns it from a dialog', async () => {
    const page = await app.open()
    await signIn(page, 'lock')
    await page.getByRole('dialog').getByRole('heading').waitFor()
  })
})

test('a double click signs in once, and nothing is sent while the form is wrong', async () => {
  const page = await app.open()
  await openForm(page)
  await page.getByLabel(/^Email/).fill('ada@sample.test')
  await logIn(page).click()
  // Waiting for the message first makes sure that the form has dealt with the click before the
  // requests are counted.
  await page.getByText('This is required.').waitFor()
  expect(await app.platform.requests('login')).toHaveLength(0)

  // The answer takes 500 ms, so the second click of the double click falls into the time when the
  // first login is still open.
  await app.platform.answers({ key: 'login', status: 200, delay: 500, times: 1 })
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  await logIn(page).dblclick()
  await arriveAt(page, '/dashboard/')
  expect(await app.platform.requests('login')).toHaveLength(1)
})

test('who is asked to try again later gets in once there is room', async () => {
  await app.platform.changeSettings({ user_authentication_flow_enabled: { covid_vaccine: false } })
  const page = await app.open()
  await signIn(page)
  await page.getByRole('button', { name: 'Got it' }).click()
  // The page isn't reloaded and the form isn't filled again. The second press only works if the
  // app notices the new setting and has kept what was typed.
  await app.platform.changeSettings({ user_authentication_flow_enabled: { covid_vaccine: true } })
  await logIn(page).click()
  await arriveAt(page, '/dashboard/')
})

test('on a small phone nothing lies over the form, and nothing is called missing before anybody has typed', async () => {
  // `hasTouch` is needed for `tap` further down, which Playwright refuses in a context without
  // touch.
  const page = await app.open('/', { width: 375, height: 667 }, { isMobile: true, hasTouch: true })
  await openForm(page)
  const notice = (await page.getByRole('complementary', { name: 'Cookies' }).boundingBox())!
  const button = (await logIn(page).boundingBox())!
  // The lower edge of the button has to lie above the notice: a button at 500 with a height of 48
  // ends at 548, so the notice has to start below that.
  expect(button.y + button.height).toBeLessThan(notice.y)

  const saved = page.getByRole('checkbox', { name: 'Save email' })
  await saved.tap()
  expect(await saved.isChecked()).toBe(true)
  expect(await page.getByText('This is required.').count()).toBe(0)
})

// The first value names the case in the title, the second is the raw body. The page isn't JSON at
// all, while `null` and `{}` can be parsed but hold no token.
test.each([
  ['a page of the network', '<html>Welcome to our hotel</html>'], ['nothing', 'null'], ['an empty record', '{}'],
])('%s in place of the platform\'s answer is told, and signs nobody in', async (_, body) => {
  const page = await app.open()
  // `fulfill` answers with status 200 unless told otherwise, so the app can't recognise these
  // answers by their status and has to look at the body.
  await page.route('**/account/login/', (request) => request.fulfill({ body }))
  await signIn(page)
  await page.getByText('Oops. Something went wrong').waitFor()
  expect(await page.evaluate(() => window.Orvia.services.appStorage.get('auth_token'))).toBeUndefined()
})

test('after signing out nothing in the browser names the member', async () => {
  const page = await app.open()
  await signIn(page)
  await arriveAt(page, '/dashboard/')
  // Collects cookies, local and session storage in one string, so that one search covers all
  // three.
  const stored = () => page.evaluate(() => JSON.stringify([document.cookie, { ...localStorage }, { ...sessionStorage }]))
  // The name has to be found while the member is signed in, or finding nothing later would prove
  // nothing.
  expect(await stored()).toContain('Fenwick')
  await page.evaluate(() => window.Orvia.services.accountsService.logout())
  await arriveAt(page, '/')
  // Match whole words only: random ids may contain the same letters or digits.
  expect(await stored()).not.toMatch(/\b(ada|fenwick|1000)\b/i)
})

// The last value tells whether the first answer gets lost. In that case the app can't know if the
// change went through, and has to say "may".
test.each([
  ['has been changed', 'Your email address has been changed.', false],
  ['may have been changed', 'Your email address may already have been changed.', true],
])('an e-mail address that %s is not offered any more', async (_, text, isLost) => {
  const page = await app.open()
  const offered = async () => {
    // A remembered address only shows while the email field has no focus.
    await page.getByLabel(/^Password/).focus()
    return page.getByLabel(/^Email/).inputValue()
  }
  await page.evaluate(() => window.Orvia.services.emailStoreService.saveEmail('ada@sample.test'))
  // The address was saved behind the form's back, so the page is loaded anew to pick it up.
  await page.reload()
  await openForm(page)
  await expect.poll(offered).toBe('ada@xxxxxxx')
  // Opening the link starts the check, so the lost answer has to be prepared before it.
  if (isLost) await app.platform.answers({ key: 'email_update.verify', status: 504, isDone: true, times: 1 })
  await page.goto(`${app.address}/#/update/email/u1/ok/`)
  if (isLost) {
    // The two buttons differ only in a capital letter. `exact` also respects case and so tells
    // them apart.
    await page.getByRole('button', { name: 'Try again', exact: true }).click()
    await page.getByRole('button', { name: 'Try Again', exact: true }).click()
  }
  await page.getByText(text).waitFor()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).last().click()
  await openForm(page)
  // Empty even without focus, so the old address is really forgotten and not just out of sight.
  expect(await offered()).toBe('')
})

describe('a second step', () => {
  test('asks for the code until it is right', async () => {
    const page = await app.open()
    await signIn(page, 'app')
    await page.getByLabel(/^Code/).fill('000000')
    await logIn(page).click()
    await page.getByText('The code is not right. Please try again.').waitFor()
    await page.getByLabel(/^Code/).fill('123456')
    // A hotel's network may answer in place of the platform, with a status of 200.
    await app.platform.answers({ key: 'two_factor_auth', status: 200, body: {}, times: 1 })
    await logIn(page).click()
    await page.getByText('Oops. Something went wrong.').waitFor()
    // Until the first screen opens, a second press must not send the used code again.
    await app.platform.answers({ key: 'kinfold_family_invite_list', status: 200, delay: 1_000, times: 1 })
    await page.keyboard.press('Enter')
    // Once this request is recorded, the code has been accepted and the first screen is loading.
    // The answer takes a second, and the next Enter falls into that gap.
    await expect.poll(async () => (await app.platform.requests('kinfold_family_invite_list')).length).toBe(1)
    await page.keyboard.press('Enter')
    await arriveAt(page, '/dashboard/')
    const codes = await app.platform.requests('two_factor_auth')
    // Three codes for four presses: the wrong one, the right one that got an empty answer, and the
    // right one again. The last Enter adds none, and the session index stays the same throughout.
    expect(codes.map(({ body }) => [body.totp, body.session_index])).toEqual([['000000', 's1'], ['123456', 's1'], ['123456', 's1']])
  })

  test('is not skipped by who first has to correct the account', async () => {
    const page = await app.open()
    await signIn(page, 'fix2')
    await page.getByRole('textbox', { name: /^Primary number/ }).fill('2025550173')
    // The double click must not send the correction twice, which the count of logins at the end
    // confirms.
    await page.getByRole('button', { name: 'Submit' }).dblclick()
    await page.getByLabel(/^Code/).fill('123456')
    await logIn(page).click()
    await arriveAt(page, '/dashboard/')
    // One login is the sign-in that asked for the correction, the other the correction itself. The
    // code goes to an endpoint of its own.
    expect(await app.platform.requests('login')).toHaveLength(2)
  })

  test('sends the text message once the member lets it through', async () => {
    const page = await app.open()
    await signIn(page, 'stop')
    await page.getByRole('button', { name: 'Text me a code' }).click()
    await arriveAt(page, '/login/')
    expect(route(page)).toContain('authType=sms')
    // The first login only led to the question. Pressing "Text me a code" sends the second.
    expect(await app.platform.requests('login')).toHaveLength(2)
  })
})

test('an account is corrected with what is asked for alone, then with whatever else the platform misses', async () => {
  const page = await app.open()
  // This form doesn't need the list of genders, so it opens though the list fails to load.
  await app.platform.answers({ key: 'gender_choices', status: 500, times: 1 })
  await signIn(page, 'fix')
  await page.getByRole('textbox', { name: /^Primary number/ }).fill('2025550173')
  // These answers sign nobody in: the form stays, with an error.
  for (const [status, body, text] of [
    [200, {}, 'Oops. Something went wrong.'], [400, { error_message: ['Your account has been locked.'] }, 'Your account has been locked.'],
  ] as const) {
    await app.platform.answers({ key: 'login', status, body, times: 1 })
    await page.keyboard.press('Enter')
    await page.getByText(text).waitFor()
  }
  // The next refusal asks for the gender, so from here on the list has to load for the form to
  // offer a choice.
  await app.platform.answers({ key: 'gender_choices', status: 200, body: [{ id: 'F', display_text: 'Female' }] })
  // The errors come on two levels, `zipcode` directly and the others under `user`. The form has to
  // find the right field for both.
  const errors = { zipcode: ['No such place.'], user: { gender: ['Please tell us.'], phone: ['This number is taken.'] } }
  await app.platform.answers({ key: 'login', status: 400, times: 1, body: { registration_data_error: [errors] } })
  await page.getByRole('button', { name: 'Submit' }).click()
  // Each error shows under its field, also if the field was only added now.
  for (const [text, field] of [
    ['No such place.', page.getByRole('textbox', { name: /^Zipcode/ })],
    ['Please tell us.', page.getByRole('combobox', { name: /^Sex Assigned at Birth/ })],
    ['This number is taken.', page.getByRole('textbox', { name: /^Primary number/ })],
  ] as const) await page.locator('.field').filter({ has: field }).getByText(text).waitFor()
  // The number passes the form's own check, so under the field only the platform's message may
  // appear, not a second one about its format.
  expect(await page.getByText('Enter a valid phone number.').count()).toBe(0)
})

test('a corrected account signs in once, however often somebody presses', async () => {
  const page = await app.open()
  await signIn(page, 'fix')
  await page.getByRole('textbox', { name: /^Primary number/ }).fill('2025550173')
  // The invitations are asked for after the login has succeeded. Their slow answer keeps the form
  // open for a second, long enough for another Enter.
  await app.platform.answers({ key: 'kinfold_family_invite_list', status: 200, delay: 1_000, times: 1 })
  await page.keyboard.press('Enter')
  await expect.poll(async () => (await app.platform.requests('kinfold_family_invite_list')).length).toBe(1)
  await page.keyboard.press('Enter')
  await arriveAt(page, '/dashboard/')
  // The sign-in that was turned away and one correction. A third login would come from the second
  // Enter.
  expect(await app.platform.requests('login')).toHaveLength(2)
})

test('a link signs in once', async () => {
  const page = await app.open('/login/jwt/jwt-ok/')
  await arriveAt(page, '/dashboard/')
  // The link isn't in the history any more.
  await page.goBack()
  // The page was blank before the link was opened. Getting back there in one step shows that the
  // link's entry was replaced, not followed by another.
  expect(page.url()).toBe('about:blank')
  const used = await app.open('/login/jwt/jwt-used/')
  await used.getByText('Unable to login.').waitFor()
  await used.getByRole('link', { name: 'Login With Password' }).click()
  // Either the form or the start screen before it will do, as both lead to the password.
  await logIn(used).or(used.getByRole('button', { name: 'Continue to log in' })).waitFor()
})

test('a link signs its own member in, whoever is still signed in; a used one leaves them so', async () => {
  const page = await app.open()
  // Reads the name from storage and not from the screen, so it tells whose session the browser
  // holds at that moment.
  const member = () => page.evaluate(() => window.Orvia.services.appStorage.get<UserInfo>('user_info')?.first_name)
  await signIn(page)
  await arriveAt(page, '/dashboard/')
  await page.goto(`${app.address}/#/login/jwt/jwt-used/`)
  await page.getByText('Unable to login.').waitFor()
  // A link that fails must not end the session that was there before it.
  expect(await member()).toBe('Ada')
  await page.goto(`${app.address}/#/login/jwt/jwt-2fa/`)
  await page.getByLabel(/^Code/).fill('123456')
  await logIn(page).click()
  await arriveAt(page, '/dashboard/')
  expect(await member()).toBe('April')
  await page.goto(`${app.address}/#/login/jwt/jwt-ok/`)
  await expect.poll(member).toBe('Ada')
  await arriveAt(page, '/dashboard/')
  // Storage alone isn't enough: the profile that the service holds in memory also has to change
  // from April to Ada, or screens could still show the member before.
  await expect.poll(() => page.evaluate(() => window.Orvia.services.profileService.memberProfile?.user?.first_name)).toBe('Ada')
  // Ada is signed in already, so even her used link leads on.
  await app.platform.answers({ key: 'jwtLogin', status: 400, body: {}, times: 1 })
  // The refused link is forgiven only because the session is already hers, and its `next` is still
  // followed.
  await page.goto(`${app.address}/#/login/jwt/jwt-ok/?next=labs`)
  await arriveAt(page, '/health-id/labs/')
})

test('whose insurer has sent a code at sign-in gets no second one, which would make it worthless', async () => {
  const page = await app.open()
  await signIn(page, 'tfa')
  await page.getByRole('dialog').getByRole('button', { name: 'Skip' }).click()
  // Checked after the dialog is skipped, so a request made on opening or on leaving it would be in
  // the list.
  expect(await app.platform.requests('scraper_login')).toEqual([])
})

test('a link for one member keeps the e-mail that another one has saved', async () => {
  const page = await app.open()
  const saved = () => page.evaluate(() => window.Orvia.services.emailStoreService.getEmail())
  await page.evaluate(() => window.Orvia.services.emailStoreService.saveEmail('kin@sample.test'))
  await page.goto(`${app.address}/#/login/jwt/jwt-ok/`)
  await arriveAt(page, '/dashboard/')
  // Ada has signed in by now, but the saved address belongs to somebody else, so it must be
  // neither replaced nor deleted.
  expect(await saved()).toBe('kin@sample.test')
})

test('only the administration hands a session over, and its token stays in no address', async () => {
  const page = await app.open()
  await page.goto(`${app.address}/admin/v1.1/api/account/impersonate-user/`)
  // The link's address is kept for the end of the test, where it is opened without coming from the
  // administration's page.
  const address = await page.getByRole('link').getAttribute('href')
  await page.getByRole('link').click()
  await arriveAt(page, '/dashboard/')
  await page.goBack()
  expect(page.url()).not.toContain('auth_token')

  // The administration's link also works while another tab is signed in as somebody else.
  const second = await page.context().newPage()
  await second.goto(`${app.address}/#/dashboard/`)
  await second.getByRole('banner').waitFor()
  await second.evaluate(() => window.Orvia.services.accountsService.logout())
  await signIn(second)
  await arriveAt(second, '/dashboard/')
  await page.getByRole('link', { name: 'Desmond' }).click()
  await arriveAt(page, '/dashboard/')
  const member = () => page.evaluate(() => window.Orvia.services.appStorage.get<UserInfo>('user_info')?.first_name)
  await expect.poll(member).toBe('Desmond')

  // `open` takes a route without the leading `/#`, so these two characters are cut off: `/#/x/`
  // becomes `/x/`. The same address that worked from the administration's page ends at the start
  // page here.
  const other = await app.open(address!.slice('/#'.length))
  await other.getByRole('button', { name: 'Continue to log in' }).waitFor()
  await expect.poll(() => route(other)).toBe('#/')
})

test('the patient portal can not be told where to send the token', async () => {
  const page = await app.open()
  await page.evaluate(() => window.Orvia.services.loginFactory.patientPortalLogin('labs&RelayState=evil', '%7B%22a%22%3A1%7D&x=1'))
  await page.getByRole('heading', { name: 'Patient Portal' }).waitFor()
  const { searchParams } = new URL(page.url())
  // `getAll` would show a second `RelayState` if the `&` in the wanted page had split the query.
  // It stays part of `next`, which comes back as one value.
  expect([searchParams.getAll('RelayState'), searchParams.get('next')]).toEqual([['jwt_login'], 'labs&RelayState=evil'])
})

describe('a guest', () => {
  test('shows to be a person first, and may try again', async () => {
    await app.platform.changeSettings({ disable_recaptcha: false })
    await app.platform.answers({ key: 'recaptcha_verification', status: 400, times: 1 })
    // Guests can't accept this invitation, and get to the dashboard.
    const page = await app.open('/kinfold/?acceptInviteToken=INV1')
    await openForm(page)
    await page.getByRole('button', { name: 'Continue as guest' }).click()
    const dialog = page.getByRole('dialog')
    // A plain click, because `check` would also insist that the box ends up ticked, and the first
    // verification is refused.
    await dialog.getByRole('checkbox').click()
    await dialog.getByText('An error occurred while verifying recaptcha.').waitFor()
    // Asks for an unticked box, so it waits until the form has reset it after the refusal.
    await dialog.getByRole('checkbox', { checked: false }).check()
    await dialog.getByRole('button', { name: 'Continue as guest' }).click()
    await arriveAt(page, '/dashboard/')
    expect(await page.evaluate(() => window.Orvia.rootScope.isGuestAccess)).toBe(true)
  })

  test('who followed a link is asked until they go back', async () => {
    // Another page comes first, so that "Back" has somewhere to go once the guest link is opened.
    const page = await app.open('/forgot-password/')
    await page.evaluate(() => localStorage.setItem('flag:guestRouteEnabled', 'true'))
    // The flag was written past the running app, which starts anew to read it.
    await page.reload()
    await page.getByLabel(/^Email/).waitFor()
    await page.goto(`${app.address}/#/guest/?next=facility_profile&facilityId=5`)
    const dialog = page.getByRole('dialog')
    await dialog.getByRole('button', { name: 'Close' }).click()
    // Closing the dialog isn't a way round it: after "Okay" the checkbox is asked for again, and
    // only going back ends it.
    await dialog.getByRole('button', { name: 'Okay' }).click()
    await dialog.getByRole('checkbox').waitFor()
    await page.goBack()
    await page.getByLabel(/^Email/).waitFor()
    expect(await dialog.count()).toBe(0)

    // Once the guest is in, "Back" skips the link.
    await page.goto(`${app.address}/#/guest/?next=support`)
    await dialog.getByRole('checkbox').check()
    await dialog.getByRole('button', { name: 'Continue as guest' }).click()
    await arriveAt(page, '/support/')
    await page.goBack()
    // Neither the link nor the page it led to may come up, since returning to the link would ask
    // the guest again.
    await page.waitForURL((url) => !/guest|support/.test(url.hash))
  })

  test('is led on though the platform was too busy for its settings', async () => {
    await app.platform.answers({ key: 'anonymous_settings', status: 503, times: 1 })
    const page = await app.open('/guest/?next=facility_profile&facilityId=5')
    await arriveAt(page, '/?next=facility_profile')
  })

  test('reads why guests are not let in', async () => {
    await app.platform.answers({ key: 'guest_login', status: 400, body: { error_message: ['No guests today.'] } })
    const page = await app.open()
    await openForm(page)
    await page.getByRole('button', { name: 'Continue as guest' }).click()
    await page.getByText('No guests today.').waitFor()
  })
})

test('whose session has run out learns it, and comes back to the page, to which nobody else is led who registers', async () => {
  const page = await app.open()
  await signIn(page)
  await arriveAt(page, '/dashboard/')
  await app.platform.answers({ key: 'notifications', status: 401, times: 1 })
  // Changes the hash inside the running app, whose request for the notifications then gets the 401
  // prepared above.
  await page.evaluate(() => { location.hash = '#/notifications/' })
  await page.getByText('Your session has ended. Please log in again.').waitFor()
  await page.getByRole('button', { name: 'Create an Account' }).click()
  await arriveAt(page, '/register/')
  // The person who registers may be somebody else, so the page that the former member wanted must
  // not go along. It still counts for whoever goes back and signs in, as the end of the test
  // shows.
  expect(route(page)).not.toContain('next=')
  await page.getByRole('button', { name: 'Back' }).click()
  await signIn(page)
  await arriveAt(page, '/notifications/')
})

test('whose new session ends at once finds sign-in again, which still leads to the page', async () => {
  const page = await app.open('/notifications/')
  // Twice the login succeeds but the first request after it is answered with 401. The wanted page
  // has to survive both rounds, and the third sign-in finally leads there.
  for (let time = 0; time < 2; time++) {
    await app.platform.answers({ key: 'kinfold_family_invite_list', status: 401, times: 1 })
    await signIn(page)
    await page.getByText('Your session has ended. Please log in again.').waitFor()
    // The password has to be gone before the next round types it again, or the form could be
    // emptied after it was filled.
    await expect.poll(() => page.getByLabel(/^Password/).inputValue()).toBe('')
  }
  await signIn(page)
  await arriveAt(page, '/notifications/')
})

test('signing out in one tab ends the session in all of them', async () => {
  const page = await app.open()
  await signIn(page)
  await arriveAt(page, '/dashboard/')
  const other = await page.context().newPage()
  await other.goto(`${app.address}/#/todos/`)
  // The second tab has to be fully signed in first, or its sign-in form would prove nothing.
  await other.getByRole('heading', { name: 'To-do List' }).waitFor()
  await page.evaluate(() => window.Orvia.services.accountsService.logout())
  await logIn(other).waitFor()
})

describe('a member who leaves the app alone', () => {
  const MINUTE = 60_000
  async function idle() {
    const page = await app.open()
    // Replaces the page's timers by a clock that the test can move, so minutes pass without
    // waiting for them.
    await page.clock.install()
    await page.goto(`${app.address}/#/`)
    await signIn(page)
    await arriveAt(page, '/dashboard/')
    await expect.poll(async () => {
      // Loading may depend on timers too, so each round moves the clock by a second until the
      // document is complete.
      await page.clock.runFor(1_000)
      return page.evaluate(() => document.readyState)
    }).toBe('complete')
    return page
  }

  test('is asked to stay, and signed out after the countdown', async () => {
    const page = await idle()
    // After 14 minutes the question appears, and the answer starts the time anew: nothing at 13
    // minutes, the question again at 14 minutes and 1 second, and the end of the session a minute
    // later.
    await page.clock.runFor(14 * MINUTE)
    const dialog = page.getByRole('dialog')
    await dialog.getByRole('button', { name: 'Keep me logged in' }).click()
    await page.clock.runFor(13 * MINUTE)
    expect(await dialog.count()).toBe(0)
    await page.clock.runFor(MINUTE + 1_000)
    await dialog.getByText('You will be logged out in').waitFor()
    await page.clock.runFor(MINUTE)
    await arriveAt(page, '/')
    expect((await app.platform.requests('logout'))).toHaveLength(1)
  })

  test('finds nothing on the screen after a long sleep of the phone', async () => {
    const page = await idle()
    await page.context().clearCookies({ name: 'auth_token' })
    // `fastForward` jumps ahead and fires due timers at most once, like a device that wakes up,
    // whereas `runFor` goes through all of them. The countdown must not be shown for time that has
    // already passed.
    await page.clock.fastForward(60 * MINUTE)
    await arriveAt(page, '/')
    expect(await page.getByRole('dialog').count()).toBe(0)
  })
})

test('a message that is tapped meanwhile leaves sign-in as it is, and opens afterwards', async () => {
  const page = await app.open()
  await page.getByRole('button', { name: 'Continue to log in' }).click()
  await page.getByLabel(/^Email/).fill('ada@sample.test')
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  // A tapped message changes the route while the form is filled in. The wanted page has to be
  // noted as `next` without the form being built anew.
  await page.evaluate(() => { location.hash = '#/rewards/' })
  await page.waitForURL(/next=rewards/)
  // Nothing is typed again, so this login only succeeds if e-mail and password are still in the
  // form.
  await page.getByRole('button', { name: 'Log in', exact: true }).click()
  await page.waitForURL(/#\/rewards\//)
})
