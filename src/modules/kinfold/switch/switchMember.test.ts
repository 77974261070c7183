import { expect, test, vi } from 'vitest'
import { effectScope, onScopeDispose, reactive } from 'vue'
import { setOut } from '@/core/guard/wantedPage'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { views } from '@/core/screens'
import type { View } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import '@/core/constants/orvia_values'
import '@/core/storage/appStorage'
import '@/shared/commonUtils'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'
import { switchToKFOnSpecificState } from './switchMember'
import { switchUser } from './switchUser'

const kinfoldService = {
  switchKinfold: vi.fn(), processAfterKinfoldSwitch: vi.fn(), getKinfoldTerm: async () => 'Circle',
}
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('kinfoldService', kinfoldService)
stand('Divurodarez', { emptyHttpCache() {} })
const modalService = { dismissAll: vi.fn(), open: vi.fn(), stack: [] as object[] }
stand('modalService', modalService)
stand('consentService', { refreshConsentChoices: async () => [] })
stand('mixPanelService', { trackEvent() {} })
const myChartUtils = { checkAuthenticationAndOpenMyChartConnectModal: vi.fn().mockResolvedValue(undefined) }
stand('myChartUtils', myChartUtils)
const { appStorage } = Orvia.services

const caller = () => reactive({ ajaxLoading: true, kinfoldSwitchError: undefined as string | undefined })
const failure = (status: number, data: unknown = {}) =>
  new ApiError(status, { status, data, config: { url: '', method: 'POST', params: {} } })

test.each([
  ['in the server\'s words', failure(430, { detail: 'Locked for now.' }), 'Locked for now.'],
  ['in general', failure(500),
    'An error occurred while switching Circle member. Please contact us at support@orvia.example.'],
])('a failed switch says why, %s, and leaves the session alone', async (_, failed, text) => {
  kinfoldService.switchKinfold.mockRejectedValueOnce(failed)
  const vm = caller()
  expect(await switchToKFOnSpecificState(vm, 'gil', 'ajaxLoading')).toBeUndefined()
  expect(vm).toEqual({ ajaxLoading: false, kinfoldSwitchError: text })
  expect(kinfoldService.processAfterKinfoldSwitch).not.toHaveBeenCalled()
})

test('what is on its way is completed under the member who has sent it', async () => {
  const steps: string[] = []
  kinfoldService.switchKinfold.mockImplementationOnce(async () => { steps.push('switch') })
  const booking = sending(() => '').send(async () => {
    for (const step of ['register', 'book']) await new Promise((done) => { setTimeout(done) }).then(() => steps.push(step))
  })
  await Promise.all([switchToKFOnSpecificState(caller(), 'ben', 'ajaxLoading'), booking])
  expect(steps).toEqual(['register', 'book', 'switch'])
})

test('whoever switches while a change is refused stays to see it, and may go then', async () => {
  kinfoldService.switchKinfold.mockClear().mockResolvedValue({ auth_token: 't' })
  const adding = sending(() => 'Not this one.')
  const vm = caller()
  const sent = adding.send(() => new Promise((_, refuse) => { setTimeout(refuse, 5, failure(400)) }))
  expect(await switchToKFOnSpecificState(vm, 'ben', 'ajaxLoading')).toBeUndefined()
  await sent
  expect([adding.failure, vm.kinfoldSwitchError, kinfoldService.switchKinfold.mock.calls.length])
    .toEqual(['Not this one.', expect.stringContaining('could not be saved'), 0])
  expect(await switchToKFOnSpecificState(vm, 'ben', 'ajaxLoading', {}, undefined, true)).toBeDefined()
})

