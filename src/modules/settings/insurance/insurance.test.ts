import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import '@/modules/claims_financials/claimsFinancialsService'
import '@/modules/my_doctors/tokenService'
import '@/shared/commonUtils/later'
import './insurancePayorsService'
import './payorService'

const { services } = Orvia
const send = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('{"id": 31}'))
const member_info = { is_first_onboarding_todo_completed: true }
Orvia.service('dynamicSettingsService', () => ({ memberDynamicSettings: async () => ({ member_info }) }) as never)

const asked = () => {
  const [url, { method, body }] = send.mock.lastCall as [string, RequestInit]
  return [method, url.split('/api/')[1], body]
}

test('claims are asked for by what is chosen alone, each choice of several by itself', async () => {
  await services.claimsFinancialsService.getClaimsDetail({
    claim_type: [1, 3], patient_name: [], min_amount: 0, max_amount: 1_000_000, from_date: '', page: 1,
  })
  expect(asked()).toEqual(['GET', 'claims/list-paginated?claim_type=1&claim_type=3&max_amount=1000000&page=1', undefined])
})

test('the token service gets the member\'s own token, and nothing of the session', async () => {
  services.Divurodarez.setDefaultHeaders({ Portal: 'orvia', authorization: 'Token session' })
  await services.tokenServices.generateOAuthUrl('southline', 'signed', { portal_redirect_url: 'aHR0cA==' })
  const [url, { headers }] = send.mock.lastCall as [string, RequestInit]
  expect(url).toMatch(/oauth\/generate_url\/southline\/\?portal_redirect_url=aHR0cA%3D%3D$/)
  expect(headers).toEqual({ 'Content-Type': 'application/json', authorization: 'Bearer signed' })
})

test('whoever has no insurance has no plan to show, whichever way the platform says so', async () => {
  send.mockImplementationOnce(async () => new Response('null')).mockImplementationOnce(async () => new Response('[null]'))
  expect([await services.insurancePayorsService.getInsurancePayors(), await services.insurancePayorsService.getPayorOAuthConnections()])
    .toEqual([[], []])
})

test('a first insurer brings a to-do, which the list then has', async () => {
  const open = { incomplete_task: [{ title: 'View Insurance' }] }
  const getTodosList = vi.fn(async () => open)
  const refreshTodoList = vi.fn(async () => open)
  Orvia.service('onboardingService', () => ({ getTodosList, refreshTodoList }) as never)
  const add = async () => {
    expect(await services.payorService.addMemberPayor({ payor: 71 })).toEqual({ id: 31 })
    await flushPromises()
    return refreshTodoList.mock.calls.length
  }
  expect(await add()).toBe(1)
  open.incomplete_task = []
  expect(await add()).toBe(1)
  getTodosList.mockRejectedValue(new Error('offline'))
  expect(await add()).toBe(1)
})

test.each([
  ['everything', {}, 'ada', true],
  ['no question for a code', { tfa_status: false }, 'ada', false],
  ['no member payor', { member_payor_id: undefined }, 'ada', false],
  ['everything, too late', {}, 'ben', false],
])('the insurer\'s portal answers with %s', async (_, special, next, isAsked) => {
  localStorage.clear()
  const openInsurance2FAModal = vi.spyOn(services.commonUtils, 'openInsurance2FAModal').mockReset().mockImplementation(() => undefined as never)
  const signIn = (token: string) => {
    services.Divurodarez.setConfigurationAuthHeader(`Token ${token}`)
    services.appStorage.set('auth_token', token)
  }
  signIn('ada')
  const insurance_portal_data = { tfa_status: true, tfa_data_string: 'pending', member_payor_id: 31, ...special }
  send.mockImplementationOnce(async () => {
    signIn(next)
    return new Response(JSON.stringify({ insurance_portal_data }))
  })
  // If another member has signed in meanwhile, `scraperLogin` never settles, so wait only briefly.
  await Promise.race([services.insurancePayorsService.scraperLogin(), new Promise((done) => setTimeout(done, 50))])
  expect(openInsurance2FAModal.mock.calls.length > 0).toBe(isAsked)

  // Once the member was asked for a code, a reload doesn't send another.
  const sent = send.mock.calls.length
  await services.insurancePayorsService.scraperLogin()
  expect(send.mock.calls.length - sent).toBe(isAsked ? 0 : 1)
})

test('a code that was asked for when a plan was added is asked for once, too', async () => {
  localStorage.clear()
  await services.insurancePayorsService.askForCode({ tfa_status: true, tfa_data_string: 'pending', member_payor_id: 31 }, 'static')
  const sent = send.mock.calls.length
  await services.insurancePayorsService.scraperLogin()
  expect(send.mock.calls.length).toBe(sent)
})
