/*
 * Follows relatives through the app: inviting them, accepting, setting their rights, removing them
 * and handing over an account. `open` prepares the answer about introductions and signs a member
 * in; after that, small helpers press buttons and flip switches by their names. Failures and
 * delays are prepared on `app.platform` before the step that meets them. Afterwards the recorded
 * requests tell what was really sent, which the page alone can't show. Changed rights are sent
 * after a short delay, so several tests leave, reload or switch tabs right after a flip, and
 * others wait 1.5 seconds before they look at the requests.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()
/**
 * The name has to match in full, down to letter case and the kind of apostrophe. If two buttons
 * match, the click fails instead of taking the first.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
/**
 * Looks only inside the dialog, for answers such as "Next" that the page behind it may offer under
 * the same name.
 */
const inDialog = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
/**
 * Finds the switch by its row and then by the right. It toggles and doesn't set, so a second call
 * undoes the first, and the outcome depends on how the switch stood.
 */
const flip = (page: Page, row: string, right: string) => page.getByRole('group', { name: row }).getByRole('switch', { name: right }).click()
/**
 * Gives the date of birth, as MM/DD/YYYY, of someone who turned `years` yesterday. On March 10,
 * 2027, `birthday(5)` gives 03/09/2022. On the first of a month the day becomes 0, which `Date`
 * turns into the last day of the month before. The day in between keeps the age right when the
 * birthday is near midnight.
 */
const birthday = (years: number) => {
  const day = new Date()
  day.setFullYear(day.getFullYear() - years, day.getMonth(), day.getDate() - 1)
  return `${String(day.getMonth() + 1).padStart(2, '0')}/${String(day.getDate()).padStart(2, '0')}/${day.getFullYear()}`
}

const MET = ['show_kinfold_explainer_modal', 'setup_permissions_explainer_modal', 'show_did_you_know_kf_explainer_modal']
  .map((interaction) => ({ interaction }))
/** Opens a page signed in, without introductions. */
async function open(route: string, viewport?: typeof DESKTOP, member = 'ada') {
  // Prepared before the page opens, because the app may ask for this as soon as the member is
  // signed in.
  await app.platform.answers({ key: 'memberInteraction', method: 'GET', status: 200, body: { data: MET } })
  const page = await app.open(route, viewport)
  await signIn(page, member)
  return page
}

