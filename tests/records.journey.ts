/*
 * Browser tests of a member's health records: lab results, the clinical summary with its sharing
 * and download, documents, diagnoses, relatives, allergies and the claims timeline. A test signs
 * in through openAt, which then moves to a route by its hash, and works the page through
 * accessible names as a member would. The platform behind the app is steered with answers, which
 * prepares a reply ahead of the step that asks for it, and read back with requests, which tells
 * what the app has sent. The order of lines therefore matters: a reply prepared too late misses
 * its request.
 */
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { DESKTOP, HEALTH_INTRODUCTIONS, signIn, useApp } from './app'

const app = useApp()
// The promise is returned, so vitest waits for it before a test opens its first page.
beforeEach(() => app.platform.hasMet(...HEALTH_INTRODUCTIONS))

/**
 * Signing in ends on the dashboard by itself, so the address is changed only after that; a hash
 * set sooner could be replaced by the sign-in's own move. The page is returned before the route
 * has necessarily been drawn, so the tests wait for something on it.
 */
async function openAt(address: string, member?: string, viewport?: typeof DESKTOP) {
  const page = await app.open('/', viewport)
  await signIn(page, member)
  await page.waitForURL('**/dashboard/**')
  await go(page, address)
  return page
}
/**
 * Changing the hash loads no new document, so whatever the app holds in memory survives, unlike
 * after page.reload().
 */
