/*
 * Browser tests of registration, from the first page to the greeting, in the variants that the
 * platform's settings switch between: address first, contact first, access code, invitation and
 * identity check. The helpers fill one page each and leave pressing its button to the test,
 * because the button's name differs between variants. Recorded requests prove what was sent and
 * how often, which matters most where a refusal, a double click or a lost answer could create an
 * account twice. Settings are changed before a page is opened, so that the app starts with them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()

/**
 * Exact, because names overlap: "Continue" would otherwise also match "Continue to log in". With
 * more than one match the click fails instead of taking the first.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true, level: 1 }).waitFor()

/**
 * The patterns are anchored so that "Password" doesn't also match "Confirm password". The phone
 * number is typed with ten digits; the app sends it as +12025550173.
 */
async function fillAccount(page: Page, email: string) {
  await page.getByRole('textbox', { name: /^Primary number/ }).fill('2025550173')
  await page.getByRole('textbox', { name: /^Email/ }).fill(email)
  await page.getByRole('textbox', { name: /^Password/ }).fill('N3w!password')
  await page.getByRole('textbox', { name: /^Confirm password/ }).fill('N3w!password')
}

async function fillPerson(page: Page, firstName: string, lastName: string) {
  await page.getByLabel('First name').fill(firstName)
  await page.getByLabel('Last name').fill(lastName)
  // Typed key by key, so that the field's own handling of input takes part. The mixed separators
  // and the month without a zero must still end up as 1980-05-14, which the first test checks in
  // the request.
  await page.getByRole('textbox', { name: /^Birth date/ }).pressSequentially('5-14/1980')
  await page.getByLabel('Sex assigned at birth').click()
  await page.getByRole('option', { name: 'Female' }).click()
}

/**
 * Starts on "Review of Policies and Security" and ends on the step after the terms. What comes
 * there differs, so the callers go on by themselves.
 */
async function readPolicies(page: Page) {
  await press(page, 'Continue')
  await press(page, 'Next')
  await press(page, 'Review our Terms of Service')
  await page.getByRole('heading', { name: 'About These Terms' }).first().waitFor()
  await page.getByRole('checkbox').check()
  await press(page, 'Next')
}

test('a new member registers and is welcomed', async () => {
  const page = await app.open()
  // Somebody else has left a registration unfinished in this browser.
  await page.evaluate(() => window.Orvia.services.appStorage.set('privacyStep', 3))
  await press(page, 'Continue to log in')
  await press(page, 'Create an Account')
  // Turning a page moves the focus to its heading; waiting for that makes sure the new page has
  // settled.
  await page.locator('h1:focus').waitFor()
  await press(page, 'Let\'s Get Started')
  await fillPerson(page, 'Paula', 'Plain')
  // The typed ZIP code is sent, not the older one that the client has.
  await page.getByLabel('Zipcode').fill('35205')
  await press(page, 'Submit')
  await page.getByLabel('City').waitFor()
  // The first Submit looks up the ZIP code and shows the address with its city filled in; this
  // second one accepts it as it stands.
  await press(page, 'Submit')
  await press(page, 'Continue')

  await fillAccount(page, 'share.paula@sample.test')
  await press(page, 'Create Account')
  await page.getByRole('button', { name: /Verify Using Email/ }).click()
  await page.getByLabel('Verification Code').fill('000000')
  await press(page, 'Submit')
  await page.getByText('The code is not right. Please try again.').waitFor()
  await page.getByLabel('Verification Code').fill('123456')
  // Two quick clicks must send the code once. The count of requests below checks it.
  await page.getByRole('button', { name: 'Submit' }).dblclick()
  await heading(page, 'Review of Policies and Security')

  await readPolicies(page)
  await press(page, 'Next')
  // The client's question is asked after a reload, too.
  const question = page.getByText('Share my information with')
  await question.waitFor()
  await page.reload()
  // The single click switches the sharing off, and the request below carries false.
  await question.click()
  await press(page, 'All done!')
  await heading(page, 'Hello, Paula!')
  expect((await app.platform.requests('update_client_data_sharing_settings'))[0]!.body).toEqual({ is_data_shared_with_client: false })

  const sent = await app.platform.requests('two_factor_authentication_registration')
  // One request for the wrong code and one for the right code; a third would mean that the double
  // click was sent twice.
  expect(sent).toHaveLength(2)
  expect(sent[1]!.body.registration_data).toMatchObject({
    city: 'Birmingham', state: 'AL', zipcode: '35205', user: { first_name: 'Paula', date_of_birth: '1980-05-14', phone: '+12025550173' },
  })
})

