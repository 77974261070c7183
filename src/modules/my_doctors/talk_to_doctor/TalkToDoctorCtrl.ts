import { computed, nextTick, onScopeDispose, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps, isOpenedAnew } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { focusPage } from '@/core/focusPage'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { everyPage } from '@/core/rest/everyPage'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { inTab } from '@/core/storage/stored'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { whileHere } from '@/core/whileHere'
import type { Pharmacy } from '@/modules/medications_pharmacies/pharmaciesService'
import type { FamilySelectorChoice } from '@/modules/settings/family_history/familyMembers'
import { copyOf } from '@/shared/commonUtils/files/copyOf'
import { DrawingRefused } from '@/shared/commonUtils/files/drawingRefusal'
import { isInvalidFileType } from '@/shared/commonUtils/files/isValidFileType'
import { useForm } from '@/shared/forms/useForm'
import { isHeic, withoutPlace } from '@/shared/image_source_modal/withoutPlace'
import { namesakes } from '@/shared/records/namesakes'
import { placeLines } from '@/shared/records/placeLines'
import type { Consultation } from './teladocService'

const { IMAGE_EXTENSIONS, MAX_UPLOAD_SIZE, settings: { NOT_FOUND }, TELADOC_HELP_LINE: helpLine, TOASTS_TYPES } = OV_CONSTANTS
const KEPT = 'consultancy_form_data'
const waiting = inTab<Consultancy>(KEPT, 'signedIn')
const OTHER = 'Other'
const COUNTRY = '+1'
export const NOT_SCHEDULED = 'We\'re sorry, but we could not schedule a consult for you at this time.[[linebreak]] Please contact [[email]]'

type Step = 'prerequisites' | 'form' | 'photos' | 'terms' | 'confirmation' | 'outdated'
type PharmacyChoice = Pick<Pharmacy, 'name'> & { id: number | string, state?: string, lines?: string[] }
interface Consultancy { familyMember?: FamilySelectorChoice, phoneNumber: string, pharmacy?: PharmacyChoice }
/** Number of photos that the partner has, and the id of the last upload. */
interface Uploaded { count: number, id?: number | string }
interface FamilyDetail { teladoc_id?: string, has_completed_pre_requisites: boolean, is_mhd_updated: boolean }

/** Keeps the photos while the member chooses another pharmacy, as no storage takes files. */
let waitingPhotos: { files: File[], uploaded: Uploaded } | undefined
forgetWithMember({ forget() { waitingPhotos = undefined } })

const shown = (file: File) => ({ file, address: URL.createObjectURL(file) })
type Photo = ReturnType<typeof shown>
const withoutCountry = (phone?: string | null) => phone?.startsWith(COUNTRY) ? phone.slice(COUNTRY.length) : phone ?? ''