const go = (page: Page, address: string) => page.evaluate((hash) => { location.hash = hash }, address)
/**
 * A string matches any button whose name contains it, in upper or lower case, and the first one in
 * the page is taken. Names that could also match an earlier button need an anchored pattern such
 * as /^Vitals/.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()

test('a new result is opened, counts as seen, and leads back to where it stood', async () => {
  const page = await openAt('/health-id/labs/')
  await page.getByPlaceholder('Search by panel or test').fill('a1c')
  // The member is back in the list before the platform has marked the result as seen.
  await app.platform.answers({ key: 'mark_labs_visited', status: 200, delay: 1_000, times: 1 })
  await press(page, /Diabetes Check/)
  // The accessible name begins with "New Results" only while the result counts as unseen. The
  // anchored pattern after goBack relies on this: it can't match as long as those words stand in
  // front.
  await press(page, /^New Results Hemoglobin A1c/)
  await page.getByRole('heading', { name: 'Hemoglobin A1c' }).waitFor()
  await page.getByText('4 - 5.6 %').waitFor()
  await page.goBack()
  await page.getByRole('button', { name: /^Hemoglobin A1c/ }).waitFor()
  expect(await page.getByPlaceholder('Search by panel or test').inputValue()).toBe('a1c')
  // One request for the whole test means that the way back showed the list the app already had,
  // instead of loading it again.
  expect(await app.platform.requests('labs')).toHaveLength(1)
})

test('a result never stands in an address: a reload leads back to the list, and so does a link with an invented one', async () => {
  const page = await openAt('/health-id/labs/', undefined, DESKTOP)
  await press(page, /Diabetes Check/)
  await press(page, /^New Results Hemoglobin A1c/)
  await page.getByText('4 - 5.6 %').waitFor()
  const openTodos = async () => {
    await page.getByText(/notifications & to-dos/).click()
    await page.getByRole('heading', { name: 'To-do List' }).waitFor()
  }
  await openTodos()
  // A locator is looked up anew at each use, so this one still works after the reload further
  // down. It is limited to the main region to leave out buttons of the same name elsewhere.
  const back = page.getByRole('main').getByRole('button', { name: 'Back to Labs' })
  await back.click()
  await page.getByText('4 - 5.6 %').waitFor()

  // The same way back as before, but with a reload in between: the to-do page then no longer knows
  // the result, and "Back to Labs" ends at the list with its search field.
  await openTodos()
  await page.reload()
  await back.click()
  const list = page.getByPlaceholder('Search by panel or test')
  await list.waitFor()

  const invented = { back: 'lab_detail', params: { report: { id: 1, name: 'Invented', test_results: [{ id: 1, value: '9' }] } } }
  // The parameters are encoded twice, so "{" becomes "%7B" and then "%257B". One decoding still
  // leaves a valid address, and the second gives back the JSON.
  await go(page, `/todos/?params=${encodeURIComponent(encodeURIComponent(JSON.stringify(invented)))}`)
  await back.click()
  await list.waitFor()
  // count() doesn't wait, so a zero means something only because the list has been waited for
  // first.
  expect(await page.getByText('Invented').count()).toBe(0)
})

test('a vital is added to the summary, after the platform has refused it once, and a summary that fails then leaves the page open', async () => {
  const page = await openAt('/health-id/clinical/')
  await press(page, 'Add to Vitals')
  await page.getByLabel(/Select Vital/).click()
  await page.getByRole('option', { name: 'Heart Rate' }).click()
  await page.getByLabel(/^Heart Rate/).fill('64')
  await press(page, 'Add Another Vital')
  // The first row has such a field as well; last() takes the one in the row just added.
  await page.getByLabel(/Select Vital/).last().click()
  // Heart Rate is taken by the first row, so the second one shows it but doesn't let it be chosen.
  expect(await page.getByRole('option', { name: 'Heart Rate' }).isDisabled()).toBe(true)
  // Closes the open list without a choice. The second row stays empty, and saving has to work all
  // the same.
  await page.keyboard.press('Escape')
  // The refusal holds for one request. The form must keep the 64, because the second Save is
  // pressed without typing anything again.
  await app.platform.answers({ key: 'vitals_add', status: 400, times: 1, body: { data: { non_field_errors: ['Not this one.'] } } })
  await press(page, 'Save')
  await page.getByText('Not this one.').waitFor()
  // Prepared between the two saves, so that it hits the loading of the summary that follows the
  // successful one. Vitals then offers "Try Again", and the value comes from the platform on the
  // second attempt.
  await app.platform.answers({ key: 'clinical_summary_overview', status: 500, times: 1 })
  await press(page, 'Save')
  await press(page, /^Vitals/)
  await press(page, 'Try Again')
  await page.getByText('64 bpm').waitFor()
})

test('a summary that can\'t be loaded says so, and offers neither an empty record nor sharing; it shows without labs', async () => {
  await app.platform.answers({ key: 'clinical_summary_overview', status: 400, times: 1 })
  // Without times, this failure isn't used up by the first request. Labs are still failing when
  // the summary is shown after "Try Again". Both replies are prepared before the page is opened,
  // because opening it loads them.
  await app.platform.answers({ key: 'labs', status: 500 })
  const page = await openAt('/health-id/clinical/', 'ada', DESKTOP)
  await page.getByText('Your health summary could not be loaded.').waitFor()
  expect(await page.getByRole('button', { name: 'Share' }).count()).toBe(0)
  await press(page, 'Try Again')
  // Five allergies prove that the real record has arrived and not an empty one.
  await page.getByRole('button', { name: /^Allergies 5/ }).waitFor()
})

test('a provider who isn\'t listed is added by hand, and the half-filled form goes on with them', async () => {
  const page = await openAt('/health-id/clinical/encounters/add/')
  await page.getByRole('textbox', { name: 'Date Recorded' }).fill('12/05/2025')
  await page.getByLabel('Instructions').fill('Rest')
  await press(page, /^Select Physician/)
  // The first search fails, which brings up the "Please refresh" link; the search that the link
  // repeats gets the platform's usual answer, and the manual way is offered.
  await app.platform.answers({ key: 'doctor_type_ahead_new', status: 500, times: 1 })
  await page.getByPlaceholder('Search by name').fill('Mona Sand')
  await page.getByRole('link', { name: 'Please refresh' }).click()
  await press(page, 'Add Healthcare Provider Manually')
  // Going back without adding a provider leads to the form.
  await press(page, /^Back/)
  await press(page, /^Select Physician/)
  await page.getByPlaceholder('Search by name').fill('Mona Sand')
  await press(page, 'Add Healthcare Provider Manually')
  // Fills one step of the provider form by its labels, in the order in which they are written, and
  // moves on. The next call has to name the fields of the following step.
  const enter = async (fields: Record<string, string>) => {
    for (const [label, text] of Object.entries(fields)) await page.getByLabel(label).fill(text)
    await press(page, 'Next')
  }
  await enter({ 'First Name': 'Mona', 'Last Name': 'Sand', 'Zip Code': '35203' })
  await enter({ 'Practice Name': 'Sand Practice', 'Address Line 1': '1 Main Street', 'Phone Number': '2055550123' })

  await page.getByRole('dialog').getByText('Mona Sand').waitFor()
  await page.keyboard.press('Escape')
  // The encounter form is still open after this, as the lines below go on filling it.
  await press(page, 'Cancel')
  await page.getByLabel('Visit Type').click()
  await page.getByRole('option', { name: 'Sick Visit' }).click()
  await page.getByLabel('Follow Up Plan').fill('Call in a week')
  await press(page, 'Save')
  // The number in the name includes the encounter just saved.
  await press(page, /^Recent Encounters 6/)
  await page.getByText('Physician: Mona Sand').waitFor()
  // The default stands in when no request was sent, so the comparison fails with a readable
  // difference instead of an error while destructuring. "Rest" was typed before the detour to the
  // provider, so its arrival shows that the half-filled form was kept.
  const [{ body } = { body: {} }] = await app.platform.requests('encounters_add')
  expect(body).toMatchObject({ follow_up_instructions: 'Rest', visit_type: 'Sick Visit' })
  // A reload after saving must not open the form again. The summary is waited for first, since the
  // count of dialogs would also be zero on a page that is still loading.
  await page.reload()
  await page.getByRole('button', { name: /^Recent Encounters/ }).waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('the summary is sent to a relative, who then stands in its history', async () => {
  const page = await openAt('/health-id/clinical/', 'ada', DESKTOP)
  await press(page, 'Share')
  await page.getByLabel('I want to share this with').click()
  await page.getByRole('option', { name: 'Thomas Fenwick' }).click()
  await page.getByRole('group').getByText('Labs', { exact: true }).click()
  // Limited to POST, so that reading under the same key isn't refused. The second Send goes out
  // with the form unchanged.
  await app.platform.answers({ key: 'clinical_summary_share', method: 'POST', status: 400, times: 1, body: { data: { email: ['This address bounced.'] } } })
  await press(page, 'Send')
  await page.getByText('This address bounced.').waitFor()
  await press(page, 'Send')
  await press(page, 'NOT NOW')
  await page.waitForURL('**/health-id/clinical/?**')
  // "Back" doesn't lead to the form that was sent.
  await page.goBack()
  // The pattern ends without a query, unlike the address before, so it tells the earlier entry in
  // the history from the page that followed the sending.
  await page.waitForURL('**/health-id/clinical/')
  await press(page, 'Share')
  await press(page, 'View History')
  await page.getByRole('dialog').getByText('Husband').waitFor()
  const sent = await app.platform.requests('clinical_summary_share')
  // The refused request is recorded too, so the last one counts. toMatchObject compares arrays in
  // full: a twelfth section or a single physician would fail here.
  expect(sent.at(-1)?.body).toMatchObject({ first_name: 'Thomas', sections: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11], physicians: [] })
})

