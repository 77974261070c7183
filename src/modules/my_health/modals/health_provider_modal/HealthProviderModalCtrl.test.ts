/*
 * Runs the provider picker with replaced services and checks how places and searches work
 * together. The cases cover a device position that arrives after another place was chosen, a home
 * address that fails to load, and matching names word by word. Each test sets up its services
 * before `runController`, because the controller asks for the position as soon as it starts.
 */
import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '@/core/native/locationFactory'
import '@/services'
import '@/modules/my_doctors/doctorsService'
import '@/modules/login/accountsService'
import { HealthProviderModalCtrl } from './HealthProviderModalCtrl'

const { accountsService, commonUtils, doctorsService, locationFactory, profileService } = Orvia.services

test.each(['found', 'refused'])('a position that is %s late doesn\'t move the search away from the place chosen meanwhile', async (outcome) => {
  // Holds back the answer of the device, so that the test can give it after the filter has closed.
  let answer!: () => void
  vi.spyOn(locationFactory, 'getLocation').mockImplementation((found, failed) => {
    // Code 1 is the standard code for a denied permission.
    answer = () => outcome === 'found' ? found({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition) : failed!({ code: 1 })
  })
  vi.spyOn(doctorsService, 'getAssociatedDoctors').mockResolvedValue({ results: [] } as never)
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  const search = vi.spyOn(doctorsService, 'doctorTypeAheadSearchNew').mockResolvedValue({ specialities: [], results: [] })
  // Spying again on the same method may return the existing spy, so calls from an earlier case are
  // cleared.
  search.mockClear()
  const chosen = { locationSelect: OV_CONSTANTS.en.LOCATION_CHOICES.zip_code, zipcode: '10001' }
  commonUtils.openLocationFilterModal = vi.fn(() => ({ result: Promise.resolve(chosen) })) as never

  const { scope, vm } = runController(HealthProviderModalCtrl, { params: {}, modalInstance: {} })
  const picker = vm as HealthProviderModalCtrl
  // Once this resolves, the ZIP code is the current selection, and the answer that follows is the
  // late one.
  await picker.openLocationFilter()
  answer()
  // A timeout runs after the waiting promise callbacks, so a wrong move to another place would
  // have happened by now.
  await new Promise((done) => { setTimeout(done) })
  picker.search = 'ort'
  await picker.found.load()
  // The last call counts, since it is the one made for the typed text.
  expect(search).toHaveBeenLastCalledWith(expect.objectContaining({ content: 'ort', zipcode: '10001' }))
  expect(picker.placeName).toBe('ZIP 10001')
  scope.stop()
})

test('a home address that can\'t be read holds up no search by name', async () => {
  vi.spyOn(locationFactory, 'getLocation').mockImplementation((_, failed) => { failed!({ code: 1 }) })
  vi.spyOn(profileService, 'getProfile').mockRejectedValue({ status: 500 })
  vi.spyOn(doctorsService, 'getAssociatedDoctors').mockResolvedValue({ results: [] } as never)
  const search = vi.spyOn(doctorsService, 'doctorTypeAheadSearchNew').mockResolvedValue({ specialities: [], results: [] })
  search.mockClear()
  const { scope, vm } = runController(HealthProviderModalCtrl, { params: {}, modalInstance: {} })
  const picker = vm as HealthProviderModalCtrl
  // The denied position leads to the home address, whose profile request fails, so the error marks
  // the point where the place is stuck.
  await vi.waitFor(() => expect(picker.found.error).toBeTruthy())
  picker.search = 'ort'
  // Typing after an error drops the failed lookup, and the search goes on without a place.
  picker.onType()
  await vi.waitFor(() => expect(picker.found.data).toEqual([]))
  expect(search).toHaveBeenCalledWith(expect.objectContaining({ content: 'ort' }))
  scope.stop()
})

test('a provider is found by first and last name, though a middle name stands between them', async () => {
  vi.spyOn(locationFactory, 'getLocation').mockImplementation((found) => { found({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition) })
  vi.spyOn(doctorsService, 'getAssociatedDoctors').mockResolvedValue({ results: [] } as never)
  // The second name shares only 'Lena' with the search, so it shows that every word must match.
  const results = ['Dr. Lena M. Ortiz', 'Dr. Lena Falk'].map((full_name, id) => ({ id, full_name }))
  vi.spyOn(doctorsService, 'doctorTypeAheadSearchNew').mockResolvedValue({ specialities: [], results } as never)
  const { scope, vm } = runController(HealthProviderModalCtrl, { params: {}, modalInstance: {} })
  const picker = vm as HealthProviderModalCtrl
  // No typing event is needed: the search for the first position starts later and reads the text
  // then.
  picker.search = 'lena ortiz'
  await vi.waitFor(() => expect(picker.matches.map(({ heading }) => heading)).toEqual(['Dr. Lena M. Ortiz']))
  scope.stop()
})
