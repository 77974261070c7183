/*
 * Tests the doctors service and its helpers against a fake `fetch` that answers by path. Merging
 * of the platform's and the search's records is checked directly on the detail functions; the
 * other tests look at results, at the requests sent and at whether the router was asked for an
 * error page. Answers, recorded calls, the HTTP cache and the previous route are reset before each
 * test, since kept searches depend on them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { installRestHandlers } from '@/core/rest/handlers'
import { router } from '@/core/router'
import '@/services'
import './doctorFactory'
import './doctorsService'
import { facilityDetail, providerDetail } from './hybridDetail'

const { doctorFactory, doctorsService, providerSearchService } = Orvia.services
const user = { full_name: 'Lena Ortiz' }

/** The platform's answers by path; other paths get a 404. */
let answers: Record<string, unknown>
const fetched = vi.fn(async (address: string) => {
  // Host, query and leading slashes are removed before the lookup. The base address is there only
  // so that relative addresses can be parsed.
  const data = answers[new URL(address, 'http://platform.test').pathname.replace(/^\/+/, '')]
  // An empty object still counts as an answer and gives 200, while a path that is absent gives
  // 404.
  return new Response(JSON.stringify(data ?? {}), { status: data ? 200 : 404 })
})
vi.stubGlobal('fetch', fetched)
installRestHandlers()
/**
 * Navigation is recorded instead of carried out, so tests can tell whether a failure led to
 * another page.
 */
const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)

beforeEach(() => {
  answers = {}
  vi.clearAllMocks()
  // Without this an answer kept from one test could satisfy a request of the next, and the counts
  // of requests would be wrong.
  Orvia.services.Divurodarez.emptyHttpCache()
  Orvia.rootScope.fromState = undefined
})

test.each([
  ['lists that the search has replace the platform’s whole, empty ones don’t',
    { languages: [{ long_name: 'English' }, { long_name: 'German' }], specialities: [{ id: 1, name: 'Cardiology' }] },
    { languages: [{ long_name: 'Spanish' }], specialities: [] },
    { languages: [{ long_name: 'Spanish' }], specialities: [{ id: 1, name: 'Cardiology' }] }],
  ['the rest is laid over it, and null counts',
    { pcp: true, med_school: 'Cahaba', rating_data: { average_rating: 4, review_count: 9 } },
    { med_school: null, rating_data: { average_rating: 5 } },
    { pcp: true, med_school: null, rating_data: { average_rating: 5, review_count: 9 } }],
])('a provider in both searches: %s', (_, known, found, all) => {
  // Nested records are merged field by field: a rating of 4 with 9 reviews and a found rating of 5
  // give 5 with 9 reviews. Lists are not merged but taken whole from one side.
  expect(providerDetail({ id: 21, user, ...known }, { user, ...found } as never)).toEqual({ id: 21, user, ...all })
})

test('members without providers of their own have none to choose from', async () => {
  answers = { 'v1.1/api/doctors/search-providers': { count: 0, results: null } }
  expect(await doctorsService.getOwnPhysicians()).toEqual([])
})

test('a client without popular specialities keeps all others', async () => {
  const specialties = [{ id: 1, name: 'Cardiology' }]
  // The two lists come from separate requests; null for the popular ones must not cost the member
  // the full list.
  answers = { 'v1.1/api/doctors/specialities': { data: specialties }, 'v1.1/api/doctors/specialities/popular': { data: null } }
  expect(await doctorsService.getSpecialties()).toEqual({ specialties, popularSpecialties: [] })
})