test('with an access code, a refusal leads back to what it is about, and nothing has to be typed again', async () => {
  const page = await app.open('/register/?showAccessCodePage=true', DESKTOP)
  await page.getByLabel('Access code').fill('code2')
  await press(page, 'Submit')
  await page.getByText('This access code is not valid.').waitFor()
  await page.getByLabel('Access code').fill('code1')
  await press(page, 'Submit')
  await press(page, 'Let\'s Get Started')

  await fillAccount(page, 'dup@sample.test')
  await press(page, 'Next')
  await press(page, 'Continue')
  await fillPerson(page, 'Carla', 'Plain')
  await press(page, 'Next')
  await press(page, 'Create Account')
  // The email was typed two pages earlier and is refused only when the account is created. The app
  // returns to the page with that field and shows the reason there.
  await heading(page, 'Create Your Account')
  await page.getByText('This email is already registered.').waitFor()

  // Each email address validates the password again. Wait for that, so that only the requests of "Next" fail.
  const judged = page.waitForResponse(/validate-common-password/)
  // The wait for the response was started on the line before, because a response that arrives
  // before anyone waits for it is missed.
  await page.getByRole('textbox', { name: /^Email/ }).fill('none.carla@sample.test')
  await judged
  // Offline only now, after the password has been judged, and until the message has appeared.
  await page.context().setOffline(true)
  await press(page, 'Next')
  await page.getByText('Oops! No internet connection').waitFor()
  await page.context().setOffline(false)
  // The dialog stays until the app is reached again, which takes the browser a moment.
  await expect.poll(() => page.evaluate(() => fetch('/', { cache: 'no-store' }).then(() => true, () => false))).toBe(true)
  await press(page, 'Try again')
  await press(page, 'Next')
  await press(page, 'Continue')
  // Neither the refused email nor the lost connection has emptied the page about the person.
  expect(await page.getByLabel('First name').inputValue()).toBe('Carla')
  await press(page, 'Next')
  await app.platform.answers({ key: 'register', status: 400, times: 1, body: { state: ['The client has left this state.'] } })
  await press(page, 'Create Account')
  // Looks for the message inside the wrapper of the State field, so a general message at the top
  // of the page wouldn't do.
  await page.locator('.field--error', { has: page.getByLabel('State') }).getByText('The client has left this state.').waitFor()
  // The account is created, but the answer is lost: the app doesn't register it again.
  await app.platform.answers({ key: 'register', status: 0, isDone: true, times: 1 })
  await press(page, 'Create Account')

  await heading(page, 'Review of Policies and Security')
  await readPolicies(page)
  await press(page, 'All done!')
  await heading(page, 'Hello, Carla!')
  // The three are the refused email, the refused state and the one whose answer was lost. A fourth
  // would be a second attempt for an account that exists.
  expect(await app.platform.requests('register')).toHaveLength(3)
})

