import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/modules/find_care/schedulingService'
import type { ProtocolQuestion } from '../records/schedulingRecords'
import { protocolEngineCtrl } from './protocolEngineCtrl'

const questions: ProtocolQuestion[] = [
  { id: 'AT1', type: 'boolean', message: 'Seen before?' }, { id: 'AT2', type: 'age', message: 'Born?' },
]
const ask = vi.spyOn(Orvia.services.schedulingService, 'getAppointmentProtocol')
  .mockImplementation(async ({ past_protocols = [], current_protocol }, isPhysician) => {
    if (isPhysician) return { care_options: { Checkup: { 'In Person': { code: 'PHYS' } } } }
    const next_protocol = questions[past_protocols.length + (current_protocol?.question ? 1 : 0)]
    return next_protocol ? { next_protocol: { ...next_protocol } } : { npi: '7', recommended_providers: ['7'] }
  })

test('each answer counts as it was given last, and a new one drops what followed from the old', async () => {
  const vm = effectScope().run(() => protocolEngineCtrl({
    providerId: 21, placeId: 32, mixPanelParentText: '', onCareOptions() {}, onNotFit() {}, onFailure() {}, closeModal() {},
  }))!
  await flushPromises()
  vm.answer(0, true)
  await flushPromises()
  vm.answer(1, '2019-05-14')
  await flushPromises()
  expect(vm.isDone).toBe(true)

  // The age in months is the same, but the date of birth isn't.
  vm.answer(1, '2019-05-15')
  expect(vm.isDone).toBe(false)
  await flushPromises()
  expect([vm.dateOfBirth, vm.isDone]).toEqual(['2019-05-15', true])

  ask.mockClear()
  vm.answer(0, true)
  expect(ask).not.toHaveBeenCalled()
  vm.answer(0, false)
  await flushPromises()
  expect([vm.questions.map(({ value }) => value), vm.dateOfBirth]).toEqual([[false, undefined], undefined])
  expect(ask).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ past_protocols: [] }), false)
})

test('the provider’s own questions stand for themselves, until one before them is answered anew', async () => {
  const onNotFit = vi.fn()
  const own: ProtocolQuestion[] = [{ id: 'P1', type: 'range', message: 'Days?' }, { id: 'P2', type: 'range', message: 'Weeks?' }]
  let fitting: string[] | null = ['7']
  ask.mockImplementation(async ({ current_protocol, past_protocols = [] }, isPhysician) => {
    if (isPhysician) return { next_protocol: own[past_protocols.length + (current_protocol ? 1 : 0)] }
    return current_protocol?.question ? { npi: '7', recommended_providers: fitting } : { next_protocol: { ...questions[0]! } }
  })
  const vm = effectScope().run(() => protocolEngineCtrl({
    providerId: 21, placeId: 32, mixPanelParentText: '', onCareOptions() {}, onNotFit, onFailure() {}, closeModal() {},
  }))!
  await flushPromises()
  vm.answer(0, true)
  await flushPromises()
  expect(ask).toHaveBeenLastCalledWith({ provider: 21, practice_location: 32 }, true)
  for (const index of [1, 2]) {
    vm.answer(index, '3')
    await flushPromises()
  }
  const past = [{ question: { id: 'P1', type: 'range' }, answer: { message: '3' } }]
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ past_protocols: past }), true)

  fitting = null
  vm.answer(0, false)
  await flushPromises()
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ past_protocols: [] }), false)
  expect(vm.questions).toHaveLength(1)
  // The recommendations for the earlier answer are gone.
  expect(onNotFit).toHaveBeenCalledExactlyOnceWith([])
})