test('who limits the summary names a day, and one provider less takes no other along', async () => {
  const page = await openAt('/health-id/clinical/download/', 'max')
  await page.getByText('Specific Timeframe').click()
  await page.getByRole('group').getByText('Emil Hartmann').click()
  // Pressed with a timeframe chosen but no day given. The app sends nothing and puts the focus on
  // the first of the two dates.
  await press(page, 'Download')
  const start = page.getByRole('textbox', { name: 'Starting from' })
  // The focus moves some time after the click, hence the poll. The comparison runs inside the
  // page, because an element can't be handed over to the test.
  await expect.poll(() => start.evaluate((field) => field === document.activeElement)).toBe(true)
  await page.getByRole('textbox', { name: 'Ending on' }).fill('06/30/2024')
  await press(page, 'Download')
  await page.waitForURL('**/health-id/clinical/')
  const [sent] = await app.platform.requests('clinical_summary_share')
  // One day is enough, so "Starting from" stays empty. The pattern accepts 2024-06-30 and also
  // 2024-07-01, should a time zone shift the day. Forty providers are left after one was taken
  // out.
  expect(sent?.body).toMatchObject({ to_date: expect.stringMatching(/^2024-0/), physicians: { length: 40 } })
})

test('on paper a list has the whole sheet, and its last row is there', async () => {
  const page = await openAt('/health-id/allergies/')
  await page.getByText('Pollen').waitFor()
  // page.pdf() gives a Node Buffer, while pdf.js asks for a plain Uint8Array. Pollen has been
  // waited for above, or the sheet could be printed before the list is filled.
  const paper = await getDocument({ data: new Uint8Array(await page.pdf({ format: 'A4', landscape: true, margin: { top: '1cm', bottom: '1cm' } })) }).promise
  // pdf.js counts pages from 1, so numPages is also the number of the last page.
  const { items } = await (await paper.getPage(paper.numPages)).getTextContent()
  // Text content can also hold markers without a str, which count as empty here.
  const words = items.map((item) => 'str' in item ? item.str : '').join(' ')
  // Compared as one array, so a failure shows all three findings at once: at most two pages, the
  // row present, and the skip link absent from the paper.
  expect([paper.numPages <= 2, words.includes('Pollen'), words.includes('Skip to')]).toEqual([true, true, false])
})

