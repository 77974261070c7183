/*
 * Checks how the sources screen and its detail dialog react to unclear or abandoned changes. A
 * removal that got no proper answer is judged by whether the device still stands in the list.
 * Details come back after an abandoned removal unless another page is opening, and other screens
 * are told of a change only if there was one. Dialogs and requests are mocked, and the controllers
 * are real.
 */
import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import '@/core/native/nativeStorageService'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import { WellnessSourceDetailModalCtrl } from '@/views/my_health/WellnessSourceDetailModalCtrl'
import '../connected_health/dodirUPIService'
import '../connected_health/healthIDService'
import type { HealthDataSource } from '../connected_health/wellness'
import { SourcesCtrl } from './SourcesCtrl'

const { DELETE_CONNECTION_AND_ALL_DATA } = OV_CONSTANTS.removeConnectedSourceChoices
const scale = { id: 6, source: { name: 'Evenkeel Scale', source: 'other' } } as HealthDataSource

test.each([
  ['a device that has left the list is removed', [], true],
  ['one that still stands there isn’t', [scale], false],
])('without an answer to the removal, %s', async (_, left, isRemoved) => {
  const { commonUtils, dodirUPIService, modalService } = Orvia.services
  vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve(DELETE_CONNECTION_AND_ALL_DATA) } as never)
  // The reset drops the calls of the previous row, so that the count below belongs to this one
  // alone.
  const told = vi.spyOn(commonUtils, 'openSimpleTextModal').mockReset().mockReturnValue({ result: Promise.resolve() } as never)
  // The device stands in `alternative_sources`, one of the three lists that are searched for it.
  vi.spyOn(dodirUPIService, 'getDodirUPISources').mockResolvedValue({ connected_sources: [], alternative_sources: left } as never)
  // With a 504 a gateway has given up waiting, so the deletion may have gone through all the same.
  vi.spyOn(dodirUPIService, 'deleteSourceData').mockRejectedValue(new ApiError(504, { data: {}, config: { method: 'DELETE' } } as never))
  const { scope, vm: controlled } = runController(SourcesCtrl, { params: {} })
  const vm = controlled as SourcesCtrl
  vm.deleteSource(scale)
  // `deleteSource` returns nothing to await, hence the polling. Exactly one of the two outcomes
  // must show: [1, false] for a removed device, [0, true] for one that is still listed.
  await vi.waitFor(() => expect([told.mock.calls.length, !!vm.deleting.failure]).toEqual([Number(isRemoved), !isRemoved]))
  scope.stop()
})

test.each([
  ['come back when its removal is given up', undefined, 3],
  ['don’t lie over the page that was opened instead', {}, 2],
])('the details of a device %s', async (_, transition, dialogs) => {
  const { dodirUPIService, modalService } = Orvia.services
  vi.spyOn(dodirUPIService, 'getDodirUPISources').mockResolvedValue({} as never)
  // The first dialog, the details, resolves with the wish to remove the device. The second, the
  // choice of removal, is closed. A third is the details opened again, so 3 calls mean that they
  // came back and 2 that they didn't.
  const open = vi.spyOn(modalService, 'open').mockReset().mockImplementation(() => ({ result: Promise.reject(new Error('closed')) }) as never)
    .mockReturnValueOnce({ result: Promise.resolve(true) } as never)
  // Any object counts as a running transition here. The router is shared between tests, so the
  // value is cleared again at the end.
  router.globals.transition = transition as never
  const { scope, vm } = runController(SourcesCtrl, { params: {} })
  await (vm as SourcesCtrl).openSourceDetail(scale)
  expect(open).toHaveBeenCalledTimes(dialogs)
  router.globals.transition = undefined as never
  scope.stop()
})

test.each([
  ['stay when a device was only looked at', false], ['are read anew when it no longer is the primary one', true],
])('today’s values %s', async (_, isChanged) => {
  const { healthIDService } = Orvia.services
  vi.spyOn(healthIDService, 'getWellnessDevices').mockResolvedValue({ BMI: [{ id: 4, import_data: true, primary: true }] } as never)
  vi.spyOn(healthIDService, 'updateWellnessDeviceDataType').mockResolvedValue(undefined as never)
  const heard = vi.spyOn(Orvia, 'broadcast').mockReset()
  const { scope, vm: controlled } = runController(WellnessSourceDetailModalCtrl, { params: {}, source: scale })
  const { rows } = controlled as WellnessSourceDetailModalCtrl
  await vi.waitFor(() => expect(rows.data).toHaveLength(1))
  if (isChanged) await rows.data![0]!.primary.change(false)
  scope.stop()
  // The calls are compared after the scope has ended, so that a broadcast made on closing counts
  // too. The exact list also rules out a second broadcast.
  expect(heard.mock.calls).toEqual(isChanged ? [['sourcesChanged']] : [])
})
