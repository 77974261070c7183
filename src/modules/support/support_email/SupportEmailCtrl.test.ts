/*
 * Checks which text shows when sending a support ticket fails, by status, and that the typed
 * ticket survives.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/areas'
import '@/services'
import { SupportEmailCtrl } from './SupportEmailCtrl'

// Of several reasons only the first is expected. The last row's text isn't among the controller's
// own: a lost answer is left to `sending`.
test.each([
  ['a reason of the platform', 400, { data: { non_field_errors: ['Too many tickets.', 'Wait.'] } }, 'Too many tickets.'],
  ['none', 400, {}, 'Incorrect data provided.'],
  ['a server error', 500, {}, 'An error occurred for support email.'],
  ['an overload, of which the app tells elsewhere', 503, {}, 'An error occurred for support email.'],
  ['no answer', 504, {}, 'We’re not sure'],
])('a ticket that fails with %s says so and stays typed', async (_, status, data, text) => {
  const { supportService } = Orvia.services
  vi.spyOn(supportService, 'getSupportEmailCategories').mockResolvedValue({ category_choices: [] })
  vi.spyOn(supportService, 'sendSupportEmail').mockRejectedValue(new ApiError(status, { status, data, config: { url: '', method: 'POST', params: {} } }))
  // The scope takes the place of the component that would otherwise own the controller's effects.
  const vm = effectScope().run(() => SupportEmailCtrl(Orvia.services))!
  vm.ticket = { category: { id: 1, display_text: 'App' }, subject: 'Labs', detail: 'Where are they?' }
  await vm.send()
  expect(String(vm.sending.failure)).toContain(text)
  expect(vm.ticket.detail).toBe('Where are they?')
})
