/*
 * Checks that a failure while loading or opening medical records leaves a way to try again, and
 * that a retry clears it. The steps build on one `records` object, whose `ways` are stored by the
 * key of the result, so their order matters.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import type { CareResult } from './careResult'
import { recordsOfResults } from './recordsOfResults'

const { doctorsService, dynamicSettingsService, mrcUtils, profileService, userInteractionService } = Orvia.services
vi.spyOn(userInteractionService, 'openExplainerModal').mockResolvedValue(undefined as never)

test('ways to records that could not be asked for, or opened, can be tried again', async () => {
  Orvia.rootScope.kinfoldSectionPermissions = { doctors: { all: true } } as never
  const found = [11, 12].map((id) => ({ key: `provider-${id}`, isFacility: false, platform: { result_object: { id } } }) as CareResult)
  const status = { accumulated_status: 4, location_mrc_support_map: [{ is_authorized: false }] }
  // The first call fails and later ones succeed. As just the first result ends up with `again`,
  // each result must be asked for by itself.
  vi.spyOn(doctorsService, 'mrcStatus').mockRejectedValueOnce(new Error('No answer')).mockResolvedValue({ physicians: { 11: status, 12: status } } as never)
  vi.spyOn(mrcUtils, 'getMRCButtonText').mockReturnValue([{ status: 'get', text: 'Get Medical Records' }])
  const records = recordsOfResults(Orvia.services)
  await records.load(found)
  expect(Object.values(records.ways).map(({ again }) => !!again)).toEqual([true, false])
  await records.ways['provider-11']!.again!()
  expect(Object.values(records.ways).map(({ again, buttons }) => [!!again, buttons.length])).toEqual([[false, 1], [false, 1]])

  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockRejectedValueOnce(new Error('No answer')).mockResolvedValue({} as never)
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
  const open = vi.spyOn(mrcUtils, 'openGetMedicalRecordsButton').mockReturnValue({ result: Promise.reject(new Error('Left')) } as never)
  // Taken before opening and read afterwards, so `again` has to be set on this same object.
  const way = records.ways['provider-12']!
  await records.open(found[1]!, way.buttons[0]!)
  // The settings failed to load, so the dialog was never opened.
  expect([open.mock.calls.length, !!way.again]).toEqual([0, true])
  await way.again!()
  // Lets the rejected `result` of the dialog be handled before the state is checked.
  await flushPromises()
  // Closing the dialog is no failure.
  expect([open.mock.calls.length, !!way.again, records.connecting]).toEqual([1, false, undefined])
})