const ortiz = { id: 21, is_practice: false, result_object: { id: 21, user } }
// The columns are the title, the path below the doctors API, the payload, the call and what it
// should return. Null entries inside a list are dropped, and a null list becomes empty or, for the
// filters, is left out.
test.each<[string, string, unknown, () => Promise<unknown>, unknown]>([
  ['a search', 'search-providers', { count: 1, results: [null, ortiz] }, () => doctorsService.getOwnPhysicians(), [ortiz.result_object]],
  ['the suggestions', 'type-ahead/new', { specialities: null, results: [null, { id: 21 }] },
    () => doctorsService.doctorTypeAheadSearchNew({ content: 'ort' }), { specialities: [], results: [{ id: 21 }] }],
  ['the filters', 'provider-filter-choices', { facilities: null, gender: [null, { id: 'F', name: 'Female' }] },
    () => doctorsService.providerFilterChoices({}), { gender: [{ id: 'F', name: 'Female' }] }],
  ['who gives vaccinations', 'vaccine-location-providers/7', { count: 0, results: null },
    () => doctorsService.practiceLocationsProvidersSearch(7), { count: 0, results: [] }],
])('%s can be read though lists or records in them are missing', async (_, path, data, ask, read) => {
  // The payload sits under `data` here, while the test of members without providers answers the
  // same search without that wrapper. Both forms have to be readable.
  answers = { [`v1.1/api/doctors/${path}`]: { data } }
  expect(await ask()).toEqual(read)
})

test('a facility keeps what the search doesn’t know, place by place', () => {
  // All places share the id 1, so South can only get its own numbers if the name is compared too.
  const place = (name: string, own: object) => ({ practice_location_id: 1, name, ...own })
  // North is gone because the search doesn't list it. A null phone from the search keeps the
  // platform's, unlike in provider records, where null replaces the value; the list ["5"] replaces
  // ["3", "4"] whole.
  expect(facilityDetail({
    id: 38, name: 'Bayside', phone: '1', practice_locations: [
      place('North', {}), place('South', { phone: '2', scheduling_phone_numbers: ['3', '4'] }),
    ],
  }, {
    name: 'Bayside Urgent Care', phone: null, practice_locations: [place('South', { phone: null, scheduling_phone_numbers: ['5'] })],
  } as never)).toEqual({
    id: 38, name: 'Bayside Urgent Care', phone: '1',
    practice_locations: [place('South', { phone: '2', scheduling_phone_numbers: ['5'] })],
  })
})

test.each([
  ['two places of one name each keep their own number', [1, 2], [2, 1], ['phone 2', 'phone 1']],
  ['a place of that name that nobody knows has none', [1, 2], [3], [undefined]],
  ['a namesake of the only one that is known has none', [1], [1, 2], ['phone 1', undefined]],
])('%s', (_, known, found, phones) => {
  // All places have the same name, so only the id can tell them apart. The found order [2, 1] must
  // give "phone 2" before "phone 1", which matching by name or position would get wrong.
  const places = (ids: number[], own = (_id: number) => ({})) => ids.map((id) => ({ practice_location_id: id, name: 'Bayside', ...own(id) }))
  const { practice_locations } = facilityDetail(
    { id: 38, name: 'Bayside', practice_locations: places(known, (id) => ({ phone: `phone ${id}` })) as never },
    { name: 'Bayside', practice_locations: places(found) as never })
  expect(practice_locations!.map(({ phone }) => phone)).toEqual(phones)
})

test('a facility without places at the platform has those of the search', () => {
  const practice_locations = [{ practice_location_id: 1, name: 'North' }]
  // Here the platform's list is null, so there is nothing to match and the search's places are
  // taken as they are.
  expect(facilityDetail({ id: 38, name: 'Bayside', practice_locations: null as never }, { name: 'Bayside', practice_locations }))
    .toMatchObject({ practice_locations })
})

test('without the search’s detail there is no page, without the platform’s there is', async () => {
  const search = vi.spyOn(providerSearchService, 'getFacilityDetails').mockResolvedValue({ name: 'Bayside' })
  // The platform has no answer yet and gives 404, so the result comes from the search alone. The
  // platform is asked for the bare "BAY", the search for the id with its prefix.
  expect(await doctorsService.facilityDetailPssHybrid('Velmont-Alias-BAY', {}, [{}])).toEqual({ name: 'Bayside' })
  expect(fetched.mock.lastCall![0]).toMatch(/practices\/BAY\/?\?ignore_error=true/)
  expect(search).toHaveBeenCalledWith(expect.objectContaining({ id_: ['Velmont-Alias-BAY'] }))
  expect(go).not.toHaveBeenCalled()

  answers['v1.1/api/member/practices/BAY'] = { id: 38, name: 'Bayside' }
  // The reverse case: the platform knows the facility but the search doesn't, so the call rejects
  // and the error page replaces the current entry in the history.
  search.mockResolvedValue(null)
  await expect(doctorsService.facilityDetailPssHybrid('BAY', {}, [{}])).rejects.toThrow()
  expect(go).toHaveBeenCalledWith('page_not_found', {}, expect.objectContaining({ location: 'replace' }))
})

