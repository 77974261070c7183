/*
 * Checks that the biometrics form stores a draft only after the member has typed something,
 * although the physician's name is filled in by itself.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { draftOf } from '@/core/storage/draft'
import { DunmoreProgramBiometricsCtrl } from './DunmoreProgramBiometricsCtrl'

test('only what members have typed waits for them, not the physician whom the platform fills in', async () => {
  const services = {
    profileService: { getProfile: async () => ({ client_slug: OV_CONSTANTS.CLIENT_SLUGS.TARROW_COMPANY }) },
    medicalDocsService: { getDunmoreTestTypes: async () => ({ ldl: 1 }), getPhysicianAffidavitDoctorName: async () => ({ physician_name: 'Dr. Ortiz' }) },
  } as unknown as Services
  // The scope stands in for the page: the controller and the draft are both used inside it, and
  // stopping it ends their effects.
  const page = effectScope()
  const { formData } = page.run(() => DunmoreProgramBiometricsCtrl(services))!
  const kept = () => page.run(() => draftOf<{ formData: typeof formData }>('dunmore_biometrics').get()?.formData)
  await flushPromises()
  expect([formData.physician, kept()]).toEqual(['Dr. Ortiz', undefined])
  formData.waist = '34'
  await flushPromises()
  // One typed field is enough to keep the whole form, the physician included.
  expect(kept()).toMatchObject({ physician: 'Dr. Ortiz', waist: '34' })
  page.stop()
})
