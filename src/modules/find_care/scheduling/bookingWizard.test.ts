import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { bookingWizard } from './bookingWizard'

test('the practice gets the date of birth that was given last, not the one from the search', async () => {
  const { accountsService, schedulingService } = Orvia.services
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(schedulingService, 'getAppointmentProtocol').mockResolvedValue({ next_protocol: { id: 'AT1', type: 'age', message: 'Born?' } })
  const wizard = effectScope().run(() => bookingWizard({
    booking: {} as never, modalInstance: {} as never, report() {}, userData: { selectedUserId: 'someone_else', dateOfBirth: '1990-05-14' },
  }))!
  wizard.ask({
    providerId: 21, placeId: 32, dateOfBirth: wizard.knownDob, mixPanelParentText: '', onCareOptions() {}, onNotFit() {}, onFailure() {}, closeModal() {},
  })
  await flushPromises()
  expect(wizard.visitor().patient.dob).toBe('1990-05-14')
  wizard.protocol!.answer(0, '1988-03-03')
  expect(wizard.visitor().patient.dob).toBe('1988-03-03')
})
