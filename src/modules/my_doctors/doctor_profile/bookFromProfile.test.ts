/*
 * Runs the profile controller with stubbed services and clicks the card's booking button twice.
 * The first click meets a search that fails, the second one that answers. Between them the test
 * checks that a failure is kept for the page and no dialog opens. At the end it checks which free
 * time the dialog receives.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { DoctorProfileCtrl } from './DoctorProfileCtrl'

const { $featureFlags, doctorsService, dynamicSettingsService, modalService, profileService, providerSearchService } = Orvia.services

test('where the card knows no free times the search is asked for them, and nothing opens until it has answered', async () => {
  vi.spyOn($featureFlags, 'fetchedFeatureFlags', 'get').mockReturnValue({ useProviderSearchService: true })
  vi.spyOn(doctorsService, 'doctorProfile').mockResolvedValue({ id: 24, npi: '120', user: { full_name: 'Dr. Rahimi' } } as never)
  vi.spyOn(doctorsService, 'mrcStatus').mockRejectedValue(new Error())
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({} as never)
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
  // One hour ago, in 48 hours and in 24 hours, at 3,600,000 ms an hour. The past start comes first
  // and the later one before the nearer, so simply taking the first entry would fail the test.
  const [gone, later, next] = [-1, 48, 24].map((hours) => new Date(Date.now() + hours * 3_600_000).toISOString()) as [string, string, string]
  // The first call rejects and later calls resolve, so the second click has to ask again.
  const ask = vi.spyOn(providerSearchService, 'getProviders').mockRejectedValueOnce({ status: 503 })
    .mockResolvedValue({ data: { providers: { results: [{ id: '120', next_available_slot: [gone, later, next].map((start) => ({ start })) }] } } })
  const open = vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  const scope = effectScope()
  const vm = scope.run(() => DoctorProfileCtrl(Orvia.services, { params: { doctorId: 24 } }))!
  await flushPromises()

  vm.details!.bookAppointmentClick!()
  await flushPromises()
  expect([open.mock.calls.length, !!vm.booking.failure]).toEqual([0, true])
  vm.details!.bookAppointmentClick!()
  await flushPromises()
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ id_: '120' }))
  expect(open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({
    resolve: expect.objectContaining({ providerData: expect.objectContaining({ nextAvailableAppointment: next }) }),
  }))
  scope.stop()
})
