/*
 * Checks the controller of the allergy list with stubbed services: what the list shows after
 * filtering, after a return to the tab, and for incomplete answers. Answers that have to come late
 * are promises that the test settles itself, and `vi.waitFor` waits for the controller to catch
 * up.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '@/services'
import '@/modules/my_health/healthDataService'
import '@/modules/my_health/myHealthService'
import { AllergiesCtrl } from './AllergiesCtrl'
import './allergiesService'

const { allergiesService, Divurodarez, modalService, myHealthService } = Orvia.services

test('an empty list counts as filtered until the whole one is there, or members would confirm that they have no allergies', async () => {
  vi.spyOn(myHealthService, 'provideGeneralIntro').mockResolvedValue()
  const none = { allergies: [], has_no_allergies: false }
  const ask = vi.spyOn(allergiesService, 'getAllergies').mockResolvedValue(none)
  const { scope, vm } = runController(AllergiesCtrl, { params: {} })
  const { list, openFiltersModal } = vm as AllergiesCtrl
  const filter = (chosen: object) => {
    vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve(chosen) } as never)
    return openFiltersModal()
  }
  await filter({ type: [1], isFilteredData: true })
  await vi.waitFor(() => expect(list.data?.isFiltered).toBe(true))

  let answer!: (reply: typeof none) => void
  // This answer is held back, so the test can look at the moment when the filter is already
  // cleared but the whole list is not there yet.
  ask.mockReturnValue(new Promise((done) => { answer = done }))
  await filter({ type: null, isFilteredData: false })
  // The three calls are the one on opening and one for each choice of a filter.
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(3))
  // The data on show still belongs to the filtered request and must say so, although the new
  // filter is empty.
  expect(list.data?.isFiltered).toBe(true)
  answer(none)
  await vi.waitFor(() => expect(list.data?.isFiltered).toBe(false))
  scope.stop()
})

test('whoever has no allergies may say so, though the platform sends `null` for the list', async () => {
  // Gives `getAllergies` its real code back, which the earlier test had replaced.
  vi.restoreAllMocks()
  vi.spyOn(myHealthService, 'provideGeneralIntro').mockResolvedValue()
  // Replaces the request below the service instead of `getAllergies`, so the service's own step
  // from null to an empty list runs.
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ inBackground: () => ({ get: async () => ({ allergies: null, has_no_allergies: false }) }) } as never)
  const { scope, vm } = runController(AllergiesCtrl, { params: {} })
  await vi.waitFor(() => expect((vm as AllergiesCtrl).list.data).toMatchObject({ allergies: [], has_no_allergies: false }))
  scope.stop()
})

test('an allergy without a name takes no other along', async () => {
  vi.restoreAllMocks()
  vi.spyOn(myHealthService, 'provideGeneralIntro').mockResolvedValue()
  // Sorting asks for the name of each entry. Both a null name and a missing allergy must yield a
  // text there, or the whole list would fail to load.
  const allergies = [{ name: 'Latex' }, { name: null }, null].map((allergy, id) => ({ id, allergy }))
  vi.spyOn(allergiesService, 'getAllergies').mockResolvedValue({ allergies } as never)
  const { scope, vm } = runController(AllergiesCtrl, { params: {} })
  await vi.waitFor(() => expect((vm as AllergiesCtrl).list.data?.allergies).toHaveLength(3))
  scope.stop()
})

test('nobody confirms that there are none over one that was added in another tab', async () => {
  vi.restoreAllMocks()
  vi.spyOn(myHealthService, 'provideGeneralIntro').mockResolvedValue()
  const ask = vi.spyOn(allergiesService, 'getAllergies').mockResolvedValueOnce({ allergies: [], has_no_allergies: false })
  const { scope, vm } = runController(AllergiesCtrl, { params: {} })
  const { list, openFiltersModal } = vm as AllergiesCtrl
  await vi.waitFor(() => expect(list.data?.allergies).toEqual([]))
  ask.mockResolvedValue({ allergies: [{ id: 1, allergy: { name: 'Penicillin' } }], has_no_allergies: false } as never)
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(list.data?.allergies).toHaveLength(1))

  // A late answer to the old filter is ignored.
  let answer!: (reply: object) => void
  // Just the next call gets this pending answer, the one for the old filter. The call after the
  // filter is chosen gets the list with one allergy.
  ask.mockReturnValueOnce(new Promise((done) => { answer = done as never }))
  document.dispatchEvent(new Event('visibilitychange'))
  vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve({ type: [1], isFilteredData: true }) } as never)
  await openFiltersModal()
  await vi.waitFor(() => expect(list.isLoading).toBe(false))
  answer({ allergies: [] })
  // Lets a timer turn pass, so the late answer has been handled before the check. Without it the
  // check could succeed too early.
  await new Promise((done) => { setTimeout(done) })
  expect(list.data?.allergies).toHaveLength(1)
  scope.stop()
})
