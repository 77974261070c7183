/*
 * Runs searches for care against fake services and checks which engine is asked, with what
 * filters, and what page of results comes back. Tests that ask an engine hand it an object with
 * just the methods and flags that its path reads, so a further call on that path needs a fake
 * here, too. The answers pass through the real `platformResult` and `serviceResult`, which some
 * tests call directly.
 */
import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import moment from '@/core/texts/moment'
import '@/services'
import { mapPlaces, platformResult, serviceResult } from './careResult'
import { askForOwn, askPlatform, askPlatformInstead, askService, isForPlatform } from './engines'

const specialties = [
  { id: 3, name: 'Emergency Care' }, { id: 5, name: 'Dermatology' }, { id: 8, name: 'Orthopedics', sub_specialities: [{ id: 81, name: 'Hand Surgery' }] },
]
// Names become ids of the platform: `Dermatology` is 5, and `Hand Surgery` is 81 because
// sub-specialities are searched like their parents. `Emergency Department` is turned back into
// `Emergency Care`, which gives 3. Without a match no id is sent, and the first name becomes the
// text of the search.
test.each([
  ['a speciality and a part of one', { specialityName: ['Dermatology', 'Hand Surgery'] }, { speciality: [5, 81] }],
  ['one that has another name there', { specialityName: ['Emergency Department'] }, { speciality: [3] }],
  ['one that the platform doesn’t know', { specialityName: ['Sleep Medicine'] }, { search: 'Sleep Medicine' }],
  ['those who vaccinate', { isAdultVaccine: true }, { search: 'COVID-FLU' }],
])('virtual visits are looked for on the platform, and with them %s', async (_, form, asked) => {
  const doctorSearch = vi.fn(async () => ({ count: 0, results: [] }))
  const services = { doctorsService: { doctorSearch, getSpecialties: async () => ({ specialties }) } } as unknown as Services
  await askPlatformInstead(services, { form, request: { in_person_or_virtual: [2] }, context: { locationText: '' } }, 1)
  // The argument must match as a whole: a stray `speciality` beside a text search would fail here,
  // and so would the loss of the filter that the request already had.
  expect(doctorSearch).toHaveBeenCalledWith({ in_person_or_virtual: [2], page: 1, ...asked })
})

test('specialities whose names nobody could tell are looked for on the platform, not left out', () => {
  // An empty list and a missing value both count as no names, so the id 5 decides and the answer
  // is true. With a name the service can be asked, and the id no longer calls for the platform.
  expect([[], undefined, ['Dermatology']].map((specialityName) => isForPlatform({ specialities: [5], specialityName }))).toEqual([true, true, false])
})

const video = { id: 'video', content: 'Telehealth Urgent Care' }
test.each([
  ['stands first, once', async () => ({ data: { providers: { results: [video] } } }), ['video', 'near', 'far']],
  ['can’t be asked for', () => Promise.reject(new Error('No answer')), ['near', 'far', 'video']],
])('urgent care keeps places of one name where care by video %s', async (_, videos, keys) => {
  const [near, far] = ['near', 'far'].map((id) => ({ id, content: 'Homewood Urgent Care' }))
  // The search text tells the two requests apart, as the main one sends none here. The main answer
  // holds the video record as well, in last place, so the first case would notice a duplicate.
  const getProviders = async ({ search }: { search?: string }) =>
    search === 'telehealth' ? videos() : { data: { providers: { results: [near, far, video] } } }
  const services = { $featureFlags: { fetchedFeatureFlags: { telehealthExperiment: true } }, providerSearchService: { getProviders } } as unknown as Services
  const { results } = await askService(services, { form: { isUrgentCare: true }, request: {}, context: { locationText: '' } }, 1)
  expect(results.map(({ key }) => key)).toEqual(keys)
})

// A distance of 0 counts as unknown, not as nearest: of 12.4, 0 and 3.2 miles, the third place
// wins with 3.2.
test.each([
  ['the nearest place', [12.4, 0, 3.2], 'Street 3'],
  ['the first one where nobody knows how far they are', [null, 0], 'Street 1'],
])('the way to a facility with several places leads to %s', (_, miles, street) => {
  const location = miles.map((distanceInMiles, at) => ({ distanceInMiles, address: { line: [`Street ${at + 1}`] } }))
  const { address, practiceLocations } = serviceResult({ id: '1', type: 'practice', location: [null!, ...location] }, { locationText: '' }).details
  // The address follows the chosen place, while the list of places keeps its order and still
  // begins with `Street 1`. The null at the head of `location` gets no entry.
  expect([address!.address_line_1, practiceLocations![0]!.address_line_1]).toEqual([street, 'Street 1'])
})

