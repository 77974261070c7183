/*
 * Drives TalkToDoctorCtrl without mounting a component: a test runs it in an effect scope, puts
 * spies in place of the service calls and then checks the step, photos, terms and requests on the
 * view model. In most tests getTeladocPrerequisites never answers, and where submitting needs its
 * data the test writes vm.prerequisites.data by hand. All tests share Orvia.services, the router
 * and the tab's storage. Spies aren't cleaned up after each test here, so one that is set again
 * may still hold earlier calls, and the order of the tests matters.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { inTab } from '@/core/storage/stored'
import '@/areas'
import '@/services'
import { TalkToDoctorCtrl } from './TalkToDoctorCtrl'

const { kinfoldFactory, kinfoldService } = Orvia.services
/**
 * Kept in a variable because the test about the child makes the first answer undefined and expects
 * 'alma' from a later one.
 */
const username = vi.spyOn(kinfoldService, 'getOriginalUserUsername').mockReturnValue('alma')

/**
 * A relative who lacks nothing. Other cases are spread from this object, with phone null or
 * another id, so it must stay unchanged. The form holds the same number without +1.
 */
const ben = { id: 2, username: 'ben', display_text: 'Ben', gender: 'Male', phone: '+12025550164', state: 'AL' }

test('the doctor gets every photo, none of them twice, and nothing else', async () => {
  const { teladocService } = Orvia.services
  // A promise that never settles keeps the answer about the prerequisites from changing the step
  // in the middle of the test.
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  const upload = vi.spyOn(teladocService, 'uploadAttachments').mockResolvedValue({ consultation_id: 7 })
  // Number of entries in each uploaded form: [1, 2] means one photo in the first upload and two in
  // the second.
  const counts = () => upload.mock.calls.map(([form]) => [...form.keys()].length)
  // The scope owns the watchers that a component would otherwise own. Its run method may return
  // undefined by type, hence the exclamation mark.
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  vm.step = 'photos'
  const photo = () => new File(['a'], 'a.png', { type: 'image/png' })
  // One file that isn't a picture turns down the whole selection: the valid PNG beside the PDF
  // isn't kept either.
  vm.addPhotos([photo(), new File(['letter'], 'letter.pdf', { type: 'application/pdf' })])
  expect([vm.isNoPicture, vm.photos.length]).toEqual([true, 0])
  vm.addPhotos([photo()])
  vm.sendPhotos()
  // Added while the first upload is still on its way. The answer to that upload therefore can't
  // lead on to the terms, and the second send carries both photos in one form.
  vm.addPhotos([photo()])
  await flushPromises()
  expect(vm.step).toBe('photos')
  vm.sendPhotos()
  await flushPromises()
  expect([vm.step, counts()]).toEqual(['terms', [1, 2]])

  // Going back and sending an unchanged list reaches the terms again without a third upload.
  vm.goBack()
  vm.sendPhotos()
  await flushPromises()
  expect([vm.step, counts()]).toEqual(['terms', [1, 2]])

  // Stubbed only around choosePharmacy, so that the choice of 'Other' doesn't really change the
  // route.
  const moved = vi.spyOn(router.stateService, 'go').mockReturnValue(Promise.resolve() as never)
  vm.choosePharmacy({ id: 'Other', name: 'Other' })
  moved.mockRestore()
  // The photos are handed over once: the first controller opened afterwards gets both, the second
  // starts with none.
  const [back, anew] = [0, 1].map(() => effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!)
  expect([back!.photos.length, anew!.photos.length]).toEqual([2, 0])
  // What was already uploaded is remembered along with the photos, so the count stays at [1, 2]
  // and the terms show at once.
  back!.sendPhotos()
  expect([back!.step, counts()]).toEqual(['terms', [1, 2]])
})

test('photos and confirmations of one patient don\'t go out with another\'s request, nor does an upload that was still on its way', async () => {
  const { teladocService } = Orvia.services
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  // The promise's executor runs synchronously, so the placeholder is replaced by the real resolver
  // before the controller starts. The test thereby decides when the upload ends.
  let arrive = (_: { consultation_id: number }) => {}
  vi.spyOn(teladocService, 'uploadAttachments').mockReturnValueOnce(new Promise((arrived) => { arrive = arrived }))
  const request = vi.spyOn(teladocService, 'requestConsultation').mockResolvedValue({ status: { scheduling: true } })
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  vm.prerequisites.data = { teladoc_terms_accepted: true } as typeof vm.prerequisites.data
  vm.consultancy = { familyMember: ben, phoneNumber: '2025550164', pharmacy: { id: 51, name: 'Elm Street Pharmacy' } }
  // Lets the watchers deal with the filled form first, so that only the later changes can clear
  // photos or terms.
  await flushPromises()
  const said = () => [vm.photos.length, vm.terms.includes(true)]
  vm.addPhotos([new File(['a'], 'a.png', { type: 'image/png' })])
  vm.terms = [true, true, true]
  // Another pharmacy withdraws the three confirmations but leaves the photo. Another relative,
  // further down, clears both.
  vm.consultancy.pharmacy = { id: 52, name: 'Five Points Pharmacy' }
  await flushPromises()
  expect(said()).toEqual([1, false])

  vm.terms = [true, true, true]
  vm.sendPhotos()
  await flushPromises()
  // The relative changes from id 2 to id 3 before the upload answers. The late consultation_id 7
  // belongs to the former relative, so the request for member 3 must go out without it.
  vm.consultancy.familyMember = { ...ben, id: 3, username: 'cora' }
  await flushPromises()
  arrive({ consultation_id: 7 })
  await flushPromises()
  expect(said()).toEqual([0, false])
  await vm.submit()
  expect(request).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ member: 3, member_telemedicine_id: undefined }))
})