test('a timeframe limits what a search has found, and a link can\'t call a document by another name', async () => {
  const page = await openAt('/health-id/clinical/medical/', 'ada', DESKTOP)
  const search = page.getByPlaceholder('Find a document')
  await search.fill('letter')
  await search.press('Enter')
  await expect.poll(() => page.getByText(/^Added /).count()).toBe(2)
  // Counted back from today: one of the two letters was added within these thirty days and the
  // other earlier, so the count falls from 2 to 1.
  const monthAgo = new Date(Date.now() - 30 * 86_400_000)
  await page.getByRole('textbox', { name: 'Starting from' })
    .fill(monthAgo.toLocaleDateString('en-US', { month: '2-digit', day: '2-digit', year: 'numeric' }))
  await expect.poll(() => page.getByText(/^Added /).count()).toBe(1)
  // Reversed dates aren't applied, also not by the next search.
  await page.getByRole('textbox', { name: 'Ending on' }).fill('06/29/2024')
  await page.getByText('End date should be greater than or equal to start date').waitFor()
  // An empty search would find more if the start date were dropped along with the refused end
  // date. The count of 1 shows that the last valid timeframe still holds.
  await search.fill('')
  await search.press('Enter')
  await expect.poll(() => page.getByText(/^Added /).count()).toBe(1)
  await search.fill('nowhere')
  await search.press('Enter')
  await page.getByText('You do not have any medical documents that match the filter criteria.').waitFor()
  await page.getByRole('button', { name: 'Add Document' }).waitFor()
  // A cleared search text no longer counts, also without Enter.
  await search.fill('')
  // Emptying the end date makes the timeframe valid again and applies it. If "nowhere" still
  // counted, the result would be 0.
  await page.getByRole('textbox', { name: 'Ending on' }).fill('')
  await expect.poll(() => page.getByText(/^Added /).count()).toBe(1)
  // The link claims one name for document 1, but the heading has to show the name under which the
  // platform keeps it.
  await go(page, '/medical-doc-share/?medicalDocId=1&medicalDocName=Vaccination%20Card')
  await page.getByRole('heading', { name: 'Share Hospital Discharge Letter' }).waitFor()
})

