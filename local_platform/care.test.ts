/*
 * Checks the app's care services against the local platform, with no network between them. The
 * tests share one platform, built from the areas, and one set of request headers. Before each test
 * the platform is reset, a member is signed in again and the HTTP cache is emptied, so no test
 * leans on what an earlier one left. A large table asks service methods for any answer at all, and
 * the tests after it look at contents: a member's own providers, the number of search results and
 * which free time can be booked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/modules/my_doctors/find_a_doctor/reziRireService'
import '@/modules/find_care/schedulingService'
import '@/modules/my_doctors/doctorsService'
import '@/modules/my_doctors/talk_to_doctor/teladocService'
import { providerSearch } from './areas/provider_search'
import { places } from './areas/places'
import { wellnessPrograms } from './areas/programs'
import { providers } from './areas/providers'
import { scheduling } from './areas/scheduling'
import { teladoc } from './areas/teladoc'
import { Platform } from './platform'
import { careTeam, physicians, practices } from './world'

/**
 * The areas are merged by key, so if two had the same key, the later one would win.
 */
const platform = new Platform({ ...places, ...providerSearch, ...providers, ...scheduling, ...teladoc, ...wellnessPrograms })
/**
 * Read by the `fetch` stub at the time of each request, so a new sign-in takes effect without
 * stubbing again.
 */
let headers: Record<string, string>

