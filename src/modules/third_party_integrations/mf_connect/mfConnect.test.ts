import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { runController } from '@/core/screens'
import '@/services'
import { canRefresh, changedConnection, getStatusStyleDetails } from './connectionStatus'
import { findDirectoryLocations, getFullLocationAddress, getLocationName, selectDirectoryObject } from './directory'
import { reasonOf } from './mfConnectClient'
import type { MfConnectClient, MfConnection } from './mfConnectClient'
import { MfConnectCtrl } from './MfConnectCtrl'
import './mfConnectService'

const connection = (status: string): MfConnection => ({ id: 1, status, portal: { id: 2, name: 'Elm' }, profile: { id: 3 } })

test.each([
  ['JOB_PROFILES_FOUND', 'Connected', true], ['JOB_PENDING', 'Looking for available data', false], ['JOB_USER_CREDENTIALS', 'Update your information', false],
  ['JOB_USER_SECURITY_QUESTION', 'Interaction required', false], ['JOB_USER_INTERACTION', 'Interaction required', true], ['JOB_ERROR', 'Unknown error', true],
  ['PORTAL_UNDER_DEVELOPMENT', 'Pending portal', false], ['PORTAL_SUSPENDED', 'Not supported', false], ['JOB_WAITING', undefined, false],
])('%s reads "%s"', (status, short, refreshes) => {
  expect(getStatusStyleDetails(connection(status))?.short).toBe(short)
  expect(canRefresh(connection(status))).toBe(refreshes)
})

test('the answer to a change keeps its portal and gets the usual status', () => {
  const answer = { id: 1, connectionStatus: 'CREDENTIAL_ERROR' } as MfConnection
  expect(changedConnection(answer, connection('JOB_SUCCESS'))).toMatchObject({ status: 'JOB_USER_CREDENTIALS', portal: { id: 2 }, profile: { id: 3 } })
})

test('the directory is asked without the title, and names each doctor once', async () => {
  const findAllDirectorySearch = vi.fn(async () => [{ providerId: 1, practiceId: 5 }, { providerId: 1, practiceId: 6 }, { practiceId: 5 }])
  const found = await findDirectoryLocations({ findAllDirectorySearch } as unknown as MfConnectClient, ' Dr. Drake', '35203')
  expect(findAllDirectorySearch).toHaveBeenCalledWith({ searchQuery: expect.stringMatching(/^ ?Drake$/), zip: '35203' })
  expect([found.providers.length, found.practices.length]).toEqual([1, 1])
})

test('places are named after their practice, or their address', () => {
  expect(getLocationName({ name: 'MAIN CLINIC', practice: { name: 'ACME HEALTH' } })).toBe('Acme Health: Main Clinic')
  expect(getLocationName({ name: 'Acme', practice: { name: 'ACME' } })).toBe('Acme')
  expect(getLocationName({ address: { address: '1 Elm St', state: 'AL', zipcode: '35203' } })).toBe('1 Elm St, AL 35203')
  expect(getFullLocationAddress()).toBe('')
  expect(selectDirectoryObject({ officeId: 4, type: 'FACILITY' })).toEqual({ id: 4, type: 'OFFICE' })
  expect(() => selectDirectoryObject({ name: 'Elm' })).toThrow()
})

test('what the service says is found wherever it stands', () => {
  const failure = (data: unknown) => ({ response: { data } })
  expect(reasonOf(failure({ error: '{"message":"Too many"}' }))).toBe('Too many')
  expect(reasonOf(failure({ message: 'Later' }))).toBe('Later')
  expect(reasonOf(failure('<html>'))).toBeUndefined()
})

test('whoever has gone back from a search isn\'t led to what it finds', async () => {
  let answer!: (portals: object[]) => void
  const client = {
    findConnectionsForUser: async () => [], fetchPortalsByUrl: () => new Promise((found) => { answer = found }),
  }
  const vm = runController(MfConnectCtrl, { params: {}, client, data: {}, modalInstance: {} }).vm as MfConnectCtrl
  await flushPromises()
  await vm.showOptions()
  vm.showSearch('Portal')
  void vm.search('Portal', 'elm', '')
  vm.back()
  answer([])
  await flushPromises()
  expect([vm.view, vm.isLoading]).toEqual([{ name: 'options' }, false])
})
