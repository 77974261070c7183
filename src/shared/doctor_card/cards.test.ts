/*
 * Mounts doctor and facility cards against an imitated search and a fixed clock, and checks the
 * free times that they show and report. The remaining tests call helpers directly: the facility's
 * code, where a call to book leads, and how ratings become stars. Dialogs and navigation are
 * replaced for the whole file, and their recorded calls are cleared after each test so that counts
 * start at zero.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import '@/services'
import { behaviours } from '../behaviours'
import FacilityCard from '../facility_card/facility_card.vue'
import { callToBook } from './callToBook'
import DoctorCard from './doctor_card.vue'
import { facilityId } from './freeTimes'
import type { CardLocation, ProviderCardDetails } from './providerCardDetails'
import { starsOf } from './starsOf'

// An evening at the clinics that is the next day in UTC.
const NOW = '2027-01-06T01:00:00Z'
const open = vi.spyOn(Orvia.services.modalService, 'open').mockReturnValue({} as never)
const leave = vi.fn()
// With only a setter, an address is recorded instead of followed.
vi.stubGlobal('location', { set href(address: string) { leave(address) } })

// Fakes `Date` alone, because `flushPromises` needs real scheduling to finish.
beforeEach(() => { vi.useFakeTimers({ now: new Date(NOW), toFake: ['Date'] }) })
afterEach(() => {
  vi.useRealTimers()
  // Clears the recorded calls but keeps the return values, so `open` still answers in the next
  // test.
  vi.clearAllMocks()
})

/**
 * Without a result, the answer is an empty list, as when the search knows nobody.
 */
const searchThatFinds = (result?: object) =>
  ({ getProviders: async () => ({ data: { providers: { results: result ? [result] : [] } } }) }) as never
async function textOf(card: typeof DoctorCard | typeof FacilityCard, details: Partial<ProviderCardDetails>) {
  const shown = mount(card as typeof FacilityCard, {
    props: { details: { name: 'Bayside', ...details }, searchResultPage: true, onNextAvailableDataLoad: told },
    global: { mocks: { $t: translate, $rootScope: Orvia.rootScope }, plugins: [behaviours] },
  })
  // The search answers asynchronously, so the free times aren't drawn until its promises have
  // settled.
  await flushPromises()
  // Folds line breaks and indentation from the markup into single spaces, so that whole phrases
  // can be matched.
  return shown.text().replace(/\s+/g, ' ')
}
const told = vi.fn()

const slots = (...starts: string[]) => ({ next_available_slot: starts.map((start) => ({ start })), bookable: { online: true } })
// January 5 at 15:00 UTC is ten hours before `NOW` and is skipped. January 12 wins over January 13
// although it is listed later, so the order of the answer must not matter.
test.each([
  ['the earliest that is still to come', slots('2027-01-05T15:00:00Z', '2027-01-13T15:00:00Z', '2027-01-12T15:00:00Z'), 'Tue. January 12, 2027'],
  ['found among times that are left out', { next_available_slot: [null, { start: '2027-01-12T15:00:00Z' }] }, 'Tue. January 12, 2027'],
  ['none when all have passed', slots('2027-01-05T15:00:00Z'), undefined],
  ['what the page knows when the search knows nobody', undefined, 'Fri. January 8, 2027'],
])('a provider’s next free time is %s', async (_, result, day) => {
  const text = await textOf(DoctorCard, {
    npi: '12', canBookAppointment: true, nextAvailableAppointment: '2027-01-08T15:00:00Z', providerService: searchThatFinds(result),
  })
  if (day) expect(text).toContain(`Next available: ${day}`)
  else expect(text).not.toContain('Next available')
  // The page is told once in each case, even when no free time is left.
  expect(told).toHaveBeenCalledOnce()
})

// `NOW` is 8 p.m. on January 5 at the clinics. 14:00 UTC is 9 a.m. that same day and still counts,
// though the hour has passed; 04:00 UTC is 11 p.m. on January 4 and doesn't.
test.each([['today', '2027-01-05T14:00:00Z', true], ['yesterday', '2027-01-05T04:00:00Z', false]])(
  'a free time on record counts by the day at the clinics: one of %s', async (_, nextAvailableAppointment, isShown) => {
    const details = { nextAvailableAppointment, canBookAppointment: true, canBookUrgentCareAppointment: true }
    for (const card of [DoctorCard, FacilityCard]) expect((await textOf(card, details)).includes('Next available')).toBe(isShown)
  })

// Today is Tuesday, January 5. Six days ahead a weekday is clear by itself, but after seven
// "Tuesday" would be ambiguous, so the date is added. February 5 guards against comparing the day
// of the month alone. Of four times today three are shown, and times on a later day are left out.
test.each([
  ['today, with two more times', ['2027-01-06T01:15:00Z', '2027-01-06T01:30:00Z', '2027-01-06T01:45:00Z', '2027-01-06T02:00:00Z'],
    'Today at 8:15 p.m., 8:30 p.m., 8:45 p.m.'],
  ['tomorrow alone', ['2027-01-06T14:00:00Z', '2027-01-07T14:00:00Z'], 'Tomorrow at 9:00 a.m.'],
  ['in six days', ['2027-01-11T14:00:00Z'], 'Monday at 9:00 a.m.'],
  ['in a week', ['2027-01-12T14:00:00Z'], 'Tuesday, January 12 at 9:00 a.m.'],
  ['the same day of the next month', ['2027-02-05T14:00:00Z'], 'Friday, February 5 at 9:00 a.m.'],
])('an urgent care location is free %s', async (_, starts, words) => {
  const text = await textOf(FacilityCard, {
    alias: 'BAY', canBookUrgentCareAppointment: true, providerService: searchThatFinds(slots(...starts)),
  })
  expect(text).toContain(`Next available: ${words}`)
  // The page receives the first start as the search gave it, not the wording shown.
  expect(told).toHaveBeenCalledExactlyOnceWith({ nextAvailableAppointment: starts[0] })
})

// A bare code gets the prefix, whether text or number; a code that has it already must not get it
// twice.
test.each(['38', 38, 'Velmont-Alias-38'])('the search knows a facility by its code, as whatever it comes: %o', (alias) => {
  expect(facilityId(alias)).toBe('Velmont-Alias-38')
})

/**
 * Each digit tells where a number came from: 1 and 2 are for scheduling, 8 is the practice's and 9
 * the provider's.
 */
const place = (...scheduling_phone_numbers: string[]): CardLocation => ({ scheduling_phone_numbers, practice_phone: '8' })
test.each([
  ['the one number of the one practice', [place('1')], 'tel:1'],
  ['the practice where it has none for appointments', [place()], 'tel:8'],
  ['the provider without a practice', [], 'tel:9'],
  ['the choice between two numbers', [place('1', '2')], undefined],
  ['the choice between two practices', [place('1'), place()], undefined],
])('a call to book leads to %s', (_, practiceLocations, address) => {
  callToBook({ name: 'Lena Ortiz', practiceLocations, providerPhone: '9' })
  if (address) expect(leave).toHaveBeenCalledExactlyOnceWith(address)
  else expect(open).toHaveBeenCalledOnce()
})

test.each([
  [4.3, [4, 1, 0]], [4.2, [4, 0, 1]], [3.75, [4, 0, 1]], [3.7, [3, 1, 1]], [0.2, [0, 0, 5]], [7, [5, 0, 0]],
])('a rating of %d in full, half and empty stars: %j', (rating, stars) => {
  // Relies on `starsOf` returning its counts in the order full, half, empty.
  expect(Object.values(starsOf(rating))).toEqual(stars)
})
