import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { Pharmacy } from '@/modules/medications_pharmacies/pharmaciesService'
import type { FamilySelectorChoice } from '@/modules/settings/family_history/familyMembers'
import { useForm } from '@/shared/forms/useForm'
import type { TeladocPrerequisites } from './teladocService'

const { MAX_UPLOAD_SIZE } = OV_CONSTANTS
const KEPT = 'consultancy_form_data'
const OTHER = 'Other'
const COUNTRY = '+1'

type Step = 'prerequisites' | 'form' | 'photos' | 'terms' | 'confirmation' | 'outdated'
type PharmacyChoice = Pick<Pharmacy, 'name'> & { id: number | string, state?: string }
interface Consultancy { familyMember?: FamilySelectorChoice, phoneNumber: string, pharmacy?: PharmacyChoice }
interface FamilyDetail { teladoc_id?: string, has_completed_pre_requisites: boolean, is_mhd_updated: boolean }

const withoutCountry = (phone = '') => phone.startsWith(COUNTRY) ? phone.slice(COUNTRY.length) : phone

/** Asks for a doctor's call, for the member or for somebody of the family. */
export function TalkToDoctorCtrl(services: Services, { params }: ScreenInputs) {
  const {
    appStorage, cameraFactory, commonUtils, familyMemberService, kinfoldFactory, kinfoldService, locationFactory, mixPanelService, pharmaciesService,
    profileService, quizService, teladocService,
  } = services
  const newest = latest()
  const newestPerson = latest()
  const isOwnAccount = kinfoldService.isOriginalUser()
  const chosenPharmacy = commonUtils.decodeParams(params.data).pharmacy as Pharmacy | undefined

  const vm = reactive({
    form: useForm(), isOwnAccount,
    consultancy: { phoneNumber: '', ...appStorage.get<Consultancy>(KEPT) } as Consultancy,
    step: undefined as Step | undefined,
    isLoading: true,
    error: undefined as Markup | undefined,
    prerequisites: undefined as TeladocPrerequisites | undefined,
    people: [] as FamilySelectorChoice[],
    pharmacies: [] as PharmacyChoice[],
    /** A pharmacy in another state can't fill the prescription. */
    isElsewhere: computed((): boolean => {
      const [own, its] = [vm.consultancy.familyMember?.state, vm.consultancy.pharmacy?.state]
      return !!own && !!its && own.toLowerCase() !== its.toLowerCase()
    }),
    photos: [] as { file: File, address: string }[],
    terms: [false, false, false],
    isScheduled: false,
    confirmation: undefined as number | string | undefined,
    choosePerson, choosePharmacy, addPhotos, takePhotos: () => cameraFactory.triggerCameraWithMultiSelect(addPhotos), showPhotos, sendPhotos, submit, goBack, leave,
    finishAssessment: () => goTo('quiz_base', { quiz: quizService.getQuizURL(4, 'assessment') }),
    selectPharmacy: () => goTo('pharmacies_list'),
    answerQuestions: () => goTo('quiz_base', { quiz: 'teladoc' }),
  })
  let photosId: number | string | undefined

  function goTo(state: string, own = {}) { void commonUtils.goToState(state, own, 'talk_to_doctor', router.globals.params) }
  async function attempt<T>(request: Promise<T>, failure: string): Promise<T | undefined> {
    vm.error = undefined
    vm.isLoading = true
    try {
      return await newest(request)
    } catch {
      vm.error = translateMarkup(`${failure} [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].`)
    } finally {
      vm.isLoading = false
    }
  }

  async function start() {
    if (isOwnAccount) appStorage.remove(KEPT)
    const known = await attempt(teladocService.getTeladocPrerequisites(), 'An error occurred while getting prerequisites.')
    if (!known) return
    vm.prerequisites = known
    const isBeingRegistered = profileService.memberProfile?.has_company_plan && known.show_insurance_id_field
      && known.member_insurance_id && !known.is_registered_on_teladoc
    if (!known.teladoc_id || isBeingRegistered) return tellOfRegistration()
    const isReady = known.completed_teladoc_quiz && known.completed_health_history_quiz && known.have_favourite_pharmacy
    if (!isReady) vm.step = 'prerequisites'
    else if (isOwnAccount) await openForm()
    else if (appStorage.get('use_switched_data')) {
      vm.isLoading = true
      await kinfoldFactory.switchToKFOnSpecificState(
        vm, kinfoldService.getOriginalUserUsername()!, 'isLoading', { name: 'talk_to_doctor' }, undefined, true)
    } else {
      commonUtils.genericInfoModal({
        paragraphs: [translate('Please schedule your telemedicine consult through your parent or guardian\'s account.')], hideClose: true,
        buttons: [{ id: 'close-modal', class: 'orvia-btns__primary', text: translate('OK') }], finallyCallback: leave,
      })
    }
  }

  function tellOfRegistration(name?: string) {
    commonUtils.genericInfoModal({
      paragraphs: [name
        ? translate('[[name]] will be able to access telemedicine services beginning at 9am ET tomorrow.', { name })
        : translate('Thanks for registering! You\'ll be able to access telemedicine services beginning at 9am ET tomorrow.')],
      buttons: [{ id: 'close-modal', class: 'orvia-btns__primary', text: translate('OK') }], finallyCallback: leave,
    })
  }

  async function openForm() {
    vm.step = vm.prerequisites!.is_mhd_updated === false ? 'outdated' : 'form'
    if (vm.step === 'outdated') return
    const position = await new Promise<GeolocationCoordinates | undefined>((found) =>
      locationFactory.getLocation(({ coords }) => found(coords), () => found(undefined), () => found(undefined)))
    const answer = await attempt(Promise.all([
      pharmaciesService.getPharmacySearchResult({ favorite: true, search: '', latitude: position?.latitude, longitude: position?.longitude }),
      familyMemberService.getFamilySelectorChoices(),
    ]), 'An error occurred while fetching pharmacies.')
    if (!answer) return
    const [{ results }, people] = answer
    const own = new Map([...results, ...chosenPharmacy ? [chosenPharmacy] : []].map((one) => [one.id, one]))
    vm.pharmacies = [...[...own.values()].sort((a, b) => a.id - b.id), { id: OTHER, name: translate('Other') }]
    vm.people = people
    const { familyMember, pharmacy } = vm.consultancy
    vm.consultancy.familyMember = people.find(({ id }) => id === familyMember?.id)
    vm.consultancy.pharmacy = vm.pharmacies.find(({ id }) => id === (chosenPharmacy ?? pharmacy)?.id)
  }

  async function choosePerson(person?: FamilySelectorChoice) {
    if (!person) return
    vm.consultancy.phoneNumber = withoutCountry(person.phone || vm.people[0]?.phone)
    if (person.username === kinfoldService.getOriginalUserUsername()) return void newestPerson(Promise.resolve())
    try {
      const detail = await newestPerson(profileService.getFamilyMemberTeladocDetail<FamilyDetail>(person.id))
      if (!detail.teladoc_id) tellOfRegistration(person.display_text)
      else if (!detail.has_completed_pre_requisites) askToComplete(person)
      else if (detail.is_mhd_updated === false) vm.step = 'outdated'
    } catch {
      vm.error = translateMarkup(
        'An error occurred while fetching family members list. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
    }
  }

  /** The parent goes on in the child's account, and comes back to this form. */
  function askToComplete({ display_text: name, gender, username }: FamilySelectorChoice) {
    commonUtils.genericInfoModal({
      hideClose: true,
      paragraphs: [translate(
        'You must complete the telemedicine prerequisites for [[name]] in [[gender]] account before you can schedule an appointment to talk to a doctor.',
        { name, gender: translate(/^m/i.test(gender) ? 'his' : 'her') })],
      buttons: [
        {
          id: 'switch-account', class: 'orvia-btns__primary', text: translate('Complete Now'),
          onClick: () => {
            vm.isLoading = true
            void kinfoldFactory.switchToKFOnSpecificState(
              vm, username, 'isLoading', { name: 'talk_to_doctor' }, { name: KEPT, data: { ...vm.consultancy } })
          },
        },
        {
          id: 'cancel-action', class: 'orvia-btns__secondary', text: translate('Cancel'),
          onClick: () => Object.assign(vm.consultancy, { familyMember: undefined, phoneNumber: '' }),
        },
      ],
    })
  }

  function choosePharmacy(pharmacy?: PharmacyChoice) {
    if (pharmacy?.id !== OTHER) return
    vm.consultancy.pharmacy = undefined
    appStorage.set(KEPT, { ...vm.consultancy })
    goTo('pharmacies_list', { search: '', from: 'talk_to_doctor', filterMemberState: true })
  }

  function showPhotos() { if (!vm.isElsewhere) vm.step = 'photos' }
  function addPhotos(files: File[]) {
    const size = [...vm.photos.map(({ file }) => file), ...files].reduce((sum, file) => sum + file.size, 0)
    vm.error = size > MAX_UPLOAD_SIZE ? translateMarkup('Maximum Upload files size limit are 10 MB.') : undefined
    if (!vm.error) vm.photos.push(...files.map((file) => ({ file, address: URL.createObjectURL(file) })))
  }
  onScopeDispose(() => { for (const { address } of vm.photos) URL.revokeObjectURL(address) })

  async function sendPhotos() {
    vm.error = undefined
    if (vm.photos.length) {
      const form = new FormData()
      vm.photos.forEach(({ file }, index) => form.append(`image_${index}`, file, file.name))
      mixPanelService.trackEvent('Images Uploaded', { type: 'teladoc' })
      const answer = await attempt(teladocService.uploadAttachments(form), 'An error occurred while uploading images.')
      if (!answer) return
      photosId = answer.consultation_id
    }
    vm.step = 'terms'
  }

  async function request() {
    if (!vm.prerequisites!.teladoc_terms_accepted) {
      mixPanelService.trackEvent('T&Cs Accepted', { type: 'teladoc' })
      await teladocService.acceptTeladocTerms()
      vm.prerequisites!.teladoc_terms_accepted = true
    }
    mixPanelService.trackEvent('Consult Schedule Requested')
    const { familyMember, pharmacy, phoneNumber } = vm.consultancy
    return teladocService.requestConsultation({
      member: familyMember!.id, phone: COUNTRY + phoneNumber, pharmacy: pharmacy!.id, member_telemedicine_id: photosId,
    })
  }
  /** Each request costs, so a second press does nothing. */
  async function submit() {
    if (vm.isLoading || vm.terms.includes(false)) return
    const answer = await attempt(request().catch((error: unknown) => {
      const { phone } = refusalsOf(error)
      if (phone) return { phone }
      throw error
    }), 'An error occurred while requesting consultation.')
    if (!answer) return
    if ('phone' in answer) {
      vm.step = 'form'
      // The field is there once the form is.
      setTimeout(() => vm.form.setError('phone', answer.phone))
      return
    }
    vm.isScheduled = answer.status.scheduling
    vm.confirmation = answer.status.consultation_id
    mixPanelService.trackEvent(vm.isScheduled ? 'Teledoc Appointment Scheduled' : 'Teladoc Appointment Schedule Failed')
    vm.step = 'confirmation'
  }

  function goBack() {
    if (vm.step === 'photos') vm.step = 'form'
    else if (vm.step === 'terms' || vm.step === 'confirmation') vm.step = 'photos'
    else leave()
  }
  function leave() {
    appStorage.remove(KEPT)
    appStorage.remove('use_switched_data')
    void commonUtils.goBackToState(params.params, 'doctors_list')
  }

  void start()
  return vm
}
export type TalkToDoctorCtrl = ReturnType<typeof TalkToDoctorCtrl>