test('filters that can\'t be stay open with what is wrong, and a question that a link asks is asked once', async () => {
  const page = await openAt('/dashboard/')
  // The locators are created before their pages are open, which is fine since they are looked up
  // at use. "as const" keeps each pair a tuple, so that address is a string and filtered a
  // locator.
  for (const [address, filtered] of [
    ['/health-id/clinical/', page.getByRole('heading', { name: 'Health Summary', exact: true })],
    ['/health-id/clinical/medical/', page.getByText('You do not have any medical documents that match the filter criteria.')],
  ] as const) {
    await go(page, address)
    await press(page, /^filter/i)
    const end = page.getByRole('textbox', { name: 'Ending on' })
    await page.getByRole('textbox', { name: 'Starting from' }).fill('06/30/2024')
    await end.fill('06/29/2024')
    await press(page, /done/i)
    await page.getByText('End date should be greater than or equal to start date').waitFor()
    // Start and end on the same day are allowed: 06/30 to 06/30 passes, where 06/29 as the end was
    // refused.
    await end.fill('06/30/2024')
    await press(page, /done/i)
    await filtered.waitFor()
  }

  await go(page, '/care-need/1/?isShowModal=true')
  await page.getByRole('dialog').waitFor()
  // The address loses its isShowModal parameter once the dialog is open, so loading it again has
  // nothing left to ask.
  await page.waitForURL('**/care-need/1/')
})

test('a diagnosis can be saved again once another field than the refused one has changed', async () => {
  const page = await openAt('/health-id/clinical/')
  await press(page, /^Diagnoses/)
  await press(page, /^Migraine/)
  await app.platform.answers({ key: 'member_hld_edit', method: 'PUT', status: 400, times: 1, body: { data: { severity: ['Not for this status.'] } } })
  await press(page, 'Save')
  await page.getByText('Not for this status.').waitFor()
  // Severity, the refused field, is left as it is. Changing the treatment must be enough for Save
  // to send the diagnosis again.
  await page.getByLabel('Treatment').fill('Rest')
  await press(page, 'Save')
  await page.getByText('You’ve successfully updated your diagnosis.').waitFor()
})

test('whoever changes a diagnosis that is gone can look for it and add it anew', async () => {
  const page = await openAt('/health-id/clinical/')
  await press(page, /^Diagnoses/)
  // Prepared after the list is open, because pressing an entry is what reads the single diagnosis.
  // Only that reading fails, and the dialog then offers the search instead of the entry.
  await app.platform.answers({ key: 'member_hld_edit', method: 'GET', status: 404, times: 1 })
  await press(page, /^Migraine/)
  await page.getByText('Invalid member diagnose').waitFor()
  await page.getByRole('dialog').getByText('Asthma').click()
  await press(page, 'Next')
  await page.getByText('Please fill in the information to add Asthma').waitFor()
})

test('a mother stays the mother when she is changed, keeps the address just added, and is asked for nothing once she has died', async () => {
  const page = await openAt('/family-history/')
  await press(page, /^Margaret/)
  await page.getByRole('textbox', { name: 'Email' }).fill('margaret@sample.test')
  await press(page, 'Send Invite')
  await press(page, 'Ok')
  await press(page, /^Margaret/)
  await press(page, /^Edit$/)
  const email = page.getByRole('textbox', { name: 'Email Address' })
  await email.waitFor()
  // The address was typed only into the invitation, so finding it here shows that the relative was
  // updated with it.
  expect(await email.inputValue()).toBe('margaret@sample.test')
  await email.fill('')
  await page.getByRole('textbox', { name: 'Date of Birth' }).fill('')
  // With a date of death, the form accepts an empty email and an empty date of birth, both cleared
  // just above.
  await page.getByRole('textbox', { name: 'Date of Death' }).fill('01/16/2019')
  await press(page, 'Update without an Invite')
  // The dialog has to be gone before Margaret is pressed again, or the click could meet the old
  // one.
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press(page, /^Margaret/)
  await page.getByText('We don\'t have any details about your Mother Margaret. You can fill out the information yourself.').waitFor()
  expect(await page.getByRole('button', { name: /Invite|Reminder/ }).count()).toBe(0)
})

