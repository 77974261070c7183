/*
 * Tests adding and changing insurance plans, above all where answers are lost, logins are refused
 * or plans change in another tab. `open` runs the controller in an effect scope with faked
 * services and waits for its first load; `fillIn` builds on it with a new plan that is ready to
 * send. The order of the lists given to them matters, since each request for the member's plans
 * takes the next one.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { EffectScope } from 'vue'
import '@/services'
import { isTypedAtStake } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/shared/commonUtils/later'
import { AddEditInsuranceCtrl } from './AddEditInsuranceCtrl'

// Leaving leads nowhere here, so a test can look at the form after a save.
vi.mock('@/core/openPage', () => ({ leadBack: async () => {}, leaveFor: async () => {} }))
// The opener says "Expired" in every test, but that counts only when a plan is edited. New plans
// still ask for their status.
vi.mock('@/core/wayBack', async (original) => ({
  ...await original<object>(), readWayBack: () => ({ params: { status: 'Expired' } }),
}))

/**
 * No answer at all, so the plan may or may not have been saved.
 */
const lost = () => Promise.reject(new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'POST', params: {} } }))
const setScraperFlag = vi.fn()
const refreshProfileCache = vi.fn(async () => {})
const showSuccessToast = vi.fn()
const askForCode = vi.fn(async () => {})

let page: EffectScope
// Stopping the scope closes the form, so that it doesn't live on into the next test.
afterEach(() => page.stop())
/** `lists` are the member's plans, one list for each request. */
async function open(payorService: object, lists: object[][], params = {}) {
  // Clears the recorded calls of the shared mocks but keeps what they do.
  vi.clearAllMocks()
  // The last list also answers all further requests: with lists A and B, the requests get A, B, B
  // and so on.
  const getInsurancePayors = vi.fn().mockResolvedValue(lists.at(-1))
  for (const list of lists) getInsurancePayors.mockResolvedValueOnce(list)
  page = effectScope()
  const vm = page.run(() => AddEditInsuranceCtrl({
    ...Orvia.services, imageCache: { precache() {} }, mixPanelService: { trackEvent() {} }, profileService: { refreshProfileCache, setScraperFlag },
    commonUtils: { encryptDataInRSA: async () => 'secret', getExpectedExceptionStatusCodes: () => [], showSuccessToast },
    insurancePayorsService: { askForCode, getInsurancePayors }, payorService,
  } as unknown as Services, { params } as never))!
  await flushPromises()
  return vm
}
/**
 * `getEmptyPayor` answers null, so `save` goes on to add the plan rather than stopping at an
 * insurer without a connection.
 */
async function fillIn(addMemberPayor: () => Promise<unknown>, ...lists: object[][]) {
  const vm = await open({ addMemberPayor, getEmptyPayor: async () => null }, lists)
  Object.assign(vm.data, {
    payor: { id: 72, name: 'Corwen Health', scraper_integrated: true }, healthInsurancePlan: { id: 722 },
    insuranceStatus: OV_CONSTANTS.INSURANCE_STATUS[1], username: 'ada', password: 'right',
  })
  return vm
}

test.each([
  ['was told whether there is a code begins no other sign-in at the insurer', () => Promise.resolve({ id: 104 }), 1],
  ['got no answer may still learn of the code from the profile', lost, 0],
])('whoever %s', async (_, addMemberPayor, kept) => {
  // Plan 104 is missing on opening and there in the next list. After a lost answer, that makes it
  // the plan that was sent.
  const vm = await fillIn(addMemberPayor, [], [{ member_payor_id: 104 }])
  await vm.submit()
  // The profile is reloaded once either way. Only an answered save sets the scraper flag first;
  // after a lost answer the reload has to be able to bring a new code.
  expect([refreshProfileCache.mock.calls.length, setScraperFlag.mock.calls.length]).toEqual([1, kept])
})

test('whoever leaves while the insurer wants a code has saved the plan', async () => {
  const vm = await fillIn(async () => ({ id: 104, insurance_portal_data: { login_status: true, tfa_status: true } }), [])
  const atStake = [isTypedAtStake()]
  // Looks while the code is being asked for. By then `isSaved` must be set, or leaving the dialog
  // would warn about a plan that is already saved.
  askForCode.mockImplementationOnce(async () => { atStake.push(isTypedAtStake()) })
  await vm.submit()
  expect(atStake).toEqual([true, false])
})

