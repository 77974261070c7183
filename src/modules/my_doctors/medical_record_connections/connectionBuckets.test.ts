import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import { encodeParams } from '@/core/wayBack'
import '@/areas'
import '@/services'
import type { MedicalRecordConnection } from '../recordConnections'
import { allLists, bucketsOf, dateErrors, filtersToQuery } from './connectionBuckets'
import { MedicalConnectionListCtrl } from './MedicalConnectionListCtrl'

const connection = (id: number, request: number, authorization: number) =>
  ({ id, request_status: { id: request }, authorization: { status: { id: authorization } } }) as MedicalRecordConnection

test('connections that end soon can be renewed, but for those that were refused', () => {
  expect(bucketsOf(allLists(null)).isEmpty).toBe(true)
  const buckets = bucketsOf(allLists({
    accepted_connections: [connection(1, 1, 1), connection(2, 1, 3)], rejected_connections: [connection(3, 3, 3)],
    pending_portal_connections: [connection(4, 2, 2)], pending_on_cx_validation: [connection(5, 2, 1)],
  }))
  expect(buckets.ending.map(({ id }) => id)).toEqual([2, 4])
  expect(buckets.pending.map(({ id }) => id)).toEqual([4, 5])
})

test('"Active" stands for three states, and labs have no speciality', () => {
  expect(filtersToQuery({ authorizationStatus: 1, speciality: 5 }, true)).toMatchObject({ authorization_status: [1, 2, 3], specialities: undefined })
  expect(filtersToQuery({ authorizationStatus: 4, speciality: 5 }, false)).toMatchObject({ authorization_status: 4, specialities: 5 })
})

test.each([
  ['03', '01', undefined, undefined, 'Start date cannot be greater than end date'],
  ['03', undefined, '02', undefined, 'Authorized on Start Date cannot be greater than Expires on Start Date'],
  ['03', undefined, undefined, '02', 'Authorized on Start Date cannot be greater than Expires on End Date'],
  [undefined, '03', '02', undefined, 'Authorized on End Date cannot be greater than Expires on Start Date'],
  [undefined, '03', undefined, '02', 'Authorized on End Date cannot be greater than Expires on End Date'],
  ['01', '05', '02', '04', 'Authorized on End Date cannot be greater than Expires on End Date'],
  ['01', '02', '03', '04', undefined],
])('authorized %s to %s, expires %s to %s', (authorizedFrom, authorizedTo, expiresFrom, expiresTo, error) => {
  expect(dateErrors({ authorizedFrom, authorizedTo, expiresFrom, expiresTo }).authorized).toBe(error)
})

test('labs are on offer only once an empty list has come without filters', async () => {
  const { doctorsService, dynamicSettingsService, healthIDService, profileService } = Orvia.services
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({})
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
  const ask = vi.spyOn(doctorsService, 'getConnectionList').mockResolvedValue({} as never)
  const offer = vi.spyOn(healthIDService, 'getLabListDropDown').mockResolvedValue([])
  ask.mockResolvedValueOnce({ accepted_connections: [connection(1, 1, 1)] } as never)
  const vm = runController(MedicalConnectionListCtrl, { params: { tab: 'labs' } }).vm as MedicalConnectionListCtrl
  await flushPromises()
  vm.filters.connectionStatus = 3
  await flushPromises()
  expect([vm.connections.data, offer.mock.calls.length]).toMatchObject([{ isEmpty: true, isFiltered: true }, 0])

  ask.mockReturnValueOnce(new Promise(() => {}))
  vm.resetFilters()
  await flushPromises()
  expect(vm.connections.data).toMatchObject({ isFiltered: true })
  await vm.connections.load()
  expect([vm.connections.data, !!vm.labs]).toMatchObject([{ isFiltered: false }, true])
})

test('analytics hear which connections the credentials were for', async () => {
  const { commonUtils, doctorsService } = Orvia.services
  vi.spyOn(doctorsService, 'getConnectionList').mockResolvedValue({})
  vi.spyOn(doctorsService, 'getDoctorSpecialities').mockResolvedValue([])
  vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  const tell = vi.spyOn(commonUtils, 'openWaitingStateModal').mockReturnValue()
  const params = {
    isFinalState: 'true', showModals: 'true', portalCredentialAdded: 'true',
    params: encodeParams({ back: 'provide_portal_credential', params: { connectionList: ['4', '5'] } }),
  }
  router.globals.params = params as never
  runController(MedicalConnectionListCtrl, { params })
  await flushPromises()
  expect(tell.mock.lastCall?.[3]).toEqual({ affectedMemberConnections: [4, 5] })
})