test.each([
  ['the platform', () => platformResult({
    is_practice: false, location_list: [null, { latitude: 33.5, longitude: -86.8 }], practice_locations: [null],
    result_object: { id: 21, user: { full_name: 'Lena Ortiz' }, specialities: [null, { id: 5, name: 'Dermatology' }] },
  } as never, { locationText: '' })],
  ['the service, whose ids may be numbers', () => serviceResult({
    id: 1204550021, name: [null, { given: ['Lena'], family: 'Ortiz' }], specialty: [null, { display: 'Dermatology' }], photo: [null],
    location: [null, { position: { lat: 33.5, lon: -86.8 }, telecom: [null] }], next_available_slot: [null],
  } as never, { locationText: '' })],
])('a record of %s shows, on the map too, though its lists hold nothing in places', (_, read) => {
  const result = read()
  expect(result.details).toMatchObject({ name: 'Lena Ortiz', desg: 'Dermatology' })
  expect(mapPlaces([result])).toMatchObject([{ latitude: 33.5, name: 'Lena Ortiz' }])
})

test('the next free time is found on whatever clock the service tells it', () => {
  // The offsets differ so that comparing the texts would go wrong. At noon UTC, `gone` reads
  // 15:00+04:00, `next` 09:00-04:00 and `later` 03:00-12:00: by text `later` would come first,
  // though `next` is the earliest moment still ahead.
  const [gone, next, later] = [-1, 1, 3].map((hours) => ({ start: moment().add(hours, 'hours').utcOffset(-hours * 4).format() }))
  const { details } = serviceResult({ id: '1', next_available_slot: [later!, gone!, next!] }, { locationText: '' })
  expect(details.nextAvailableAppointment).toBe(next!.start)
})

// The list goes on while held plus new results stay below the smaller of the count and 300: 30 +
// 10 is below 60, 50 + 10 is not, and 290 + 10 reaches 300 although 900 exist.
test.each([
  ['shorter pages than usual', 30, 10, 60, true],
  ['all of them there', 50, 10, 60, false],
  ['more than anybody would read', 290, 10, 900, false],
])('the platform’s list goes on or ends with %s', async (_, held, length, count, next) => {
  const results = Array(length).fill({ is_practice: true, result_object: { id: 1, name: 'Elm Street Clinic' } })
  const services = { doctorsService: { doctorSearch: async () => ({ count, results }) } } as unknown as Services
  const page = await askPlatform(services, { form: {}, request: {}, context: { locationText: '' }, held }, 4)
  expect(page.next).toBe(next)
})

test('the service’s list goes on while nobody knows its length; an empty page takes no speciality away', async () => {
  const filter_values = [{ field: 'specialty', values: [] }]
  // Page 1 has offset 0 and gets a full page of 25, page 2 has offset 25 and gets nothing. The
  // total of the second page is then the 25 held.
  const getProviders = async ({ offset }: { offset: number }) =>
    ({ data: { providers: { total_count: null, filter_values, results: offset ? [] : Array(25).fill({ id: '1' }) } } })
  const services = { $featureFlags: { fetchedFeatureFlags: {} }, providerSearchService: { getProviders } } as unknown as Services
  const ask = (page: number, held: number) => askService(services, { form: {}, request: {}, context: { locationText: '' }, held }, page)
  expect([await ask(1, 0), await ask(2, 25)]).toMatchObject([{ next: true, count: '25' }, { next: false, count: '25', specialities: undefined }])
})

test('a heart stands beside all of the member’s own, also beside those whom the service doesn’t know', async () => {
  // Both records say `favorite: false`, so the hearts can only come from `areFavorites` in the
  // context. The service knows just the first; the second keeps its platform record and the key
  // `provider-1`.
  const results = ['1000000001', '1000000002'].map((npi, id) => ({ is_practice: false, favorite: false, result_object: { id, npi, user: { full_name: 'Lena Ortiz' } } }))
  const services = {
    $featureFlags: { fetchedFeatureFlags: {} }, doctorsService: { doctorSearch: async () => ({ count: 2, results }), getSpecialties: async () => undefined },
    providerSearchService: { getProviders: async () => ({ data: { providers: { results: [{ id: '1000000001', npi: '1000000001' }] } } }) },
  } as unknown as Services
  const own = await askForOwn(services, { form: {}, request: {}, context: { locationText: '', areFavorites: true } }, 1)
  expect(own.results.map(({ details, key }) => [key, details.favorite])).toEqual([['1000000001', true], ['provider-1', true]])
})

test('members find their own providers while the service can\'t be asked', async () => {
  const result = { is_practice: false, result_object: { id: 7, npi: '1000000007', user: { full_name: 'Lena Ortiz' } } }
  const services = {
    $featureFlags: { fetchedFeatureFlags: {} }, doctorsService: { doctorSearch: async () => ({ count: 1, results: [result] }), getSpecialties: async () => undefined },
    providerSearchService: { getProviders: async () => { throw new Error('Down') } },
  } as unknown as Services
  // The rejected request must not reach the caller: the page that the platform gave before it is
  // returned unchanged.
  const own = await askForOwn(services, { form: {}, request: {}, context: { locationText: '' } }, 1)
  expect(own.results.map(({ key }) => key)).toEqual(['provider-7'])
})