test.each([['new', {}], ['changed', { memberPayorId: 38 }]])('a %s plan whose login is refused is saved, and only what is typed after that isn\'t', async (_, params) => {
  const save = async () => ({ id: 38, insurance_portal_data: { login_status: false } })
  const getMemberPayor = async () => ({ id: 38, payor: 'Galloway', is_payor_scraper_integrated: true })
  const vm = await open({ addMemberPayor: save, getEmptyPayor: async () => null, getMemberPayor, updateMemberPayor: save }, [[]], params)
  // A field that has been edited. When a plan is changed, `askToLeave` looks at `form.dirty`;
  // without this field the first check would be false.
  const field = { name: 'username', errors: [], valid: true, touched: true, dirty: true, refusal: '', element: () => null }
  vm.form.join(field)
  Object.assign(vm.data, { payor: { id: 72, name: 'Corwen Health' }, username: 'ada', password: 'wrong' })
  const atStake = [isTypedAtStake()]
  await vm.submit()
  atStake.push(isTypedAtStake())
  // The form is dirty throughout. What counts now is that the data differ from those saved with
  // the refused login.
  vm.data.password = 'right'
  expect([...atStake, isTypedAtStake()]).toEqual([true, false, true])
})

test('a plan that another tab has added isn\'t taken for the one whose answer was lost', async () => {
  const vm = await fillIn(lost, [], [{ member_payor_id: 104 }])
  // Coming back to the tab before anything is sent adds 104 to the known plans. After the lost
  // answer, `find` therefore sees no new plan and reports no success.
  document.dispatchEvent(new Event('visibilitychange'))
  await flushPromises()
  await vm.submit()
  expect(showSuccessToast).not.toHaveBeenCalled()
})

test('a primary plan that was added elsewhere is replaced only by who has agreed to it', async () => {
  const addMemberPayor = vi.fn(async () => ({ id: 104 }))
  // On opening there is no current plan, so the first pass doesn't ask. The look before saving
  // then finds plan 8: the compared ids go from "," to "8,", and the save stops as outdated.
  const vm = await fillIn(addMemberPayor, [], [{ member_payor_id: 9, member_plan_id: 8, plan_tier_raw: 0, payor: 'Galloway' }])
  vm.data.insuranceStatus = OV_CONSTANTS.INSURANCE_STATUS[0]
  // Closes the question without agreeing to it.
  const ask = vi.spyOn(Orvia.services.commonUtils, 'genericInfoModal').mockImplementation(({ finallyCallback }) => finallyCallback!() as never)
  await vm.submit()
  // The form is still complete, so `submit` runs again by itself. This time it asks, gets no
  // consent and sends nothing.
  expect([ask.mock.calls.length, addMemberPayor.mock.calls.length]).toEqual([1, 0])
})

test.each([
  ['gave a wrong password hears of it', {}, 'alert'],
  ['gave none isn\'t told that it is wrong', { username: '', password: '' }, 'success'],
])('whoever has left the form by the time that the plan is there and %s', async (_, login, type) => {
  const next = vi.fn()
  Orvia.rootScope.notification = { next }
  const vm = await fillIn(async () => {
    // Closes the form while the request is under way, so the outcome has to reach the member as a
    // notification.
    page.stop()
    return { id: 104, insurance_portal_data: { login_status: false } }
  }, [])
  // Empty user name and password count as no login. The portal's `login_status: false` then says
  // nothing about a wrong password, and the plain success shows.
  Object.assign(vm.data, login)
  await vm.submit()
  expect(next).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: OV_CONSTANTS.TOASTS_TYPES[type as 'alert'] }))
})

test('a plan that has ended can be changed without a tier, which would be taken from a current one', async () => {
  const getMemberPayor = async () => ({ id: 38, payor: 'Galloway', plan: { id: 8, name: 'Gold', insurance_status: 2 } })
  // Two current plans would otherwise call for a tier. As the plan is expired, the form asks for
  // no status and therefore for no tier.
  const vm = await open({ getMemberPayor }, [[{ plan_tier_raw: 0 }, { plan_tier_raw: 1 }]], { memberPayorId: 38 })
  expect([vm.asksForTier, vm.isComplete]).toEqual([false, true])
})