test('a search is kept for whoever comes back from a profile, until something has changed', async () => {
  answers = { 'v1.1/api/doctors/search-providers': { count: 0, results: [] }, 'v1.1/api/doctors/21/toggle-favorite': {} }
  // Counts the requests of one search for a given previous route. Clearing just before the search
  // keeps the toggle's own request out of the count.
  const asked = async (from: string, page = 1) => {
    Orvia.rootScope.fromState = { name: from } as never
    fetched.mockClear()
    await doctorsService.doctorSearch({ page })
    return fetched.mock.calls.length
  }
  // Coming from a profile reuses the kept answer, and coming from the dashboard asks again. After
  // the toggle even the way back from a profile needs a new request.
  expect(await asked('dashboard')).toBe(1)
  expect(await asked('doctor_profile')).toBe(0)
  expect(await asked('dashboard')).toBe(1)
  await doctorsService.doctorFavoriteToggle(21)
  expect(await asked('doctor_profile')).toBe(1)
})

test.each([
  ['is turned over', false, ['21', 'toggle-favorite']],
  ['stays where another window or a lost try has set it', true, ['21']],
])('a mark %s', async (_, favorite, asked) => {
  answers = { 'v1.1/api/doctors/21': { favorite }, 'v1.1/api/doctors/21/toggle-favorite': {} }
  await doctorsService.mark(21, 'favorite', true)
  // The mark is read first and toggled only if it differs from the wanted one, so an existing mark
  // costs a single request. Dropping empty parts copes with a slash at the end of the address.
  expect(fetched.mock.calls.map(([address]) => address.split('/').filter(Boolean).at(-1))).toEqual(asked)
})

test.each([
  ['a provider who is removed', () => doctorsService.deleteDoctor(21)],
  ['a connection that is revoked', () => doctorsService.medicalConnectionRevoke(7)],
])('a search waits until it can know of a change, unless somebody else asks by then: %s', async (_, change) => {
  answers = { 'v1.1/api/doctors/search-providers': { count: 0, results: [] } }
  let answer!: (response: Response) => void
  // The first request, the change itself, stays open until `answer` is called, which holds the
  // service in the state between sending and knowing.
  fetched.mockReturnValueOnce(new Promise((answered) => { answer = answered }))
  const changed = change()
  const searched = doctorsService.doctorSearch({ page: 2 })
  // A turn of the timer lets pending promises run. If the search didn't wait for the change, its
  // request would have been counted by now.
  await new Promise((done) => setTimeout(done))
  expect(fetched).toHaveBeenCalledOnce()
  answer(new Response('{}'))
  await Promise.all([changed, searched])
  expect(fetched).toHaveBeenCalledTimes(2)

  // This removal never gets an answer. The search after `forget` must finish regardless; if it
  // still waited, the test would time out.
  fetched.mockReturnValueOnce(new Promise(() => {}))
  void doctorsService.deleteDoctor(21)
  doctorsService.forget()
  await doctorsService.doctorSearch({ page: 3 })
})

test.each([
  ['the page after the last one of a search', () => doctorsService.doctorSearch({ page: 4 })],
  ['a suggestion while the member types', () => doctorsService.doctorTypeAheadSearchNew({ content: 'ort' })],
  ['a place whose page words its own failure', () => doctorsService.locationDetail(43)],
  ['a provider who can’t be saved', () => doctorsService.editDoctor(21, {} as never)],
])('%s leads to no error page', async (_, ask) => {
  await expect(ask()).rejects.toMatchObject({ status: 404 })
  // A redirect might follow the rejection a little later, so the check of the router waits one
  // turn of the timer.
  await new Promise((done) => setTimeout(done))
  expect(go).not.toHaveBeenCalled()
})

test('a distance that can’t be chosen gives the usual one', () => {
  expect(doctorFactory.getDefaultProviderSearchDistance(10).id).toBe(10)
  // 7 isn't among the distances on offer, so the default of 50 is returned, not the nearest choice
  // of 10.
  expect(doctorFactory.getDefaultProviderSearchDistance(7).id).toBe(50)
})