test('relatives are there even when the member’s own profile fails', async () => {
  const page = await openAt('/family-history/')
  await page.getByRole('button', { name: /^Margaret/ }).waitFor()
  // Prepared after a first good load, so that signing in isn't affected. It has no limit, so the
  // profile keeps failing after the reload, and the error and the relatives must appear side by
  // side.
  await app.platform.answers({ key: 'profile', method: 'GET', status: 500 })
  await page.reload()
  await page.getByText('An error occurred while fetching family history tree.').waitFor()
  await page.getByRole('button', { name: /^Margaret/ }).waitFor()
})

test('whoever has gone back meanwhile hears that an allergy was refused', async () => {
  const page = await openAt('/health-id/allergies/')
  await press(page, 'Add Allergy')
  await page.getByLabel('Allergy Name').click()
  await page.getByRole('option', { name: 'Eggs' }).click()
  // The second of delay leaves time to go back before the refusal arrives, so the message has to
  // appear on the list instead of the form.
  await app.platform.answers({ key: 'allergy_add', status: 400, delay: 1_000, times: 1, body: { data: { allergy: ['Not this one.'] } } })
  await press(page, 'Save')
  await page.goBack()
  await page.getByRole('button', { name: 'Add Allergy' }).waitFor()
  await page.getByText('Not this one.').first().waitFor()
})

test('whoever may only read opens no form, not even by its address', async () => {
  const page = await openAt('/health-id/allergy/add/', 'lea')
  await page.getByText('You’re not authorized to view this information for this user.').waitFor()
})

test('a link to a claim opens its entry in the timeline, and the way back from its costs ends there', async () => {
  const page = await openAt('/health-id/timeline/?claimId=821')
  const entry = page.getByRole('button', { name: /Heart Checkup/, expanded: true })
  // Gives the distance of the entry from the top of the window in whole pixels. An entry that
  // isn't visible has no box and counts as 0, so a poll simply goes on.
  const place = async () => Math.round((await entry.boundingBox())?.y ?? 0)
  // With -1 digits, toBeCloseTo allows a difference of less than 5, so 96 to 104 pass and 105
  // doesn't. Polling covers the time that scrolling takes.
  await expect.poll(place).toBeCloseTo(100, -1)
  const asked = async () => (await app.platform.requests('medical_history')).length
  const before = await asked()
  await press(page, 'View Financials')
  await page.waitForURL('**/claims-list/?claimIds=821**')
  await press(page, /^Back/)
  await expect.poll(place).toBeCloseTo(100, -1)
  // No further request for the history: coming back uses the timeline that was already loaded.
  expect(await asked()).toBe(before)

  // The browser's Back also leads to the claim's entry.
  const next = page.locator('#entry-5096')
  await next.getByRole('button').first().click()
  await next.getByRole('button', { name: 'View Financials' }).click()
  await page.waitForURL('**/claims-list/?claimIds=820**')
  await page.goBack()
  // The entry was opened by hand and not by the address first used, which named claim 821. It must
  // be found open again, at the same height.
  await next.getByRole('button', { expanded: true }).waitFor()
  await expect.poll(async () => Math.round((await next.boundingBox())?.y ?? 0)).toBeCloseTo(100, -1)

  // Each claim in the list leads to its own entry, not to the one that the list was opened from.
  await press(page, 'View Financials')
  const latest = page.locator('#claim-900')
  await latest.getByRole('button').click()
  await latest.getByRole('button', { name: 'View on Health Timeline' }).click()
  await page.getByRole('button', { name: /Follow-Up Visit/, expanded: true }).waitFor()
})