/** `fetch` goes straight to the platform, so each test covers a service and its endpoints. */
vi.stubGlobal('fetch', async (address: string, { body, method }: RequestInit) => {
  // The base lets relative addresses parse. Its host is dropped, as only the path and the query go
  // on.
  const { pathname, searchParams } = new URL(address, 'http://platform.test')
  // Every value becomes a list, even a single one: `?a=1&a=2&b=3` gives `{ a: ['1', '2'], b: ['3']
  // }`.
  const query = Object.fromEntries([...new Set(searchParams.keys())].map((key) => [key, searchParams.getAll(key)]))
  // The path loses its outer slashes and gets exactly one at the end, unless it ends in `graphql`:
  // `/a/b` becomes `a/b/`, and `/graphql/` becomes `graphql`. A body that isn't a string, such as
  // the `FormData` of `uploadAttachments`, arrives as an empty object.
  const reply = await platform.handle({
    method: method!, path: pathname.replace(/^\/+|\/*$/g, '').replace(/(?<!graphql)$/, '/'), query, headers,
    body: typeof body === 'string' ? JSON.parse(body) as Record<string, unknown> : {},
  })
  // Other replies are unwrapped to their `data`, or passed whole if they have none. GraphQL
  // replies keep the envelope.
  const { data } = reply.body as { data?: unknown }
  const isGraph = pathname.includes('graphql')
  return new Response(JSON.stringify(isGraph ? reply.body : data ?? reply.body), { status: reply.status })
})
const { services } = Orvia
const { doctorsService: doctors, providerSearchService: pss, reziRireService, schedulingService, teladocService } = services

beforeEach(() => {
  platform.reset()
  // Signing in follows the reset, so the token belongs to the state that the test works on.
  headers = { accept: '*', portal: 'orvia', 'app-portal': 'orvia', authorization: `Token ${platform.signIn(platform.members[0]!)}` }
  services.Divurodarez.emptyHttpCache()
})

const { id, npi } = physicians.ortiz
const place = { address_line_1: '1 Elm Street', city: 'Boise', state: 'ID', zipcode: '83702', phone: '+12085550142' }
const doctor = { ...place, first_name: 'Ida', last_name: 'Moss', practice_name: 'Moss' }
const facility = { ...place, name: 'Moss Clinic', facilityType: 1, provider_sub_type: 1 }
/**
 * The cast to `never` lets this short payload pass for the service's full parameter type. The last
 * test has to cast it back to an object to spread it.
 */
const booking = {
  slot: '2027-01-05T15:00:00', physician: id, visit_reason_code: 'FU', visit_reason_text: 'Follow-up',
  visitor_data: { first_name: 'Ada', last_name: 'Fenwick' },
} as never

// Each entry becomes a test of its own, with its key as the name, so `beforeEach` runs between
// them and a deletion in one can't disturb the next.
test.each(Object.entries({
  doctorSearch: () => doctors.doctorSearch({ page: 1 }),
  doctorTypeAheadSearchNew: () => doctors.doctorTypeAheadSearchNew({ content: 'car' }),
  getAllDoctors: () => doctors.getAllDoctors(),
  practiceLocationsProvidersSearch: () => doctors.practiceLocationsProvidersSearch(practices.harborview.id),
  doctorProfile: () => doctors.doctorProfile(npi, { is_npi: true }),
  addDoctor: () => doctors.addDoctor(doctor),
  editDoctor: () => doctors.editDoctor(901, doctor),
  // Only the second answer is compared, but a refused deletion rejects the chain and fails the
  // test too.
  deleteDoctor: () => doctors.deleteDoctor(901).then(() => doctors.undeleteDoctor(901)),
  doctorPCPToggle: () => doctors.doctorPCPToggle(id),
  facilityDetail: () => doctors.facilityDetail('BHM38', { is_alias: true }),
  // Editing, deleting and restoring need the id that adding returns, so these steps run in this
  // order.
  facilities: async () => {
    const { id: own } = await doctors.addFacility(facility)
    await doctors.editFacility(own, facility)
    await doctors.deleteFacility(own)
    return doctors.undeleteFacility(own)
  },
  facilityFavoriteToggle: () => doctors.facilityFavoriteToggle(38),
  locationDetail: () => doctors.locationDetail(43),
  toggleLocationFavorite: () => doctors.toggleLocationFavorite(43),
  getSpecialties: () => doctors.getSpecialties(),
  getProviderSubTypes: () => doctors.getProviderSubTypes(),
  providerFilterChoices: () => doctors.providerFilterChoices({ filter_options: ['insurance'] }),
  getAppointmentProviderSlots: () => doctors.getAppointmentProviderSlots({ provider: id }, true),
  getReasonsForVisit: () => doctors.getReasonsForVisit({}),
  checkInsuranceCoverage: () => doctors.checkInsuranceCoverage({ physician: id, insurance: 1 }),
  clientSSOLogin: () => doctors.clientSSOLogin(),
  submitPhysicianAffidavit: () => doctors.submitPhysicianAffidavit({ signature: 'x' }),
  getProviderInsurance: () => reziRireService.getProviderInsurance(),
  getProviders: () => pss.getProviders({ client: [{}], specialty: [{ display: 'Cardiology' }] }),
  getTypeahead: () => pss.getTypeahead({ client: [{}], search: 'car' }),
  getProviderDetails: () => pss.getProviderDetails({ client: [{}], id_: [npi] }),
  getFacilityDetails: () => pss.getFacilityDetails({ client: [{}], id_: ['Velmont-Alias-BHM38'] }),
  getAppointmentProtocol: () => schedulingService.getAppointmentProtocol({ provider: id }),
  registerAppointmentMember: () => schedulingService.registerAppointmentMember({ payload: {} as never }),
  getUserEmpi: () => schedulingService.getUserEmpi({}),
  bookVelmontAppointment: () => schedulingService.bookVelmontAppointment(booking),
  getTeladocPrerequisites: () => teladocService.getTeladocPrerequisites(),
  uploadAttachments: () => teladocService.uploadAttachments(new FormData()),
  acceptTeladocTerms: () => teladocService.acceptTeladocTerms(),
  requestConsultation: () => teladocService.requestConsultation({ member: 1, phone: '+12025550164', pharmacy: 51 }),
  getQuiz: () => teladocService.getQuiz(),
  submitQuiz: () => teladocService.submitQuiz({}),
  updateMemberInsuranceId: () => teladocService.updateMemberInsuranceId({ member_insurance_id: '1' }),
}))('the platform answers %s', async (_, ask) => {
  // `expect.anything()` matches all but null and undefined, so an empty list passes. A rejected
  // request fails.
  expect(await ask()).toEqual(expect.anything())
})

test('members find their own providers, and lose whom they no longer want', async () => {
  // `sort()` without a comparator orders numbers as text. The expected lists rely on the care
  // team's ids being in that order, with 901 after them.
  const own = async () => (await doctors.getAssociatedDoctors()).results.map((one) => one.result_object.id).sort()
  const ids = careTeam.map((one) => one.id)
  expect(await own()).toEqual([...ids, 901])
  // This provider is a favourite already, as the first check shows, so the toggle takes it away.
  await doctors.doctorFavoriteToggle(ids[1]!)
  await doctors.deleteDoctor(901)
  expect(await own()).toEqual([ids[0], ids[2]])
})

// The counts follow the sample data, so adding a provider or facility to careDirectory.ts can
// change them. Speciality 4 is Cardiology, by its place in `specialties`; the Spanish speaker
// among the cardiologists listed there has id 117, as 117 % 3 is 0.
test.each([
  ['everybody', {}, 62],
  ['one house', { facilities: [practices.hospital.id], physician_data_only: true }, 10],
  ['cardiologists who speak Spanish', { speciality: [4], languages: ['Spanish'], physician_data_only: true }, 1],
  ['nobody', { search: 'xyz' }, 0],
])('a search finds %s', async (_, query, count) => {
  expect((await doctors.doctorSearch({ page: 1, ...query })).count).toBe(count)
})

test('an appointment can be had at the second free time of a day, not at the first', async () => {
  const [first, second] = await doctors.getAppointmentProviderSlots({ provider: id })
  // `& {}` takes undefined out of the type that destructuring gives `first`.
  const book = ({ date, time }: typeof first & {}) =>
    schedulingService.bookVelmontAppointment({ ...booking as object, slot: `${date}T${time}` } as never)
  // The stub hands on the platform's status, which is how the refusal reaches the service as a
  // 400.
  await expect(book(first!)).rejects.toMatchObject({ status: 400 })
  expect(await book(second!)).toMatchObject({ visit_reason_text: 'Follow-up' })
})