test('nobody asks for a relative who lacks something, whatever became of the question about it', async () => {
  const { commonUtils, profileService, teladocService } = Orvia.services
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  vi.spyOn(profileService, 'getFamilyMemberTeladocDetail').mockResolvedValue({ teladoc_id: 'T', has_completed_pre_requisites: false })
  const asked = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue()
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  // Lacks a phone number, and the mocked detail says that the prerequisites aren't completed
  // either.
  const withoutPhone = { ...ben, phone: null }
  vm.people.data = [withoutPhone]
  vm.consultancy.familyMember = withoutPhone
  await vm.choosePerson(withoutPhone)
  vm.showPhotos()
  // Choosing the person asks once and showPhotos asks again instead of moving on, which makes two
  // questions and leaves the step undefined.
  expect([vm.step, asked.mock.calls.length]).toEqual([undefined, 2])
  // The modal is a stub, so its callback runs only when the test calls it. Closing the question
  // takes the relative out of the form.
  asked.mock.lastCall![0].finallyCallback!()
  expect(vm.consultancy.familyMember).toBeUndefined()
})

test('the way back from the form asks first, though its fields are new since the photos', async () => {
  const { commonUtils, teladocService } = Orvia.services
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  // The rejected result stands for a member who decides to stay.
  const asked = vi.spyOn(commonUtils, 'openNavigationModal').mockReturnValue({ result: Promise.reject(new Error('stays')) } as never)
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  vm.consultancy.familyMember = ben
  vm.step = 'photos'
  // From the photos the way back leads to the form without a question; only the next goBack, which
  // would leave the form, asks.
  vm.goBack()
  expect([vm.step, asked.mock.calls.length]).toEqual(['form', 0])
  vm.goBack()
  await flushPromises()
  expect(asked).toHaveBeenCalledOnce()
})

test('whoever opens another page over the notice of their registration gets there', async () => {
  const { commonUtils, teladocService } = Orvia.services
  // Everything is completed but teladoc_id is missing, which brings up the notice of the
  // registration.
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockResolvedValue(
    { completed_teladoc_quiz: true, completed_health_history_quiz: true, have_favourite_pharmacy: true })
  const notice = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue()
  const moved = vi.spyOn(router.stateService, 'go').mockReturnValue(Promise.resolve() as never)
  effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))
  await flushPromises()
  const { finallyCallback } = notice.mock.lastCall![0]
  // A transition under way means that the member is already going elsewhere, so closing the notice
  // must not navigate. With the transition gone, the same callback does.
  router.globals.transition = {} as never
  finallyCallback!()
  expect(moved).not.toHaveBeenCalled()
  router.globals.transition = null as never
  finallyCallback!()
  expect(moved).toHaveBeenCalledOnce()
})

test('whoever has left is only thanked when a doctor calls', async () => {
  const { teladocService } = Orvia.services
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  const told = vi.spyOn(Orvia.rootScope.notification, 'next').mockReturnValue()
  // Only scheduling true counts as success; false and a null status both give the message that no
  // consult could be scheduled.
  for (const status of [{ scheduling: true }, { scheduling: false }, null]) {
    vi.spyOn(teladocService, 'requestConsultation').mockResolvedValue({ status })
    const screen = effectScope()
    const vm = screen.run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
    vm.prerequisites.data = { teladoc_terms_accepted: true } as typeof vm.prerequisites.data
    vm.consultancy = { familyMember: ben, phoneNumber: '2025550164', pharmacy: { id: 51, name: 'Elm Street Pharmacy' } }
    vm.submit()
    // The scope stops before the answer arrives, so the outcome has to be told through the root
    // scope's notification and not on the screen.
    screen.stop()
    await flushPromises()
  }
  const refused = [{ heading: 'Something went wrong', body: expect.stringContaining('we could not schedule a consult') as string }]
  expect(told.mock.calls).toMatchObject([[{ heading: 'Success!' }], refused, refused])
})