/** Asks for a doctor's call, for the member or for somebody of the family. */
export function TalkToDoctorCtrl(services: Services, { params }: ScreenInputs) {
  const {
    appStorage, cameraFactory, commonUtils, familyMemberService, kinfoldFactory, kinfoldService, locationFactory, mixPanelService, pharmaciesService,
    profileService, quizService, teladocService,
  } = services
  const here = whileHere()
  const isOwnAccount = kinfoldService.isOriginalUser()
  /** The list of pharmacies passes its choice in the address. Only trust its id. */
  const chosenPharmacy = Number((commonUtils.decodeParams(params.data).pharmacy as Pharmacy | undefined)?.id) || undefined
  /** The half-filled form, for members who come back from the list of pharmacies or from another account. */
  const kept = isOpenedAnew() && !params.data ? undefined : waiting.get()
  let openForm!: () => void
  const formOpens = new Promise<void>((opened) => { openForm = opened })
  let uploaded: Uploaded = waitingPhotos?.uploaded ?? { count: 0 }
  /** The platform's reason for refusing the current phone number. */
  let refusedPhone = ''

  const vm = reactive({
    form: useForm(), isOwnAccount,
    consultancy: { phoneNumber: '', ...kept } as Consultancy,
    step: undefined as Step | undefined,
    isSwitching: false,
    kinfoldSwitchError: undefined as string | undefined,
    prerequisites: loading(loadPrerequisites),
    people: loading(loadPeople),
    pharmacies: loading(loadPharmacies),
    /** What the partner knows of the chosen relative. */
    relative: loading(async (): Promise<FamilyDetail | undefined> => {
      const { familyMember } = vm.consultancy
      return familyMember && familyMember.username !== await kinfoldService.findOriginalUserUsername()
        ? profileService.getFamilyMemberTeladocDetail<FamilyDetail>(familyMember.id) : undefined
    }),
    /** Whether the pharmacy is in another state than the patient, so that it can't fill the prescription. */
    isElsewhere: computed((): boolean => {
      const [own, its] = [vm.consultancy.familyMember?.state, vm.consultancy.pharmacy?.state]
      return !!own && !!its && own.toLowerCase() !== its.toLowerCase()
    }),
    photos: waitingPhotos?.files.map(shown) ?? [],
    isTooMuch: false,
    isNoPicture: false,
    uploading: sending((error) => error instanceof DrawingRefused ? error.message : translateMarkup(
      'An error occurred while uploading images. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'), { mayRepeat: true }),
    terms: [false, false, false],
    /** Accepts the terms. If this fails, no doctor was requested. */
    accepting: sending(notRequested, { mayRepeat: true }),
    requesting: sending(notRequested, { outcomes: { 400: phoneRefused } }),
    isScheduled: false,
    confirmation: undefined as number | string | undefined,
    choosePerson, choosePharmacy, addPhotos, refusePhoto, removePhoto, takePhotos, showPhotos, sendPhotos, submit, goBack, leave,
    finishAssessment: () => void openPage('quiz_base', { quiz: quizService.getQuizURL(4, 'assessment') }),
    selectPharmacy: () => void openPage('pharmacies_list'),
    answerQuestions: () => void openPage('quiz_base', { quiz: 'teladoc' }),
  })
  if (isOwnAccount) waiting.remove()
  waitingPhotos = undefined
  // Back on the form, its fields count as unchanged, so check the step, too.
  const leaving = askToLeave(() => vm.form.dirty || vm.step === 'photos' || vm.step === 'terms'
    || (vm.step === 'form' && !!vm.consultancy.familyMember))
  titlePage(() => translate('Talk to a Doctor'))
  watch(() => vm.consultancy.phoneNumber, () => { refusedPhone = '' })
  watch(() => vm.consultancy.familyMember?.id, forgetPhotos)
  // The member confirms the terms for one patient and one pharmacy, so clear the confirmations when either changes.
  watch([() => vm.consultancy.familyMember?.id, () => vm.consultancy.pharmacy?.id], () => { vm.terms = [false, false, false] })
  watch(() => vm.step, async (_, before) => {
    if (!before) return
    await nextTick()
    scrollTo({ top: 0 })
    focusPage()
  })

  async function loadPrerequisites() {
    const known = await here(teladocService.getTeladocPrerequisites())
    const isBeingRegistered = known.show_insurance_id_field && known.member_insurance_id && !known.is_registered_on_teladoc
      && (await here(profileService.getProfile().catch(() => undefined)))?.has_company_plan
    const isReady = known.completed_teladoc_quiz && known.completed_health_history_quiz && known.have_favourite_pharmacy
    if (known.teladoc_id && isReady && !isOwnAccount) {
      void leadToParent()
      return known
    }
    const isRegistered = known.teladoc_id && !isBeingRegistered
    // Show the next step behind the notice, which leaves the page when it closes.
    if (!isRegistered) tellOfRegistration()
    vm.step = !isReady ? 'prerequisites' : known.is_mhd_updated === false ? 'outdated' : 'form'
    if (isRegistered && vm.step === 'form') openForm()
    return known
  }

  /** Helpers who may not see the member's providers go to the dashboard. */
  const wayOut = () => Orvia.rootScope.kinfoldSectionPermissions?.doctors.read ? 'doctors_list' : 'dashboard'
  async function leadToParent() {
    if (appStorage.get('use_switched_data')) return goOnAs((await here(kinfoldService.findOriginalUserUsername()))!)
    commonUtils.genericInfoModal({
      backdrop: 'static',
      paragraphs: [translate('Please schedule your telemedicine consult through your parent or guardian\'s account.')], hideClose: true,
      buttons: [{ id: 'close-modal', class: 'orvia-btns__primary', text: translate('OK') }],
      finallyCallback: () => leadOn(wayOut()),
    })
  }

  function tellOfRegistration(name?: string) {
    commonUtils.genericInfoModal({
      backdrop: 'static',
      paragraphs: [name
        ? translate('[[name]] will be able to access telemedicine services beginning at 9am ET tomorrow.', { name })
        : translate('Thanks for registering! You\'ll be able to access telemedicine services beginning at 9am ET tomorrow.')],
      buttons: [{ id: 'close-modal', class: 'orvia-btns__primary', text: translate('OK') }],
      // The notice also closes when another page opens. Stay on that page then.
      finallyCallback: () => { if (!router.globals.transition) leave() },
    })
  }

  /** Reopens this form in another account: the child's, where a parent completes what is missing, or the parent's own. */
  function goOnAs(username: string, form?: Consultancy) {
    vm.isSwitching = true
    void kinfoldFactory.switchToKFOnSpecificState(
      vm, username, 'isSwitching', { name: 'talk_to_doctor', params: { data: commonUtils.encodeParams({}) } }, form && { name: KEPT, data: form }, !form)
  }

  // Patient and pharmacy

  async function loadPeople() {
    await formOpens
    const all = await familyMemberService.getFamilySelectorChoices()
    const alike = namesakes(all, ({ display_text }) => display_text)
    const people = all.map((one) => alike.has(one) ? { ...one, lines: [one.username] } : one)
    vm.consultancy.familyMember = people.find(({ id }) => id === vm.consultancy.familyMember?.id)
    return people
  }

  async function loadPharmacies() {
    await formOpens
    const position = await new Promise<GeolocationCoordinates | undefined>((found) =>
      locationFactory.getLocation(({ coords }) => found(coords), () => found(undefined), () => found(undefined)))
    const results = await everyPage((page) => pharmaciesService.getPharmacySearchResult(
      { favorite: true, search: '', latitude: position?.latitude, longitude: position?.longitude, page }))
    const chosen = chosenPharmacy ?? vm.consultancy.pharmacy?.id
    const isOwn = results.some(({ id }) => id === chosen)
    const known = [...results, ...chosen && !isOwn ? await findPharmacy(Number(chosen)) : []]
    const choices: PharmacyChoice[] = [
      ...known.sort((a, b) => a.id - b.id).map((one) => ({ ...one, lines: placeLines(one) })), { id: OTHER, name: translate('Other') },
    ]
    vm.consultancy.pharmacy = choices.find(({ id }) => id === chosen)
    return choices
  }
  const findPharmacy = (id: number) => pharmaciesService.getPharmacyDetail(id, { ignore_error: true })
    .then((found) => [found], (error: ApiError) => error.status === NOT_FOUND ? [] : Promise.reject(error))

  async function choosePerson(chosen?: FamilySelectorChoice) {
    const person = chosen ?? vm.consultancy.familyMember
    if (!person) return
    // On a retry, keep the number: the member may have changed it.
    if (chosen) vm.consultancy.phoneNumber = withoutCountry(chosen.phone || vm.people.data?.[0]?.phone)
    await vm.relative.load()
    mayAskFor(person)
  }

  /** Whether this person can get a consultation. If not, says why. */
  function mayAskFor(person: FamilySelectorChoice) {
    const { data } = vm.relative
    if (!data) return !vm.relative.error
    if (!data.teladoc_id) tellOfRegistration(person.display_text)
    else if (!data.has_completed_pre_requisites) askToComplete(person)
    else if (data.is_mhd_updated === false) vm.step = 'outdated'
    else return true
    return false
  }

  function askToComplete({ display_text: name, gender, username }: FamilySelectorChoice) {
    commonUtils.genericInfoModal({
      backdrop: 'static', hideClose: true,
      paragraphs: [translate(
        'You must complete the telemedicine prerequisites for [[name]] in [[gender]] account before you can schedule an appointment to talk to a doctor.',
        { name, gender: translate(/^m/i.test(gender) ? 'his' : 'her') })],
      buttons: [
        {
          id: 'switch-account', class: 'orvia-btns__primary', text: translate('Complete Now'),
          onClick: () => goOnAs(username, { ...vm.consultancy }),
        },
        { id: 'cancel-action', class: 'orvia-btns__secondary', text: translate('Cancel') },
      ],
      // Without the prerequisites this person can't stay chosen, even if the switch fails.
      finallyCallback: () => Object.assign(vm.consultancy, { familyMember: undefined, phoneNumber: '' }),
    })
  }

  function choosePharmacy(pharmacy?: PharmacyChoice) {
    if (pharmacy?.id !== OTHER) return
    vm.consultancy.pharmacy = undefined
    waiting.set({ ...vm.consultancy })
    waitingPhotos = { files: vm.photos.map(({ file }) => file), uploaded }
    void openPage('pharmacies_list', { search: '', from: 'talk_to_doctor', filterMemberState: true })
  }

  // Photos

  function showPhotos() {
    if (refusedPhone) return vm.form.setError('phone', refusedPhone)
    if (!vm.isElsewhere && mayAskFor(vm.consultancy.familyMember!)) vm.step = 'photos'
  }
  function addPhotos(files: File[]) {
    vm.uploading.failure = undefined
    vm.isTooMuch = false
    vm.isNoPicture = files.some((file) => isInvalidFileType(file, 'image'))
    if (vm.isNoPicture) return
    const size = [...vm.photos.map(({ file }) => file), ...files].reduce((sum, file) => sum + file.size, 0)
    vm.isTooMuch = size > MAX_UPLOAD_SIZE
    if (vm.isTooMuch) return
    const added = files.map(shown)
    vm.photos.push(...added)
    for (const photo of added) void keep(photo)
  }
  async function keep(photo: Photo) {
    const copy = await here(copyOf(photo.file).catch(() => undefined))
    if (replacePhoto(photo, copy) && !copy) vm.isNoPicture = true
  }
  /** Puts a copy in the place of a photo, or just takes it out. Returns false if it was gone already. */
  function replacePhoto({ address }: Photo, copy?: File) {
    const index = vm.photos.findIndex((photo) => photo.address === address)
    if (index < 0) return false
    vm.photos.splice(index, 1, ...copy ? [shown(copy)] : [])
    URL.revokeObjectURL(address)
    return true
  }
  /** Drops a JPEG, PNG or GIF that can't be shown. HEIC photos stay: few browsers show them. */
  async function refusePhoto(photo: Photo) {
    if (!IMAGE_EXTENSIONS.includes(photo.file.type.replace('image/', '')) || await isHeic(photo.file)) return
    if (replacePhoto(photo)) vm.isNoPicture = true
  }
  function removePhoto(photo: Photo) {
    replacePhoto(photo)
    // "Next" uploads the remaining photos from the start, as the last upload included this one.
    uploaded = { count: 0 }
    vm.uploading.failure = undefined
    vm.isTooMuch = vm.isNoPicture = false
  }
  /** Ignores photos that arrive after another patient was chosen. */
  function takePhotos() {
    const { photos } = vm
    return cameraFactory.triggerCameraWithMultiSelect((files) => { if (photos === vm.photos) addPhotos(files) })
  }
  const releasePhotos = () => { for (const { address } of vm.photos) URL.revokeObjectURL(address) }
  onScopeDispose(releasePhotos)

  /** For another patient, drops the photos and all failures. */
  function forgetPhotos() {
    releasePhotos()
    uploaded = { count: 0 }
    Object.assign(vm, { photos: [], isTooMuch: false, isNoPicture: false })
    for (const part of [vm.uploading, vm.accepting, vm.requesting]) part.failure = undefined
  }

  function sendPhotos() {
    vm.isTooMuch = vm.isNoPicture = false
    const { photos } = vm
    const count = photos.length
    if (count === uploaded.count) return void (vm.step = 'terms')
    const files = photos.map(({ file }) => file)
    mixPanelService.trackEvent('Images Uploaded', { type: 'teladoc' })
    const areForgotten = () => photos !== vm.photos
    void vm.uploading.send(() => upload(files).catch((error: unknown) => {
      if (!areForgotten()) throw error
    }), (answer) => {
      if (!answer || areForgotten()) return
      uploaded = { count, id: answer.consultation_id }
      // Stay if the member has gone back or added photos meanwhile.
      if (vm.step === 'photos' && vm.photos.length === count) vm.step = 'terms'
    }, { about: photos })
  }

  async function upload(files: File[]) {
    const form = new FormData()
    // One at a time, as phones lack the memory for more. `whileHere` stops the upload if the session ends.
    for (const [index, file] of files.entries()) form.append(`image_${index}`, await whileHere()(withoutPlace(file)))
    return teladocService.uploadAttachments(form)
  }

  // The request

  async function submit() {
    const known = vm.prerequisites.data!
    const { familyMember, pharmacy, phoneNumber } = vm.consultancy
    const body = { member: familyMember!.id, phone: COUNTRY + phoneNumber, pharmacy: pharmacy!.id, member_telemedicine_id: uploaded.id }
    if (!known.teladoc_terms_accepted) {
      await vm.accepting.send(async () => {
        mixPanelService.trackEvent('T&Cs Accepted', { type: 'teladoc' })
        await teladocService.acceptTeladocTerms()
        known.teladoc_terms_accepted = true
      })
    }
    if (!known.teladoc_terms_accepted) return
    await vm.requesting.send(async () => {
      mixPanelService.trackEvent('Consult Schedule Requested')
      // Without a scheduled consultation, `status` may be `null`.
      const status = (await teladocService.requestConsultation(body)).status ?? { scheduling: false }
      mixPanelService.trackEvent(status.scheduling ? 'Teledoc Appointment Scheduled' : 'Teladoc Appointment Schedule Failed')
      return status
    }, ({ consultation_id, scheduling }) => {
      vm.isScheduled = scheduling
      vm.confirmation = consultation_id
      vm.step = 'confirmation'
    }, {
      success: tellOfCall,
      inDoubt: () => translate('The connection was lost, so a doctor may still call you. Please call Teladoc at [[helpLine]] before you send your request again.', { helpLine }),
    })
  }
  /** Notice for members who have left the page. */
  function tellOfCall({ scheduling }: NonNullable<Consultation['status']>) {
    if (scheduling) return translate('Thank You. You\'re all set!')
    Orvia.rootScope.notification.next({
      type: TOASTS_TYPES.alert, heading: translate('Something went wrong'), body: translate(NOT_SCHEDULED, { linebreak: '' }), icon: 'icon-caution',
    })
  }
  function notRequested() {
    return translateMarkup(
      'An error occurred while requesting consultation. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
  }
  function phoneRefused(error: ApiError) {
    const { phone } = refusalsOf(error)
    if (!phone) return notRequested()
    refusedPhone = phone
    vm.step = 'form'
    // The field exists once the form shows.
    void nextTick(() => vm.form.setError('phone', phone))
  }

  function goBack() {
    if (vm.accepting.isSending || vm.requesting.isSending) return
    if (vm.step === 'photos') vm.step = 'form'
    else if (vm.step === 'terms') vm.step = 'photos'
    else void leaving(leave)
  }
  backBySteps(() => vm.step !== 'photos' && vm.step !== 'terms', goBack)

  function leave() {
    waiting.remove()
    appStorage.remove('use_switched_data')
    void leadBack(wayOut())
  }
  return vm
}
export type TalkToDoctorCtrl = ReturnType<typeof TalkToDoctorCtrl>
