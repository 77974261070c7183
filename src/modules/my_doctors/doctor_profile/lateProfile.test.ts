/*
 * Holds back the answers of the services to check what the profile does in between. The first test
 * ends the controller's scope before its record arrives and expects no dialog and no new page
 * title. The second lets the record and its status arrive one after the other. It checks when the
 * status is asked for, and whether the profile waits for it before it shows.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { DoctorProfileCtrl } from './DoctorProfileCtrl'

const { $featureFlags, doctorsService, dynamicSettingsService, modalService, profileService } = Orvia.services

test.each([{ doctorId: 24 }, { facilityId: '38' }])('a record that comes when the member has gone on opens and names nothing: %o', async (profile) => {
  // The promise's resolver is taken out, so the test itself decides when the record arrives.
  let answer!: (record: never) => void
  const late = new Promise<never>((arrive) => { answer = arrive })
  vi.spyOn(doctorsService, 'doctorProfile').mockReturnValue(late)
  vi.spyOn(doctorsService, 'facilityDetail').mockReturnValue(late)
  vi.spyOn(doctorsService, 'mrcStatus').mockRejectedValue(new Error())
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({} as never)
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  // Booking is permitted here. Without the permission a dialog might stay shut for that reason,
  // and the test would prove nothing about lateness.
  Orvia.rootScope.kinfoldSectionPermissions = { scheduling: { read: true, all: true } } as never
  const open = vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  const scope = effectScope()
  scope.run(() => DoctorProfileCtrl(Orvia.services, { params: { ...profile, openBookAppointmentModal: true } }))
  await flushPromises()
  // The order matters: the next page sets its title and the scope stops, and only then does the
  // record arrive. A title written late would replace 'Calendar'.
  Orvia.rootScope.pageTitle = 'Calendar'
  scope.stop()
  // One record serves both rows, so it has the facility's name and alias as well as the provider's
  // user.
  answer({ id: 24, name: 'Southside', alias: 'BHM38', user: { full_name: 'Dr. Tilley' } } as never)
  await flushPromises()
  expect([open.mock.calls.length, Orvia.rootScope.pageTitle]).toEqual([0, 'Calendar'])
})

const status = { accumulated_status: 1, mrc_status: 1, location_mrc_support_map: [], is_connected: true, is_mychart_enabled: false }
// The last entry is the status request expected before the record is there. Undefined means that
// none may be sent yet, because the address holds no id of the platform or the second search is
// on.
test.each([
  ['a provider', { doctorId: 24 }, {}, { physician: [24] }],
  ['a facility', { facilityId: '24' }, {}, { practice: [24] }],
  ['whom the search calls by a number of its own', { doctorId: 120, useNpi: true }, {}, undefined],
  ['a place that it calls by a name', { facilityId: 'BHM24' }, {}, undefined],
  ['a provider beside the second search', { doctorId: 24 }, { useProviderSearchService: true }, undefined],
])('how the records of %s stand moves nothing that shows already', async (_, params, flags, own) => {
  vi.spyOn($featureFlags, 'fetchedFeatureFlags', 'get').mockReturnValue(flags)
  let answer!: (record: never) => void
  let tell!: (status: never) => void
  const record = new Promise<never>((arrive) => { answer = arrive })
  vi.spyOn(doctorsService, 'doctorProfile').mockReturnValue(record)
  vi.spyOn(doctorsService, 'facilityDetail').mockReturnValue(record)
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({} as never)
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
  // Calls from earlier rows are cleared, since the calls are compared as a whole. The promise is
  // created at once, so `tell` is set even in rows that haven't asked yet.
  const ask = vi.spyOn(doctorsService, 'mrcStatus').mockClear().mockReturnValue(new Promise((arrive) => { tell = arrive }))
  const scope = effectScope()
  const vm = scope.run(() => DoctorProfileCtrl(Orvia.services, { params }))!
  await flushPromises()
  // The record is still on its way here, so a call seen now was made from the address alone.
  expect(ask.mock.calls).toEqual(own ? [[{ ...own, provider_credential_workflow: true }]] : [])
  answer({ id: 24, name: 'Southside', user: { full_name: 'Dr. Tilley' } } as never)
  await flushPromises()
  // With the second search the profile shows as soon as the record is there. In the other rows it
  // has to wait for the status, so that the sections don't push down what the member is reading.
  expect(!!vm.profile.data).toBe('useProviderSearchService' in flags)
  if (!vm.profile.data) {
    // The same status is filed under 24 for both kinds, so it fits providers and facilities alike.
    tell({ physicians: { 24: status }, practices: { 24: status } } as never)
    await flushPromises()
    // One call in total: an early request isn't repeated once the record arrives, and the rows
    // that couldn't ask early have asked by now.
    expect([!!vm.profile.data, !!vm.records.sections.medicalRecords, ask.mock.calls.length]).toEqual([true, true, 1])
  }
  scope.stop()
})