test('where e-mail and phone come first, whom the client knows proves who they are, and others are members at once', async () => {
  await app.platform.changeSettings({ user_registration_type: 'data_user_validation_registration_with_contact_first' })
  // Opens a page for each person and goes through both steps in the order this setting asks for,
  // contact before person. The page is returned right after the last Continue, where the two cases
  // part.
  const introduce = async (firstName: string, lastName: string) => {
    const page = await app.open('/register/')
    await fillAccount(page, `${firstName}@sample.test`)
    await press(page, 'Continue')
    await fillPerson(page, firstName, lastName)
    await page.getByLabel('Zipcode').fill('35203')
    await press(page, 'Continue')
    return page
  }
  await heading(await introduce('connie', 'Plain'), 'Under Lock and Key')
  const sent = await app.platform.requests('register')
  // Comparing with a list of one also checks that a single request was sent. The city was not
  // typed; it comes from the ZIP code 35203.
  expect(sent.map(({ body }) => body)).toMatchObject([{ city: 'Birmingham', client_slug: 'orvia', user: { email: 'connie@sample.test' } }])

  const sue = await introduce('sue', 'Ssn')
  // The leading zero has to survive, so these digits are text and not a number.
  await sue.getByLabel('Last four of your SS').fill('0123')
  await press(sue, 'Continue')
  await sue.getByRole('button', { name: /Verify Using Text Message/ }).click()
  await sue.getByLabel('Verification Code').fill('123456')
  await press(sue, 'Submit')
  await heading(sue, 'Under Lock and Key')
  // The requests of both pages are counted together. The one is Connie's; Sue proves who she is
  // and causes none of this kind.
  expect(await app.platform.requests('register')).toHaveLength(1)
})

test('an invitation is followed past sign-in, and counts for an access code', async () => {
  // The token stands only in this first address. It has to outlast the sign-in page and the way to
  // the form, where it is used twice: as a registration code and as an invitation code.
  const page = await app.open('/kinfold/?acceptInviteToken=INV1')
  await press(page, 'Continue to log in')
  await press(page, 'Create an Account')
  await press(page, 'Let\'s Get Started')
  await fillPerson(page, 'Inga', 'None')
  await page.getByLabel('Zipcode').fill('90210')
  await press(page, 'Submit')
  // The city appears after the check that follows Submit, so both requests have been recorded by
  // now.
  await page.getByLabel('City').waitFor()
  expect((await app.platform.requests('reg_code_check'))[0]!.body).toEqual({ registration_code: 'INV1' })
  expect((await app.platform.requests('verify_signup_allowed'))[0]!.body.kinfold_invite_code).toBe('INV1')
})

test('whoever reads a document in Spanish finds the rest of the app as it was', async () => {
  const page = await app.open('/register/?showAccessCodePage=true')
  await heading(page, 'Create an Account')
  await page.goto(`${app.address}/#/terms-conditions/`)
  await page.getByRole('link', { name: 'en Español' }).click()
  await page.getByRole('link', { name: 'Política de privacidad' }).first().click()
  await heading(page, 'Política de privacidad')
  // From the privacy policy, one step back gives the Spanish terms and the next one the
  // registration, in English. The English terms don't come in between, so choosing the language
  // replaced their entry in the history.
  await page.goBack()
  await heading(page, 'Términos de servicio')
  await page.goBack()
  await heading(page, 'Create an Account')
})

test('what the identity service tells fills in the form, and stays in no address', async () => {
  await app.platform.changeSettings({ mastercard_idp: true })
  const page = await app.open('/register/')
  await press(page, 'Let\'s Get Started')
  await press(page, 'Continue')
  await page.waitForURL(/verify-id/)
  // Leaving for the identity service and coming back must end on the same step, from which it can
  // be entered again.
  await page.goBack()
  await heading(page, 'Verify ID')
  await press(page, 'Continue')
  await page.waitForURL(/verify-id/)
  const identity = {
    firstName: 'Olga', lastName: 'Other', date_of_birth: '1980-05-14', address1: '12 Cedar Lane', city: 'Birmingham',
    state: 'AL', zipcode: '35203', nationalId: '123456789',
  }
  // Encoded twice, so that a quotation mark becomes "%22" and then "%2522", and the JSON survives
  // a first decoding of the address.
  const userData = encodeURIComponent(encodeURIComponent(JSON.stringify(identity)))
  // In another tab, the member has gone on without the identity check.
  await page.evaluate(() => { localStorage.setItem('currPageId', '3') })
  await page.goto(`${app.address}/#/register/?userData=${userData}`)
  // The sex isn't among the data handed over, so it is the one thing left to fill in. Submit going
  // through shows that the other fields were filled.
  await page.getByLabel('Sex assigned at birth').click()
  await page.getByRole('option', { name: 'Female' }).click()
  expect(page.url()).not.toContain('123456789')
  await press(page, 'Submit')
  await page.waitForURL(/already-registered/)
  // Checked a second time, because another page with an address of its own has been opened
  // meanwhile.
  expect(page.url()).not.toContain('123456789')
})