test('a refused number isn\'t sent once more', async () => {
  const { profileService, teladocService } = Orvia.services
  vi.spyOn(profileService, 'getFamilyMemberTeladocDetail').mockResolvedValue({ teladoc_id: 'T', has_completed_pre_requisites: true })
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  // Has the form of a validation answer, with its messages listed under the field's name.
  const refusal = { data: { phone: ['No such line.'] }, config: { method: 'POST', url: '' } }
  vi.spyOn(teladocService, 'requestConsultation').mockRejectedValue(new ApiError(400, refusal as never))
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  vm.prerequisites.data = { teladoc_terms_accepted: true } as typeof vm.prerequisites.data
  vm.consultancy = { familyMember: ben, phoneNumber: '2025550164', pharmacy: { id: 51, name: 'Elm Street Pharmacy' } }
  vm.submit()
  await flushPromises()
  // The refused number keeps the member on the form. Once it differs, here ending in 99 instead of
  // 64, the photos open.
  vm.showPhotos()
  expect(vm.step).toBe('form')
  vm.consultancy.phoneNumber = '2025550199'
  await flushPromises()
  vm.showPhotos()
  expect(vm.step).toBe('photos')
})

test('as long as the terms weren\'t accepted, nobody is told that a doctor may call', async () => {
  const { teladocService } = Orvia.services
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  // The first acceptance fails with a 504 and the second succeeds, so submitting twice shows both
  // outcomes.
  const accept = vi.spyOn(teladocService, 'acceptTeladocTerms').mockRejectedValueOnce(new ApiError(504, { config: { method: 'POST', url: '' } } as never)).mockResolvedValue(undefined)
  const request = vi.spyOn(teladocService, 'requestConsultation').mockResolvedValue({ status: { scheduling: true } })
  // Earlier tests called this same spy, and the counts below must start at 0.
  request.mockClear()
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  vm.prerequisites.data = { teladoc_terms_accepted: false } as typeof vm.prerequisites.data
  vm.consultancy = { familyMember: ben, phoneNumber: '2025550164', pharmacy: { id: 51, name: 'Elm Street Pharmacy' } }
  await vm.submit()
  // The request waits for the accepted terms: after the failed acceptance none has gone out, and
  // requesting has no failure to show.
  expect([vm.requesting.failure, request.mock.calls.length]).toEqual([undefined, 0])
  await vm.submit()
  expect([vm.step, accept.mock.calls.length, request.mock.calls.length]).toEqual(['confirmation', 2, 1])
})

test('a child who has completed everything is led back to the parent, though the list of the family is still on its way', async () => {
  const { appStorage, teladocService } = Orvia.services
  appStorage.set('use_switched_data', true)
  vi.spyOn(kinfoldService, 'isOriginalUser').mockReturnValue(false)
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockResolvedValue(
    { teladoc_id: 'T', completed_teladoc_quiz: true, completed_health_history_quiz: true, have_favourite_pharmacy: true })
  // The first lookup finds no username, as before the family list has loaded. The switch must
  // still receive 'alma' as its second argument.
  username.mockReturnValueOnce(undefined)
  vi.spyOn(kinfoldService, 'getKinfoldSwitchChoices').mockResolvedValue([])
  const switched = vi.spyOn(kinfoldFactory, 'switchToKFOnSpecificState').mockResolvedValue(undefined)
  effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))
  await flushPromises()
  expect(switched.mock.lastCall?.[1]).toBe('alma')
})

test('the relative of last time is there for whoever comes back from the pharmacies or another account, not for the next request', async () => {
  // Takes away the spies of the tests above, among them the stubbed router and the switched
  // account.
  vi.restoreAllMocks()
  vi.spyOn(Orvia.services.teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  const open = (params = {}) => {
    // Stored anew before each opening, so the results differ only by how the page was reached.
    inTab('consultancy_form_data', 'signedIn').set({ familyMember: ben, phoneNumber: '2025550164' })
    return effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params }))!.consultancy.familyMember?.username
  }
  expect(open()).toBe('ben')
  await leaveFor('support')
  // After leaving for another page, a plain opening starts without the relative, while one with a
  // data parameter brings ben back.
  expect([open(), open({ data: Orvia.services.commonUtils.encodeParams({}) })]).toEqual([undefined, 'ben'])
})

test('a photo that is gone when it is read goes out of the list, and one that the member removes isn\'t sent', async () => {
  const { teladocService } = Orvia.services
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  const upload = vi.spyOn(teladocService, 'uploadAttachments').mockReset().mockResolvedValue({ consultation_id: 7 })
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  const photo = (name: string) => new File(['a'], name, { type: 'image/png' })
  // The own arrayBuffer property hides the inherited method and rejects, like a file deleted after
  // it was picked. Only that file is dropped; rash.png stays, unlike in a selection with a PDF.
  vm.addPhotos([photo('rash.png'), Object.assign(photo('gone.png'), { arrayBuffer: () => Promise.reject(new Error('Gone')) })])
  await flushPromises()
  expect([vm.photos.map(({ file }) => file.name), vm.isNoPicture]).toEqual([['rash.png'], true])
  vm.sendPhotos()
  await flushPromises()
  // Removed after its upload, so the next form must hold knee.png alone and not build on the first
  // one.
  vm.removePhoto(vm.photos[0]!)
  vm.addPhotos([photo('knee.png')])
  vm.sendPhotos()
  await flushPromises()
  expect(upload.mock.calls.map(([form]) => [...form.values()].map((file) => (file as File).name))).toEqual([['rash.png'], ['knee.png']])
})
