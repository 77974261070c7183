import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { EditAppointmentContextCtrl } from './EditAppointmentContextCtrl'

const newer = expect.stringContaining('“From her phone”') as string

test('a text that was changed elsewhere is replaced only by who has read it, and whoever has left hears that theirs isn\'t saved', async () => {
  const next = vi.fn()
  Orvia.rootScope.notification = { next }
  const updateAppointment = vi.fn(async () => {})
  const services = {
    appointmentsService: { getAppointmentDetails: async () => ({ appointment_context: 'From her phone' }), updateAppointment }, mixPanelService: { trackEvent() {} },
  } as unknown as Services
  const open = () => {
    const dialog = effectScope()
    const close = vi.fn()
    const vm = dialog.run(() => EditAppointmentContextCtrl(services, { appointmentInfo: { id: 4, appointment_context: 'Old' }, modalInstance: { close } } as never))!
    vm.text = 'Mine'
    return { close, dialog, vm }
  }

  const { close, vm } = open()
  await vm.save()
  expect([vm.saving.failure, updateAppointment.mock.calls.length]).toEqual([newer, 0])
  await vm.save()
  expect([updateAppointment.mock.lastCall, close.mock.lastCall]).toEqual([[4, { appointment_context: 'Mine' }], ['Mine']])

  const left = open()
  const saved = left.vm.save()
  left.dialog.stop()
  await saved
  expect(next).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: OV_CONSTANTS.TOASTS_TYPES.alert, body: newer }))
})