test('a plan keeps the tier that only the list of plans tells', async () => {
  const getMemberPayor = async () => ({ id: 38, payor: 'Galloway', plan: { id: 8, name: 'Gold', insurance_status: 1 } })
  const updateMemberPayor = vi.fn(async (..._: unknown[]) => ({ id: 38 }))
  // The record has no tier, so it is taken from the entry that matches both ids, 38 and 8. Its
  // tier is 0, which must not be mistaken for a missing one.
  const plans = [{ member_payor_id: 39, member_plan_id: 9, plan_tier_raw: 1 }, { member_payor_id: 38, member_plan_id: 8, plan_tier_raw: 0 }]
  const vm = await open({ getMemberPayor, updateMemberPayor }, [plans], { memberPayorId: 38, memberPlanId: 8 })
  await vm.submit()
  expect(updateMemberPayor.mock.lastCall![1]).toMatchObject({ plan: { tier: 0 } })
})

// An unchanged name without a password leaves both fields undefined, so the saved login stays. An
// emptied name sends empty strings, which remove it. A new name without a password stops before
// sending.
test.each([
  ['stays as it was, and asks for no password', 'ada', [{ payor: 38, is_rsa_encrypted: false }]],
  ['is taken away', '', [{ payor: 38, is_rsa_encrypted: false, username: '', password: '' }]],
  ['is another one, and nothing without its password', 'eve', []],
])('the name of an earlier login %s', async (_, username, sent) => {
  const getMemberPayor = async () => ({ id: 38, payor: 'Galloway', username: 'ada', is_payor_scraper_integrated: true })
  const updateMemberPayor = vi.fn(async () => ({ id: 38, insurance_portal_data: { login_status: false } }))
  const vm = await open({ getMemberPayor, updateMemberPayor }, [[]], { memberPayorId: 38 })
  vm.data.username = username
  await vm.submit()
  expect(updateMemberPayor.mock.calls.map(([, body]: unknown[]) => body)).toEqual(sent)
  // The portal reports a failed login, but none was sent, so it isn't shown as a refusal.
  expect(vm.saving.failure).toBeUndefined()
})

test('a name that was saved with a refused password is the one that stays without any', async () => {
  const getMemberPayor = async () => ({ id: 38, payor: 'Galloway', username: 'ada', is_payor_scraper_integrated: true })
  const updateMemberPayor = vi.fn(async () => ({ id: 38, insurance_portal_data: { login_status: false } }))
  const vm = await open({ getMemberPayor, updateMemberPayor }, [[]], { memberPayorId: 38 })
  // After "eve" is saved, only that name is remembered. "ada" without a password is then an
  // incomplete login and isn't sent; "eve" without one keeps the saved login.
  for (const [username, password] of [['eve', 'wrong'], ['ada', ''], ['eve', '']] as const) {
    Object.assign(vm.data, { username, password })
    await vm.submit()
  }
  // Two requests for three tries. The second has no user name, which leaves the login as it is.
  expect(updateMemberPayor.mock.calls.map(([, body]: unknown[]) => (body as { username?: string }).username)).toEqual(['eve', undefined])
})

test('a member ID that a failed try may have saved can be set back', async () => {
  const record = { id: 38, payor: 'Galloway', member_insurance_id: 'OLD1' }
  // The first two loads give OLD1, later ones NEW1, as if the failed try had been saved after all.
  const getMemberPayor = vi.fn().mockResolvedValue({ ...record, member_insurance_id: 'NEW1' }).mockResolvedValueOnce(record).mockResolvedValueOnce(record)
  const updateMemberPayor = vi.fn().mockResolvedValue({ id: 38 }).mockRejectedValueOnce(new ApiError(500, { status: 500, data: {}, config: { url: '', method: 'PUT', params: {} } }))
  const vm = await open({ getMemberPayor, updateMemberPayor }, [[]], { memberPayorId: 38 })
  for (const id of ['NEW1', 'OLD1']) {
    vm.data.member_insurance_id = id
    await vm.submit()
  }
  // OLD1 equals what the form was opened with. Compared with that alone it would look unchanged,
  // and NEW1 would stay.
  expect(updateMemberPayor.mock.calls.map(([, { member_insurance_id }]) => member_insurance_id)).toEqual(['NEW1', 'OLD1'])
})