test.each([
  ['the page', {}, () => setOut('medicines', {})],
  ['the dialog', { switching: sending(() => '') }, () => { modalService.stack.length = 0 }],
])('whoever leaves %s before the answer comes stays in the account that is open', async (_, more, leave) => {
  modalService.stack.push({})
  kinfoldService.processAfterKinfoldSwitch.mockClear()
  kinfoldService.switchKinfold.mockImplementationOnce(async () => {
    leave()
    return { auth_token: 't' }
  })
  expect(await switchToKFOnSpecificState(Object.assign(caller(), more), 'ben', 'ajaxLoading')).toBeUndefined()
  expect(kinfoldService.processAfterKinfoldSwitch).not.toHaveBeenCalled()
  modalService.stack.length = 0
})

test('a form goes along to the other member, and the way back forgets where it came from', async () => {
  kinfoldService.switchKinfold.mockResolvedValue({ auth_token: 't' })
  const target = { name: 'talk_to_doctor', params: { id: 1 } }
  const form = { name: 'consultancy_form_data', data: { pain: 3 } }
  await switchToKFOnSpecificState(caller(), 'cora', 'ajaxLoading', target, form)
  expect(kinfoldService.processAfterKinfoldSwitch)
    .toHaveBeenLastCalledWith({ auth_token: 't' }, 'talk_to_doctor', { id: 1 })
  expect(sessionStorage.getItem('consultancy_form_data')).toBe('{"pain":3}')
  expect(appStorage.get('use_switched_data')).toBe(true)
  expect(localStorage.getItem('hasStateSwitch'), 'they are led on where the page is closed to them').toBe('false')

  await switchToKFOnSpecificState(caller(), 'alma', 'ajaxLoading', target, undefined, true)
  expect(appStorage.get('use_switched_data')).toBeUndefined()
  expect(myChartUtils.checkAuthenticationAndOpenMyChartConnectModal).not.toHaveBeenCalled()
  await switchToKFOnSpecificState(caller(), 'cora', 'ajaxLoading')
  expect(appStorage.get('use_switched_data'), 'whoever has chosen an account stays in it').toBeUndefined()
  expect(localStorage.getItem('hasStateSwitch')).toBe('false')
  expect(myChartUtils.checkAuthenticationAndOpenMyChartConnectModal).toHaveBeenCalledOnce()
})

test('the page closes before its member is forgotten, and only then the next session begins', async () => {
  const order: string[] = []
  const scope = effectScope(true)
  scope.run(() => onScopeDispose(() => {
    order.push('closed')
    appStorage.set('half-filled', 'Alma')
  }))
  views.push({ scope } as View)
  kinfoldService.switchKinfold.mockResolvedValue({ auth_token: 't' })
  kinfoldService.processAfterKinfoldSwitch.mockImplementationOnce(() => { order.push(appStorage.get('half-filled') ?? 'forgotten') })
  await switchToKFOnSpecificState(caller(), 'ben', 'ajaxLoading')
  expect(order).toEqual(['closed', 'forgotten'])
})

test.each<[string, number, () => Promise<number>, boolean, { status: number }?]>([
  ['a minor', 12, async () => 13, true],
  ['nobody of age', 13, async () => 13, false],
  ['whoever may be a minor', 15, () => Promise.reject(new Error('503')), true],
  ['whoever may be one by the client\'s rules, which can\'t be read', 15, async () => 13, true, { status: 503 }],
])('the right to access is asked for %s', async (_, age, getAgeOfConsent, isAsked, features) => {
  modalService.open.mockClear()
  stand('kinfoldService', { ...kinfoldService, getAgeOfConsent })
  stand('dynamicSettingsService', { clientFeatures: async () => features ?? {} })
  kinfoldService.switchKinfold.mockResolvedValue({ auth_token: 't' })
  const vm = caller()
  const outcome = switchUser({ username: 'ben', age } as KinfoldSwitchChoice, vm)
  const answer = await Promise.race([outcome, new Promise((waits) => setTimeout(waits, 10))])
  expect([modalService.open.mock.calls.length > 0, !answer, vm.ajaxLoading]).toEqual([isAsked, isAsked, false])
})
