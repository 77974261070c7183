/*
 * Checks how a kind of care becomes a provider search, with its query and way back, and how a
 * provider's plan becomes a tier. The doctors service is a stub and `stateService.go` a spy, so no
 * page opens and the tests read the arguments of its last call. Those calls are cleared after each
 * test, because some tests count them.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { setOut } from '@/core/guard/wantedPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/core/rest/Divurodarez'
import '@/core/storage/appStorage'
import { decodeParams } from '@/core/wayBack'
import { getTiersData } from './getTiersData'
import { getSpecialCareFormData, goToSpecialCare } from './goToSpecialCare'

const specialties = [{ id: 2, name: 'Urgent Care' }, { id: 4, name: 'Cardiology' }]
const doctorsService = { specialities: specialties, getSpecialties: vi.fn() }
Orvia.service('doctorsService', () => doctorsService as never)
const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)
afterEach(() => { go.mockClear() })

/**
 * Starts a search from the page `from` and decodes the parameters that `go` received, so that they
 * can be compared as plain objects.
 */
async function searchFor(kind: string, from = 'dashboard') {
  vi.spyOn(router.globals, 'current', 'get').mockReturnValue({ name: from })
  await goToSpecialCare(kind, { search: 'x' })
  const [state, params, options] = go.mock.lastCall!
  return { state, query: decodeParams(params!.providerData), back: decodeParams(params!.params).back, options }
}

// The kind's own query is spread after the extra one, so for vaccines the 'x' gives way to an
// empty search.
test.each([
  ['urgent-care', { isUrgentCare: true, search: 'x', specialities: [2], specialityName: 'Urgent Care' }],
  ['primary-care', { isPrimaryCare: true, search: 'x' }],
  ['adult-vaccine', { isAdultVaccine: true, search: '' }],
])('the search for %s, of whose speciality the list may know nothing', async (kind, query) => {
  doctorsService.getSpecialties.mockResolvedValue({ specialties, popularSpecialties: [] })
  expect(await searchFor(kind)).toMatchObject({ state: 'find_a_doctor', back: 'dashboard', options: { reload: true } })
  expect((await searchFor(kind)).query).toEqual(query)
})

test('without the list the search opens all the same, and one that is open keeps its way back', async () => {
  doctorsService.getSpecialties.mockResolvedValue(undefined)
  expect(await searchFor('urgent-care', 'find_a_doctor')).toEqual({
    state: 'find_a_doctor', query: { isUrgentCare: true, search: 'x' }, back: undefined, options: expect.objectContaining({ reload: true }),
  })
})

test('the search opens for the kind that was chosen last, and not for members who have gone elsewhere', async () => {
  doctorsService.getSpecialties.mockResolvedValue(undefined)
  // Not awaited, so the second search starts while this one still waits for the list; only the
  // newer may reach `go`.
  void goToSpecialCare('urgent-care')
  expect((await searchFor('primary-care')).query).toEqual({ isPrimaryCare: true, search: 'x' })
  expect(go).toHaveBeenCalledOnce()

  const opened = goToSpecialCare('urgent-care')
  // Changes the wanted page while the list is on its way. The count below stays at one, from the
  // search above.
  setOut('labs', {})
  await opened
  expect(go).toHaveBeenCalledOnce()
})

test('filters for a kind of care', () => {
  // The speciality comes from the stub's `specialities`, since this function doesn't wait for a
  // request.
  expect(getSpecialCareFormData('urgent-care')).toEqual({
    isUrgentCare: true, only_facility_data: true, specialities: [2], specialityName: 'Urgent Care',
  })
  expect(getSpecialCareFormData('adult-vaccine')).toEqual({})
})

const plan = (value: string, display: string) =>
  ({ insurance_plan: [{ plan: [{ identifier: [{ value }], network: [{ display }] }] }] })
// A tier other than "Tier2" counts as 1, and a network is inside if its name contains
// "Brook-Network".
test.each([
  [{}, { tier: '', network_type: '' }],
  [plan('Tier1', 'Elsewhere'), { tier: 1, network_type: 'Out of Network' }],
  [plan('Tier2', 'The Brook-Network'), { tier: 2, network_type: 'In Network' }],
])('plan tiers %#', (provider, data) => expect(getTiersData(provider)).toEqual(data))