test('an invitation is accepted by its link, and a suggestion is invited with chosen rights', async () => {
  const page = await open('/kinfold/?acceptInviteToken=INV1')
  await page.getByText('Thanks for being part of the team supporting Rosa Delgado!').waitFor()
  // Once the invitation is accepted, its token must be gone from the address.
  expect(page.url()).not.toContain('INV1')

  await press(page, 'Set Permissions')
  // Turning on "Edit" raises two questions, and both must be answered before the invitation can be
  // sent.
  await flip(page, 'Providers', 'Edit')
  await inDialog(page, 'Yes')
  await inDialog(page, 'OK')
  // Only the first attempt fails; the one from the link in the message goes through.
  await app.platform.answers({ key: 'kinfold_family_member_invite', status: 500, times: 1 })
  await press(page, 'Send Invite')
  // The link in the message sends the rights as they are now, not those that failed.
  const again = page.getByRole('link', { name: 'Please refresh' })
  await again.waitFor()
  await flip(page, 'Providers', 'Edit')
  await again.click()
  await page.getByText('Nell Fenwick-Delaney has been notified').waitFor()
  const invitations = await app.platform.requests('kinfold_family_member_invite')
  expect(invitations.map(({ body }) => body)).toMatchObject([{ relationship: 'cousin' }, { relationship: 'cousin' }])
  // The first attempt carries 19 with the value 2, from "Edit" for the providers. Turned off
  // again, 19 is missing altogether from the second, while 14 goes along in both.
  expect(invitations.map(({ body }) => (body as { invite_permissions: object }).invite_permissions)).toEqual([{ 14: 1, 19: 2 }, { 14: 1 }])
  await press(page, 'Got It!')
  await page.waitForURL(/#\/kinfold\//)
})

// Each row has the end of the test's title, the member who signs in, and the steps that stand
// between the sign-in and the invitation. The body below is the same for all: open the link, take
// the steps, expect the thanks.
test.each([
  ['a second step, and a lost answer', 'app', async (page: Page) => {
    // The first acceptance is answered with a 504, and the thanks must appear all the same.
    await app.platform.answers({ key: 'kinfold_invite_accept', status: 504, times: 1 })
    await page.getByLabel(/^Code/).fill('123456')
    await press(page, 'Log in')
  }],
  ['the first terms, and a reload there', 'nia', async (page: Page) => {
    await page.getByText('Under Lock and Key').waitFor()
    // A reload clears all that the page holds in memory, so the invitation has to be kept
    // somewhere that outlasts it.
    await page.reload()
    await press(page, 'Next')
    await press(page, 'Review our Terms of Service')
    await page.getByRole('checkbox').check()
    await press(page, 'Next')
    await press(page, 'All done!')
    await press(page, 'Let\'s Get Started')
  }],
  ['new terms', 'terms', async (page: Page) => {
    // Wait for this page: before it, the notice about cookies has an "Accept" button, too.
    await page.waitForURL(/documents-update/)
    await press(page, 'Accept')
    // These terms take two presses of "Accept". After the first one, the invitation must not have
    // been sent yet.
    expect(await app.platform.requests('kinfold_invite_accept')).toEqual([])
    await press(page, 'Accept')
  }],
])('an invitation outlives %s', async (_, member, pass) => {
  // The `undefined` only fills the place of the viewport, so that the member can be passed.
  const page = await open('/kinfold/?acceptInviteToken=INV1', undefined, member)
  await pass(page)
  await page.getByText('Thanks for being part of the team supporting Rosa Delgado!').waitFor()
})

test('the feed tells of the chosen members, and what has been answered leaves it', async () => {
  // The choice of members comes 1.5 seconds late, yet the filter from the address has to find its
  // names: `ben,cora` becomes "Ben Marsh, Cora Marsh".
  await app.platform.answers({ key: 'kinfold_switch_choices', status: 200, delay: 1_500, times: 1 })
  const page = await open('/kinfold/?filter=ben,cora', undefined, 'alma')
  // Finds a card by part of its text. It is looked up at each use, so it follows the feed as that
  // changes.
  const card = (text: string) => page.getByRole('listitem').filter({ hasText: text })
  await page.getByRole('button', { name: 'Ben Marsh, Cora Marsh' }).waitFor()
  // Open the page without a filter, as the menu does.
  await page.evaluate(() => { location.hash = '/kinfold/' })
  await card('Rosa Delgado').waitFor()
  // Clears the old selection first, so the given names are the whole filter. Without names, the
  // feed shows everyone again.
  const filterBy = async (...names: string[]) => {
    await page.locator('#activity-filter').click()
    await press(page, 'Clear Selection')
    for (const name of names) await page.getByRole('checkbox', { name }).click()
    await press(page, 'Apply Filter')
  }
  // Activity of others disappears at once, while the filtered feed still loads.
  await app.platform.answers({ key: 'kinfold_activity_list', method: 'GET', status: 200, delay: 6_000, times: 1 })
  await filterBy('Ben Marsh', 'Cora Marsh')
  // The answer takes 6 seconds and the wait ends after 4, so this passes only if the card goes
  // before the new feed has come.
  await card('Rosa Delgado').waitFor({ state: 'detached', timeout: 4_000 })
  // The filter chosen on the page must still be there after a reload.
  await page.reload()
  await page.getByRole('button', { name: 'Ben Marsh, Cora Marsh' }).waitFor()
  await card('health data has been requested').getByRole('button', { name: 'Remove' }).click()
  await card('health data has been requested').waitFor({ state: 'detached' })

  // Rosa Delgado's card was filtered out, so the filter has to go before her invitation can be
  // answered.
  await filterBy()
  await app.platform.answers({ key: 'kinfold_invite_accept', status: 500, times: 1 })
  await card('Rosa Delgado').getByRole('button', { name: 'Accept' }).click()
  const failure = page.getByText('An error occurred while accepting invite.')
  await failure.waitFor()
  // Here the answer is a 504, but the card must leave the feed as if the refusal had been
  // confirmed.
  await app.platform.answers({ key: 'kinfold_invite_decline', status: 504, times: 1, isDone: true })
  await card('Rosa Delgado').getByRole('button', { name: 'Decline' }).click()
  await inDialog(page, 'Yes, I\'m Sure')
  await card('Rosa Delgado').waitFor({ state: 'detached' })
  // The message about the failed "Accept" belongs to a card that is gone, so it must be gone as
  // well.
  expect(await failure.isVisible()).toBe(false)
  // An answered card disappears at once, while the new feed still loads.
  await app.platform.answers({ key: 'kinfold_activity_list', method: 'GET', status: 200, delay: 6_000, times: 1 })
  await card('shared her medicines').getByRole('button', { name: 'Remove' }).click()
  // As with the filter, 4 seconds of waiting against 6 of delay leave no room for the new feed to
  // have removed the card.
  await card('shared her medicines').waitFor({ state: 'detached', timeout: 4_000 })
  await page.getByRole('button', { name: /Family$/ }).click()
  await card('Nell Marsh-Delaney').getByRole('button', { name: 'Remove' }).click()
  await inDialog(page, 'Remove Suggestion')
  await page.getByText('has been removed from your list of suggestions').waitFor()
  await page.getByRole('button', { name: 'Activity', exact: true }).click()
  await card('account is ready').waitFor()
  // The wait for another card comes first: in a feed that is still empty, a missing card would
  // prove nothing.
  await card('may belong to your family').waitFor({ state: 'detached' })
  // Turning a tablet makes the page wide: the tabs disappear, and the activity shows again.
  await page.getByRole('button', { name: /Friends$/ }).click()
  await page.setViewportSize(DESKTOP)
  await card('account is ready').waitFor()
  // Reading requests are left out, so only what the member has answered remains.
  const answers = (await app.platform.requests()).filter(({ key, method }) => /kinfold_invite_decline|acknowledge/.test(key) && method !== 'GET')
  // The list is compared in full and in order: one acknowledgement, then one refusal. The refusal
  // is not repeated after its 504.
  expect(answers.map(({ path }) => path)).toEqual(['v1.1/api/kinfold/activity-acknowledgement/31/', 'v1.1/api/kinfold/invite/decline/'])
})

test('what a relative has shared opens in her account', async () => {
  const page = await open('/kinfold/', undefined, 'alma')
  await press(page, 'Cora Marsh shared her medicines with you.')
  // The account has to change along with the page, or the medicines shown would be the member's
  // own.
  await page.getByText('Viewing Cora\'s (mother) Account').waitFor()
  await page.waitForURL(/medications-pharmacies/)
})

test('rights are saved for the person they were changed for; a refused save is told, and refusing a warning changes nothing', async () => {
  const page = await open('/kinfold/profile/111/', DESKTOP)
  await flip(page, 'Labs', 'View')
  // The other person is opened right after the flip, while the change may still be waiting to be
  // sent. It must reach 111 and not 112, as the paths below show.
  await page.getByRole('complementary').getByRole('button', { name: /Omar Fenwick/ }).click()
  await page.getByRole('heading', { name: 'Omar Fenwick' }).waitFor()
  await flip(page, 'Full Access', 'Edit')
  await inDialog(page, 'No')
  // "Full Access" would have turned on this right as well. After "No" it has to be as it was.
  expect(await page.getByRole('group', { name: 'Claims & Financials' }).getByRole('switch', { name: 'View' }).isChecked()).toBe(false)

  await app.platform.answers({ key: 'kinfold', method: 'POST', status: 500, times: 1 })
  await flip(page, 'Labs', 'View')
  await page.getByText('An error occurred while updating member\'s permissions.').waitFor()
  // The flip turned "Labs" off, and the platform refused. The switch goes back to on, which is
  // what the platform still holds.
  expect(await page.getByRole('group', { name: 'Labs' }).getByRole('switch', { name: 'View' }).isChecked(), 'as the platform has it').toBe(true)
  const saved = (await app.platform.requests('kinfold')).filter(({ method }) => method === 'POST')
  expect(saved.map(({ path }) => path)).toEqual(['v1.1/api/kinfold/111/', 'v1.1/api/kinfold/112/'])
  // A save sends the rights that remain and not the change: "Labs" is off, so it is simply missing
  // from the body.
  expect(saved[0]!.body.permissions).toEqual({ 20: 1 })
})

test('whoever corrects a refused address finds the rights that they have chosen', async () => {
  const page = await open('/kinfold/add/')
  await page.getByLabel('First Name').fill('Vito')
  await page.getByLabel('Last Name').fill('Grant')
  await page.getByLabel(/^Relationship/).click()
  await page.getByRole('option', { name: 'Friend' }).click()
  await page.getByLabel(/^Email/).fill('taken@sample.test')
  await press(page, 'Next')
  // Chosen before the address is refused and never touched again. The rights in the second
  // invitation therefore show that they outlived the way back to the form.
  await flip(page, 'Labs', 'View')
  await press(page, 'Send Invite')
  await page.getByText('This email is taken.').waitFor()
  await page.getByLabel(/^Email/).fill('vito@sample.test')
  await press(page, 'Next')
  await press(page, 'Send Invite')
  await page.getByText('Vito Grant has been notified').waitFor()
  // The first request is the refused one, so it is passed over.
  const [, invitation] = await app.platform.requests('kinfold_family_member_invite')
  expect(invitation!.body).toMatchObject({ invitee_email: 'vito@sample.test', invite_permissions: { 14: 1 } })
})

test('access that looks withdrawn and isn\'t says so beside the switch, and an invitation shows what it shares', async () => {
  const page = await open('/kinfold/profile/112/', DESKTOP)
  const all = page.getByRole('group', { name: 'Full Access' }).getByRole('switch', { name: 'View' })
  // On and off again leaves the rights as they were, so there is nothing to save, and the message
  // explains what remains in force.
  await all.click()
  await all.click()
  const message = page.getByText('Omar Fenwick still has the access you saved before.')
  await message.waitFor()
  // `boundingBox` measures from the top of the window, so a `y` below its height means that the
  // message begins in sight without scrolling.
  expect((await message.boundingBox())!.y).toBeLessThan(DESKTOP.height)
  // Wait longer than the delay with which changes are sent.
  await page.waitForTimeout(1_500)
  expect((await app.platform.requests('kinfold')).filter(({ method }) => method === 'POST')).toEqual([])

  // `permissions` is empty and `invite_permissions` has a single entry. The one switch that is on
  // can therefore only come from the invitation.
  await app.platform.answers({
    key: 'kinfold_family_member_invite', method: 'GET', status: 200,
    body: { data: { invite_id: 9, first_name: 'Ida', status: 'PENDING', permissions: {}, invite_permissions: { 14: 1 } } },
  })
  await page.evaluate(() => { location.hash = '/kinfold/permissions/?inviteId=9' })
  await page.getByRole('heading', { name: 'Ida' }).waitFor()
  const shared = page.getByRole('switch', { checked: true })
  expect(await shared.count()).toBe(1)
})

test('access that was taken away stays so, in another tab and after a reload', async () => {
  const page = await open('/kinfold/profile/111/', DESKTOP)
  const labs = (tab: Page) => tab.getByRole('group', { name: 'Labs' }).getByRole('switch', { name: 'View' })
  expect(await labs(page).isChecked()).toBe(true)
  // A page of the same context shares cookies and storage with the first one, so the member is
  // signed in there, too.
  const other = await page.context().newPage()
  await other.goto(page.url())
  await flip(other, 'Labs', 'View')
  // The reload follows the flip at once, so the change has to be sent even though its page is
  // going away.
  await other.reload()
  await labs(other).waitFor()
  expect(await labs(other).isChecked()).toBe(false)

  // Tells the first tab to look again. It still shows "Labs" as on, and its next save would
  // otherwise give that right back.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.waitForFunction(() => !document.querySelector('main [role=switch]:disabled'))
  await flip(page, 'Claims & Financials', 'View')
  // Leaving the app right after the flip checks once more that a waiting change is sent.
  await page.goto('about:blank')
  const saved = (await app.platform.requests('kinfold')).filter(({ method }) => method === 'POST')
  // The second save keeps what the other tab did: it adds 2 to the rights of the first and brings
  // nothing else back.
  expect(saved.map(({ body }) => body.permissions)).toEqual([{ 20: 1 }, { 2: 1, 20: 1 }])
})

test('a health summary is saved with its parts, nobody goes on to an account past a refused change, and rights that go with an invitation outlive a look at another tab', async () => {
  const page = await open('/kinfold/profile/106/', DESKTOP, 'alma')
  await page.getByRole('group', { name: 'Vitals' }).waitFor()
  // No switch has been touched; opening the profile is enough to cause a save. The wait lets its
  // delay pass.
  await page.waitForTimeout(1_500)
  const saved = (await app.platform.requests('kinfold')).filter(({ method }) => method === 'POST')
  // The summary's parts are all sent in a single save, as 3 to 13 with the value 1.
  expect(saved.map(({ body }) => body.permissions)).toEqual([{ 3: 1, 4: 1, 5: 1, 6: 1, 7: 1, 8: 1, 9: 1, 10: 1, 11: 1, 12: 1, 13: 1 }])

  // The member stays here: in the other account they would miss the error.
  await app.platform.answers({ key: 'kinfold', method: 'POST', status: 500, times: 1 })
  await flip(page, 'Labs', 'View')
  // Pressed while the change may still be waiting, so the app has to hear the answer before it
  // moves to the other account.
  await press(page, 'View Account')
  await page.getByText('An error occurred while updating member\'s permissions.').waitFor()

  // This answer about Ben holds no rights at all, so each time the page reads it again, the
  // platform knows nothing of the choice made below.
  await app.platform.answers({
    key: 'kinfold', method: 'GET', status: 200, body: { data: { kinfold_id: 101, first_name: 'Ben', status: 'ATTESTATION_SIGNED' } },
  })
  await page.evaluate(() => { location.hash = '/kinfold/profile/101/?showPermissions=true' })
  await flip(page, 'Labs', 'View')
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  // Gives the second reading time to arrive. Checked at once, the switch would be on whether or
  // not that answer overwrites the choice.
  await page.waitForTimeout(500)
  expect(await page.getByRole('group', { name: 'Labs' }).getByRole('switch', { name: 'View' }).isChecked()).toBe(true)
})

test('a young child has an account at once; for an older one a parent signs', async () => {
  const page = await open('/kinfold/')
  // Fills in the form for a daughter of the given age and passes its dialog. What comes after
  // depends on the age, so it is left to the caller.
  const add = async (name: string, age: number) => {
    await page.locator('#add-member').click()
    await page.getByLabel('First Name').fill(name)
    await page.getByLabel('Last Name').fill('Fenwick')
    await page.getByLabel(/^Relationship/).click()
    await page.getByRole('option', { name: 'Daughter' }).click()
    await page.getByLabel('Yes').check()
    await page.getByLabel('Date of birth').fill(birthday(age))
    await press(page, 'Next')
    await inDialog(page, 'Next')
  }
  // The form stays while the app still loads what comes next.
  await page.getByText('Rosa Delgado invited you').waitFor()
  // The next introduction is held back for 4 seconds. The buttons pressed below only appear after
  // it, and each press waits for its button.
  await app.platform.answers({ key: 'memberInteraction', method: 'GET', status: 200, delay: 4_000, times: 1, body: { data: MET } })
  await add('Mia', 5)
  await press(page, 'Got It!')
  await press(page, 'Next')
  await page.waitForURL(/#\/kinfold\/.*tab=family/)
  await page.getByText('Mia Fenwick').waitFor()
  // The slow step in between must not lead to a second invitation.
  expect(await app.platform.requests('kinfold_family_member_invite')).toHaveLength(1)

  await page.getByRole('button', { name: 'Activity', exact: true }).click()
  await add('Lea', 15)
  // At 15 there is a choice that didn't come up at 5; here the parent keeps the account. The
  // apostrophe is the curved one, as on the page, because the name has to match exactly.
  await inDialog(page, 'Nevermind, I’ll manage their account')
  // Pressed too early on purpose: without the acceptance, the form has to say what is missing and
  // stay.
  await press(page, 'Authorize')
  await page.getByText('Please Accept Attestation.').waitFor()
  await page.getByLabel('Accept Attestation').check()
  // A typed name takes the place of a drawn signature.
  await press(page, 'Type your name instead')
  await page.getByLabel('Full name').fill('Ada Fenwick')
  await press(page, 'Authorize')
  await page.getByText('Nice! You’ve added Lea').waitFor()
  expect(await page.getByText('Sign your name to authorize').count(), 'nothing is missing any more').toBe(0)
})

test('each page knows the person it was opened for and nobody from before, and the form of an invited one keeps what was typed', async () => {
  const page = await open('/kinfold/', DESKTOP, 'alma')
  const card = (name: RegExp) => page.getByRole('complementary').getByRole('button', { name }).click()
  const name = page.getByLabel('First Name')
  // After each person's page, the form for a new member has to be empty. The name passed to
  // `expect` tells which person was left behind if it isn't.
  for (const person of ['Cora Marsh', 'Nell Marsh-Delaney']) {
    await card(new RegExp(person))
    await page.getByRole('heading', { name: person }).waitFor()
    await page.getByRole('navigation').getByText('Add Member').click()
    expect(await name.inputValue(), person).toBe('')
  }

  const isAbout = (person: string) => page.getByRole('heading', { name: person }).waitFor()
  await card(/Nell Marsh-Delaney/)
  await isAbout('Nell Marsh-Delaney')
  // Each move waits for its heading, so that both people are in the history before `goBack` is
  // called.
  await card(/Cora Marsh/)
  await isAbout('Cora Marsh')
  await page.goBack()
  await isAbout('Nell Marsh-Delaney')
  await page.getByRole('navigation').getByText('Add Member').click()
  await name.waitFor()

  await card(/Ida Marsh/)
  await page.waitForURL(/inviteId=202/)
  const email = page.getByLabel('Email')
  await email.fill('idalia@sample.test')
  // Leaving with a changed address raises a question, and "Cancel" keeps the member in the form
  // with what was typed.
  await card(/Cora Marsh/)
  await inDialog(page, 'Cancel')
  await page.getByLabel('No', { exact: true }).check()
  await press(page, 'Next')
  await page.waitForURL(/#\/kinfold\/permissions\//)
  await press(page, 'Back to Add Member')
  // The permissions are a page of their own, so the address has to survive the way there and back.
  expect(await email.inputValue()).toBe('idalia@sample.test')
  await press(page, 'Next')
  await press(page, 'Re-Send Invite')
  await press(page, 'Got It!')
  await page.waitForURL(/#\/kinfold\/\?/)
})

test('the browser\'s "Back" leads to nobody who was removed', async () => {
  const page = await open('/dashboard/', undefined, 'alma')
  // The wait for the dashboard is also a check. The second call follows `goBack`, so it passes
  // only if "Back" skips the person who was removed.
  const openCard = async (name: RegExp) => {
    await page.waitForURL(/#\/dashboard\//)
    await page.evaluate(() => { location.hash = '/kinfold/?tab=family' })
    await page.getByRole('button', { name }).click()
  }
  await openCard(/Nell Marsh-Delaney/)
  await press(page, 'Remove Family Member')
  await inDialog(page, 'Remove Suggestion')
  await page.waitForURL(/#\/kinfold\/\?/)
  await page.goBack()

  await openCard(/Ida Marsh/)
  await page.getByLabel('No', { exact: true }).check()
  await press(page, 'Next')
  await press(page, 'Remove Family Member')
  await inDialog(page, 'Yes, I\'m Sure')
  // The dialog can have more than one element with this text, and `last` settles which one is
  // pressed.
  await page.getByRole('dialog').getByText('Close', { exact: true }).last().click()
  await page.waitForURL(/#\/kinfold\/\?/)
  // "Back" leads to the form of the removed invitation, which at once leads on to the feed.
  await page.goBack()
  await page.waitForURL(/#\/kinfold\/\?/)
})

test('a link fills in neither whose account is handed over nor to which address', async () => {
  // The link names another person and another address than the account it points to. Only `uuid`
  // may decide, so the page has to show Ben and the address of his account.
  const page = await open('/kinfold-account-management/?uuid=ben&name=Eve&email=thief@elsewhere.test', undefined, 'alma')
  await page.getByText('Ben is now eligible').waitFor()
  expect(await page.getByLabel(/^Email/).inputValue()).toBe('ben@sample.test')
})

test('a child takes the account over, and signs in with the new password', async () => {
  // Opened with `app.open`, without the helper above, because the child isn't signed in here.
  const page = await app.open('/minor-access/u1/ok/take-access/')
  await page.getByLabel('New Password').fill('N3wer!pass')
  await page.getByLabel('Confirm Password').fill('N3wer!pass')
  // Waits until the rule about common passwords is reported as met before the form is sent.
  await page.getByText('not a common password: done').waitFor()
  await press(page, 'Start Using My Account')
  await page.getByText('here.').click()
  await press(page, 'Continue to log in')
  await page.getByLabel(/^Email/).fill('iris@sample.test')
  // Typed by hand instead of using `signIn`, because only the new password proves that the change
  // took effect. Reaching the dashboard shows that it did.
  await page.getByLabel(/^Password/).fill('N3wer!pass')
  await press(page, 'Log in')
  await page.waitForURL(/#\/dashboard\//)
})
