import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import '@/services'
import type { ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import './doctorsService'
import { vaccinationBooking } from './vaccinationBooking'

const name = 'Lakeview Vaccination Clinic'
test.each<[string, ProviderCardDetails]>([
  ['the first place of a facility that was found', { name, id: 48, practiceLocations: [{ id: 701 }, { id: 702 }] }],
  ['the place whose card was pressed on the profile', { name, id: 701 }],
])('vaccinations are booked at %s', async (_, details) => {
  const open = vi.fn()
  const practiceLocationsProvidersSearch = vi.fn(async () => ({ results: [{ id: 9 }] }))
  const booking = vaccinationBooking({
    covidVaccineUtils: { isCovidVaccineEnabled: () => Promise.reject(new Error('No answer')) }, doctorsService: { practiceLocationsProvidersSearch },
    modalService: { open },
  } as unknown as Services, 'provider_list')
  void booking.open(details)
  expect(booking.asked).toBe(details.id)
  await flushPromises()
  expect(practiceLocationsProvidersSearch).toHaveBeenCalledWith(701, { is_alias: false })
  expect(open.mock.lastCall![0].resolve.extraData).toMatchObject({ physicianId: 9, practiceLocation: { id: 701, name } })
  expect(booking.asked).toBeNull()
})

test('where nobody gives vaccinations now, the next try asks the platform again', async () => {
  const fetched = vi.fn(async () => new Response(JSON.stringify({ count: 0, results: [] })))
  vi.stubGlobal('fetch', fetched)
  const { commonUtils: { emptyHttpCache }, doctorsService } = Orvia.services
  const openIDXoverCapacityModal = vi.fn()
  const booking = vaccinationBooking({ commonUtils: { emptyHttpCache, openIDXoverCapacityModal }, doctorsService } as unknown as Services, 'provider_list')
  for (const tries of [1, 2]) {
    void booking.open({ name, id: 701 })
    await vi.waitFor(() => expect(openIDXoverCapacityModal).toHaveBeenCalledTimes(tries))
    expect(fetched).toHaveBeenCalledTimes(tries)
  }
})
