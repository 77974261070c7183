/*
 * Follows the links that members get by e-mail, in a real browser against the local platform: new
 * passwords, verified, deleted and shared accounts. The first tests check what each link does and
 * what it says when it no longer works. The later ones open links while the browser holds a
 * session, living or ended, which must not get in the way. Each test starts with a reset platform
 * and closed browser contexts, so none depends on another.
 */
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()

test('a forgotten password is replaced through the link of an e-mail, and only the new one opens the app', async () => {
  const page = await app.open('/forgot-password/')
  await page.getByLabel(/^Email/).fill('Ada@sample.test')
  await page.getByRole('button', { name: 'Submit' }).click()
  await page.getByText('If this email matches an existing account').waitFor()
  // Typed with a capital, the address is sent in small letters.
  expect((await app.platform.requests('forgot_password'))[0]!.body).toEqual({ email: 'ada@sample.test' })

  // Links in emails lack the last slash, and load the app anew.
  await page.goto('about:blank')
  await page.goto(`${app.address}/#/reset/u1/ok`)
  const submit = page.getByRole('button', { name: 'Reset Password' })
  await page.getByLabel(/^New Password/).fill('Passw0rd!')
  await page.getByLabel(/^Confirm Password/).fill('Passw0rd!')
  // Waits until the platform has been asked about the password, once for both fields. That the two
  // match isn't enough to enable the button.
  await expect.poll(async () => (await app.platform.requests('validate_common_password')).length).toBe(1)
  expect(await submit.isDisabled()).toBe(true)

  // Only the first field changes here, so the two differ until the second one follows.
  await page.getByLabel(/^New Password/).fill('Bett3r!pass')
  await page.getByText('Passwords do not match.').waitFor()
  await page.getByLabel(/^Confirm Password/).fill('Bett3r!pass')
  await submit.click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await page.getByText('Your password has been successfully reset.').waitFor()

  await page.getByRole('button', { name: 'Login' }).click()
  // `signIn` types the old password, which has to be refused now. The e-mail stays in its field,
  // so only the password is typed again below.
  await signIn(page)
  await page.getByText('Username and password do not match').waitFor()
  await page.getByLabel(/^Password/).fill('Bett3r!pass')
  await page.getByRole('button', { name: 'Log in', exact: true }).click()
  await page.waitForURL(/#\/dashboard\//)
})

test('a link that runs out while somebody thinks of a password says so', async () => {
  const page = await app.open('/reset/u1/ok/')
  for (const field of [/^New Password/, /^Confirm Password/]) await page.getByLabel(field).fill('Bett3r!pass')
  // The platform carries out the reset, but its answer is replaced by a 400: the link was good
  // when the page opened and is refused on sending.
  await app.platform.answers({ key: 'reset_password', status: 400, times: 1, isDone: true })
  await page.getByRole('button', { name: 'Reset Password' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await page.getByText('Password reset link is not valid or has expired').waitFor()
})

test.each([
  ['/reset/u1/expired/', 'Password reset link is not valid or has expired', 'Go To Login'],
  ['/verify/u1/expired/', 'This link is not valid or has been expired.', 'Go To Login'],
  ['/delete/u1/removed/', 'your account was de-activated due to inactivity', 'Sign up'],
])('%s says what is wrong with it and offers a way on', async (route, text, way) => {
  const page = await app.open(route)
  await page.getByText(text).waitFor()
  expect(await page.getByText(way, { exact: true }).count()).toBe(1)
  // A link that no longer works mustn't offer a form for a password.
  expect(await page.getByLabel(/Password/).count()).toBe(0)
})

test('a verified account stays verified for whoever comes back from the terms', async () => {
  const page = await app.open('/verify/u3/ok/')
  const news = page.getByRole('heading', { name: 'Your account is verified' })
  await news.waitFor()
  await page.getByRole('link', { name: 'Terms of Service' }).click()
  await page.waitForURL(/#\/terms-conditions\//)
  // Opens the address of the link a second time, and the good news has to appear again.
  await page.goBack()
  await news.waitFor()
})

test('an account that somebody else made is deleted, and the same page then leads to a new one', async () => {
  const page = await app.open('/delete/u2/ok/')
  // Only the first request is refused, so the second press shows that the page can still be used
  // after an error.
  await app.platform.answers({ key: 'member_account_delete', status: 409, times: 1 })
  const remove = page.getByRole('button', { name: 'Delete Account' })
  await remove.click()
  await page.getByText('An error occurred.').waitFor()
  await remove.click()
  await page.getByRole('button', { name: 'Create Account' }).click()
  await page.waitForURL(/#\/register\//)
})

test('"Log In" after a link is for whoever has followed it, not for who is still signed in on the device', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  // Only the part after the "#" changes, so the app keeps running, with its session.
  await page.goto(`${app.address}/#/verify/u1/ok/`)
  await page.getByRole('button', { name: 'Log In' }).click()
  await page.getByLabel(/^Password/).waitFor()
})

test('whoever is still signed in on the device can register from a link, too', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.goto(`${app.address}/#/delete/u1/removed/`)
  await page.getByText('Sign up', { exact: true }).click()
  // The session must not turn the way to registration into one to the dashboard.
  await page.waitForURL(/#\/register\//)
})

test('a link does what it is for, though the browser still holds a session that has ended', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  const held = await page.context().cookies()
  // Only the token is exchanged. The other cookies stay as the sign-in left them, so the browser
  // still looks signed in.
  const ended = held.map((cookie) => cookie.name === 'auth_token' ? { ...cookie, value: 'ended' } : cookie)
  async function follow(link: string) {
    // Leaving the app first makes the next address load it anew, and the cookies are put back
    // while no app is running that could remove them.
    await page.goto('about:blank')
    await page.context().addCookies(ended)
    await page.goto(`${app.address}/#${link}`)
  }

  for (const [link, text] of [
    ['/reset/u1/ok/', 'Please enter a new password.'],
    ['/minor-access/u1/ok/take-access/', 'Choose a password. From then on the account is yours.'],
    ['/claim/eob-share/1/', 'Please enter the password'],
    ['/update/email/u1/ok/', 'Your email address has been changed.'],
  ] as const) {
    await follow(link)
    await page.getByText(text).waitFor()
    const left = (await page.context().cookies()).map(({ name }) => name)
    // Fails if even one cookie of the session is left; `link` names the address in the message.
    expect(left, link).not.toEqual(expect.arrayContaining([expect.stringMatching(/auth_token|user_info/)]))
  }

  // The other addresses have to work beside the ended session as well: a prefilled registration, a
  // sign-in by token, and a page to go on to after signing in.
  await follow('/register/?first_name=Rosa&last_name=Plain')
  await page.getByRole('button', { name: 'Let\'s Get Started' }).click()
  expect(await page.getByLabel(/^First Name/i).inputValue()).toBe('Rosa')
  await follow('/login/jwt/jwt-saml/')
  await page.waitForURL(/#\/dashboard\//)
  await follow('/?next=labs')
  await signIn(page)
  await page.waitForURL(/#\/health-id\/labs\//)
})

test('what is typed on the page of a link stays when the session beside it ends', async () => {
  const page = await app.open()
  await signIn(page)
  await page.waitForURL(/#\/dashboard\//)
  await page.goto('about:blank')
  // The delay leaves time to type before the refusal arrives.
  await app.platform.answers({ key: 'client_features', status: 419, delay: 3_000 })
  // Listens before the page is opened, so that the answer can't be missed.
  const refused = page.waitForResponse((answer) => answer.status() === 419)
  await page.goto(`${app.address}/#/reset/u1/ok/`)
  const field = page.getByLabel(/^New Password/)
  await field.fill('Bett3r!pass')
  await refused
  // The session has to be gone before the field is read; otherwise the test would prove nothing
  // about its end.
  await expect.poll(async () => (await page.context().cookies()).some(({ name }) => name === 'auth_token')).toBe(false)
  expect(await field.inputValue()).toBe('Bett3r!pass')
  // With the token of the ended session, the platform would refuse the request.
  expect((await app.platform.requests('reset_confirm_user'))[0]!.headers.authorization).toBeUndefined()
})
