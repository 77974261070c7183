import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { DoctorProfileCtrl } from './DoctorProfileCtrl'

const { doctorsService, dynamicSettingsService, modalService } = Orvia.services

test.each([{ doctorId: 24 }, { facilityId: '38' }])('a record that comes when the member has gone on opens and names nothing: %o', async (profile) => {
  let answer!: (record: never) => void
  const late = new Promise<never>((arrive) => { answer = arrive })
  vi.spyOn(doctorsService, 'doctorProfile').mockReturnValue(late)
  vi.spyOn(doctorsService, 'facilityDetail').mockReturnValue(late)
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({} as never)
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  Orvia.rootScope.kinfoldSectionPermissions = { scheduling: { read: true, all: true } } as never
  const open = vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  const scope = effectScope()
  scope.run(() => DoctorProfileCtrl(Orvia.services, { params: { ...profile, openBookAppointmentModal: true } }))
  await flushPromises()
  Orvia.rootScope.pageTitle = 'Calendar'
  scope.stop()
  answer({ id: 24, name: 'Southside', alias: 'BHM38', user: { full_name: 'Dr. Tilley' } } as never)
  await flushPromises()
  expect([open.mock.calls.length, Orvia.rootScope.pageTitle]).toEqual([0, 'Calendar'])
})