test('who has an account is not registered once more, wherever somebody has left the registration', async () => {
  await app.platform.changeSettings({ mastercard_idp: true })
  const afterSession = await app.open('/register/?showPrivacyPage=true')
  await afterSession.getByText('Under Lock and Key').waitFor()
  const page = await app.open()
  await page.evaluate(() => { localStorage.setItem('currPageId', '3') })
  // The browser still holds the page number that somebody else left behind. Signing in with an
  // account must lead to the privacy page and not into that registration.
  await signIn(page, 'nia')
  await page.getByText('Under Lock and Key').waitFor()
})

test('the identity check takes nobody\'s word for a name', async () => {
  await app.platform.changeSettings({ mastercard_idp: true })
  // Both people use the same phone number and the same code, so the name alone decides between the
  // two outcomes. The ZIP code is given in the address and isn't typed.
  const check = async (firstName: string, lastName: string) => {
    const page = await app.open('/register/?zipcode=35205')
    await press(page, 'Let\'s Get Started')
    await press(page, 'Continue')
    await page.getByLabel('First name').fill(firstName)
    await page.getByLabel('Last name').fill(lastName)
    await page.getByLabel('Phone number').fill('2025550171')
    await press(page, 'Send Code')
    await page.getByLabel('Verification Code').fill('123456')
    await press(page, 'Continue')
    return page
  }
  const napoleon = await check('Napoleon', 'Bonaparte')
  await napoleon.getByText('We were unable to confirm your identity.').waitFor()
  // After a failed check the form is still offered, with the ZIP code from the address.
  expect(await napoleon.getByLabel('Zipcode').inputValue()).toBe('35205')
  const rosa = await check('Rosa', 'Plain')
  await rosa.getByText('Your identity has been verified.').waitFor()
  expect(await rosa.getByLabel('City').inputValue()).toBe('Birmingham')
})

test('the browser\'s own Back turns the pages back, and leaves from the first one', async () => {
  const page = await app.open()
  await press(page, 'Continue to log in')
  await press(page, 'Create an Account')
  await press(page, 'Let\'s Get Started')
  await fillPerson(page, 'Paula', 'Plain')
  await page.getByLabel('Zipcode').fill('35203')
  await press(page, 'Submit')
  // Replaces the city that the lookup has filled in.
  await page.getByLabel('City').fill('St. Louis')
  await page.goBack()
  expect(await page.getByLabel('First name').inputValue()).toBe('Paula')
  await press(page, 'Submit')
  // Submitting the first page again repeats the step that fills in the city, and yet the member's
  // own entry has to stay.
  expect(await page.getByLabel('City').inputValue()).toBe('St. Louis')
  await page.goBack()
  await page.getByLabel('First name').waitFor()
  // Each step back turns one page: address, person, introduction, and then out of the registration
  // to the sign-in page. Going forward again above has added no extra entry.
  await page.goBack()
  await page.getByRole('button', { name: 'Let\'s Get Started' }).waitFor()
  await page.goBack()
  await page.getByRole('button', { name: 'Create an Account' }).waitFor()
})
