import { computed, nextTick, reactive, shallowRef, toRaw, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { focusPage } from '@/core/focusPage'
import { latest } from '@/core/latest'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack, startOfFlow } from '@/core/wayBack'
import { useForm } from '@/shared/forms/useForm'
import type { MedicationCategory, Pharmaceutical, PrescriptionChoice } from '../medicineRecords'
import { strengthOf } from '../medicineRecords'
import { cropOwnPicture } from '../ownPicture'
import type { PharmacySearchQuery } from '../pharmaciesService'
import type { OfferedPictures } from './AddMedicationMissingImageCtrl'
import { drugNames, withText } from './drugNames'
import { belongsHere, emptyForm, keepForm, keptForm, readForm, seeksDoctor, submissionOf } from './prescriptionForm'
import type { Dosage, DoctorChoice, PharmacyChoice } from './prescriptionForm'
import { wizardPages } from './wizardPages'
import type { WizardPage } from './wizardPages'

const {
  NONE_OPTION, OTHER_OPTION, PRESCRIPTION_ADD_ERROR_MIXPANEL_TEXT, PRESCRIPTION_ADD_MIXPANEL_TEXT, ROUTE_STATES, settings,
  templateUrls,
} = OV_CONSTANTS
const WIZARD = 'add_medicine'

/** Adds a medicine to the cabinet, or changes one. */
export function AddMedicationCtrl(
  {
    $featureFlags, commonUtils, doctorsService, locationFactory, mixPanelService, modalService, pharmaciesService,
    prescriptionService, profileService,
  }: Services, { params }: ScreenInputs,
) {
  const isShort = !!$featureFlags.fetchedFeatureFlags.newMedicineFlow
  const entrance = readWayBack()
  const stored = readForm()
  const start = stored && belongsHere(stored, entrance) ? stored : emptyForm({ id: 1 })
  const isEditing = !!start.id
  const cameFrom = router.globals.successfulTransitions.peekTail()?.params('from')
  const isBackFromSearch = !!start.medicine && seeksDoctor(cameFrom?.params)
  const pages = wizardPages({ isShort, isEditing, hasReminder: !!start.reminder.frequency })
  const none = { id: NONE_OPTION, name: translate('None') }
  const other = { id: OTHER_OPTION, name: translate('Other') }
  start.doctor ??= none
  start.pharmacy ??= none

  const newestNames = latest()
  const newestDosages = latest()
  const newestProducts = latest()
  /** Thousands, and never changed. */
  const names = shallowRef<readonly PrescriptionChoice[]>([])
  const products = shallowRef<Pharmaceutical[]>([])

  const vm = reactive({
    isShort, isEditing, form: useForm(), data: start,
    page: pages.find(({ name }) => name === 'ADD_MEDICATION' || !(isEditing || isBackFromSearch))!,
    steps: pages.filter(({ isStep }) => isStep),
    hasWayBack: !!entrance.back,

    searchText: '',
    found: computed((): PrescriptionChoice[] => withText(names.value, vm.searchText)),
    categories: [] as MedicationCategory[],
    tab: start.type.id - 1 as number | undefined,
    isLoading: true,
    areNamesLoading: false,
    areDosagesLoading: false,
    hasNoChoices: false,
    dosages: [] as Dosage[],
    doctors: withChosen<DoctorChoice>([], start.doctor),
    pharmacies: withChosen<PharmacyChoice>([], start.pharmacy),
    birthday: undefined as string | undefined,

    error: undefined as string | Markup | undefined,
    /** The member has the medicine already. */
    existing: undefined as string | undefined,
    imageError: undefined as string | Markup | undefined,
    isNoPicture: false as boolean | undefined,
    saving: sending(() => {
      trackFailure()
      return translateMarkup('An error occurred while adding prescription. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }, { mayRepeat: isEditing, outcomes: { [settings.BAD_REQUEST]: refuse } }),

    changeCategory, selectPrescription, selectDosage, selectPhysician, selectPharmacy,
    next, skip, back, startOver, resetData, addPrescription, viewExisting, showAvailableImages, onImageChange,
    handleMixPanelEvent: (text: string) => mixPanelService.trackEvent(`Onboarding - ${text}`),
    goOnTo: (state: string) => { void openPage(state, {}, { wayBack: { back: WIZARD } }) },
  })
  const index = () => pages.indexOf(pages.find(({ name }) => name === vm.page.name)!)

  watch(() => vm.page, (page) => {
    Orvia.rootScope.pageTitle = translate(page.title)
    void nextTick(() => {
      scrollTo({ top: 0 })
      focusPage()
    })
  })

  // What can be chosen

  async function loadChoices() {
    try {
      const [{ choices }, { results }] = await Promise.all([
        prescriptionService.getPrescriptionCategoryChoices(), doctorsService.getAssociatedDoctors(),
      ])
      vm.categories = choices
      const own = results.flatMap(({ is_practice, result_object }) =>
        is_practice ? [] : [{ id: result_object.id, name: result_object.user.full_name }])
      const { physician } = entrance.doctorData ?? {}
      if (physician && vm.data.medicine) {
        vm.data.doctor = { id: physician.id, name: physician.user.full_name }
        show('ADD_MEDICATION')
      }
      vm.doctors = withChosen<DoctorChoice>(own, vm.data.doctor)
    } catch {
      vm.hasNoChoices = true
    }
    vm.isLoading = false
  }
  /** A choice that isn't among the offered ones stays a choice. */
  function withChosen<Choice extends { id: number | string, name: string }>(offered: Choice[], choice?: Choice): Choice[] {
    const isMissing = choice && choice.id !== NONE_OPTION && !offered.some(({ id }) => id === choice.id)
    return [...isMissing ? [choice] : [], ...offered, other as Choice, none as Choice]
  }

  async function loadNames() {
    names.value = []
    vm.hasNoChoices = false
    vm.areNamesLoading = true
    try {
      names.value = await newestNames(drugNames(vm.data.type.id, params.condition))
    } catch {
      vm.hasNoChoices = true
    }
    vm.areNamesLoading = false
  }

  async function loadDosages() {
    const { dosage, medicine, type } = vm.data
    vm.dosages = []
    vm.hasNoChoices = false
    vm.areDosagesLoading = true
    try {
      const found = await newestDosages(prescriptionService.getPrescriptionDosages({
        name: medicine!.id, medication_type: type.id, condition: params.condition, pharmaceutical_id: dosage?.id,
      }))
      vm.dosages = found.map((one) => ({ ...one, display_text: strengthOf(one) }))
      selectDosage(vm.dosages.find(({ id }) => id === dosage?.id))
    } catch {
      vm.hasNoChoices = true
    }
    vm.areDosagesLoading = false
  }

  function loadPharmacies(position: Pick<PharmacySearchQuery, 'latitude' | 'longitude'> = {}) {
    pharmaciesService.getPharmacySearchResult({ ...position, search: '', favorite: true }).then(({ results }) => {
      vm.pharmacies = withChosen<PharmacyChoice>(results, vm.data.pharmacy)
    }, (error) => {
      if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
        vm.error = translateMarkup('An error occurred while fetching pharmacies. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      }
    })
  }

  // What is chosen

  function changeCategory(category: MedicationCategory) {
    const before = vm.categories.find(({ id }) => id === vm.data.type.id)?.display_text
    vm.handleMixPanelEvent(`Search Medicine - ${before} - Toggled to ${category.display_text}`)
    if (category.id === vm.data.type.id) return
    vm.data = emptyForm(category)
    void loadNames()
  }

  function selectPrescription(choice: PrescriptionChoice) {
    vm.error = vm.existing = vm.saving.failure = undefined
    vm.data = { ...emptyForm(vm.data.type), medicine: choice, doctor: none, pharmacy: none }
    keepForm(vm.data)
    void loadDosages()
    vm.searchText = ''
    next()
  }

  function selectDosage(dosage: Dosage | undefined) {
    vm.data.dosage = dosage
    vm.data.isNotAmongProducts = false
    products.value = []
    const asked = dosage && !isShort ? prescriptionService.getPrescriptionImagesChoices({ pharmaceutical: dosage.id }) : []
    newestProducts(Promise.resolve(asked)).then((found) => { products.value = found }, () => {})
  }

  function selectPhysician(doctor: DoctorChoice | undefined) {
    if (doctor?.id !== OTHER_OPTION) return void (vm.data.doctor = doctor)
    keepForm(vm.data)
    void openPage('find_a_doctor', { doctorsOnly: true }, { waits: true })
  }

  async function selectPharmacy(pharmacy: PharmacyChoice | undefined) {
    vm.data.pharmacy = pharmacy?.id === OTHER_OPTION ? none : pharmacy
    if (pharmacy?.id !== OTHER_OPTION) return
    keepForm(vm.data)
    const found = await modalService.open({
      templateUrl: templateUrls.pharmaciesSearch, controller: 'PharmaciesSearchCtrl',
    }).result.catch(() => undefined)
    if (!found) return
    vm.pharmacies = withChosen(vm.pharmacies.filter(({ id }) => id !== OTHER_OPTION && id !== NONE_OPTION), found)
    vm.data.pharmacy = found
  }

  // From page to page

  function open(page: WizardPage) {
    vm.page = page
    vm.form.reset()
  }
  const show = (name: WizardPage['name']) => open(pages.find((page) => page.name === name)!)
  function next(): Promise<void> | void {
    const following = pages[index() + 1]!
    if (isShort && following.name === 'ADD_MEDICATION_SUCCESS') return addPrescription()
    open(following)
    if (following.name === 'ADD_PHOTOS' && !vm.data.pill_image) showAvailableImages()
  }
  function skip() {
    const { nickName, refill, reminder } = emptyForm(vm.data.type)
    Object.assign(vm.data, { nickName, refill, reminder }, structuredClone(toRaw(vm.data.before)))
    void next()
  }

  function back() {
    if (isShort && isEditing) return void leaveFor(ROUTE_STATES.CLINICAL_SUMMARY)
    const isFirst = index() === 0 || (isEditing && vm.page.name === 'ADD_MEDICATION')
    if (!isFirst) open(pages[index() - 1]!)
    else if (!leave()) void leadBack('medications_pharmacies')
  }
  /** To the screen that waits for the medicine, which keeps a way back of its own. */
  function leave() {
    const waiting = startOfFlow(entrance)
    if (!waiting) return false
    keptForm.remove()
    void leadBack('medications_pharmacies', {}, { to: waiting, replace: true })
    return true
  }

  /** The chosen tab stays the type of the next medicine. */
  function resetData() {
    vm.error = vm.existing = vm.imageError = vm.saving.failure = undefined
    keptForm.remove()
    vm.data = emptyForm(vm.data.type)
    vm.searchText = ''
    if (!names.value.length && !vm.areNamesLoading) void loadNames()
    show('FIND_MEDICATION')
  }
  function startOver() {
    vm.handleMixPanelEvent('Add Your Medicines - Add Medicine - Clicked back')
    resetData()
  }

  // Pictures

  function showAvailableImages(): void {
    const { dosage, medicine } = vm.data
    if (!products.value.length || !dosage) return
    const data: OfferedPictures = {
      medicine: `${medicine!.display_text} - ${strengthOf(products.value[0]!)}`, images: products.value,
    }
    const offered = modalService.open({
      templateUrl: templateUrls.medicationSuggestionModal, controller: 'AddMedicationMissingImageCtrl', size: 'SIZE_400',
      resolve: { data },
    })
    offered.result.then((choice) => {
      if (choice?.image) vm.data.pill_image = choice.image
      if (choice?.dosage) takeProduct(choice.dosage)
      vm.data.isNotAmongProducts = !choice?.dosage
    }, () => {})
  }
  /** It stands in for its dosage in the list, too. */
  function takeProduct(product: Pharmaceutical) {
    const chosen = { ...product, display_text: strengthOf(product) }
    vm.dosages = vm.dosages.map((one) => one.id === vm.data.dosage?.id ? chosen : one)
    vm.data.dosage = chosen
  }
  async function onImageChange(file: File) {
    const { error, picture } = await cropOwnPicture(file)
    vm.imageError = error
    if (picture) vm.data.pill_image = picture
  }

  // Saving

  function addPrescription(): Promise<void> {
    vm.error = vm.existing = vm.imageError = undefined
    keepForm(vm.data)
    const body = submissionOf(vm.data, isShort)
    const { id, medicine, type: { id: typeId } } = vm.data
    return vm.saving.send(async () => {
      await (isEditing ? prescriptionService.editPrescription(body, id!) : prescriptionService.addPrescription(body))
      keptForm.remove()
    }, () => {
      if (isEditing) {
        commonUtils.showSuccessToast(translate('Medicine [[name]] has been updated.', { name: medicine!.display_text }))
      } else {
        const type = vm.categories.find((category) => category.id === typeId)?.display_text
        mixPanelService.trackEvent(PRESCRIPTION_ADD_MIXPANEL_TEXT, { type })
        commonUtils.showSuccessToast(translate('You\'ve successfully added your Medicine'))
      }
      if (!(isShort && isEditing) && leave()) return
      if (isShort) void leaveFor(ROUTE_STATES.CLINICAL_SUMMARY)
      else show('ADD_MEDICATION_SUCCESS')
    })
  }

  function trackFailure() {
    if (!isEditing) mixPanelService.trackEvent(PRESCRIPTION_ADD_ERROR_MIXPANEL_TEXT)
  }
  /** Each refusal is told on the page that it concerns. */
  function refuse(error: ApiError) {
    trackFailure()
    const { pill_image, pharmaceutical_already_exists, ...refusals } = refusalsOf(error)
    vm.imageError = pill_image
    vm.existing = pharmaceutical_already_exists
    show(pill_image && !isShort ? 'ADD_PHOTOS' : 'ADD_MEDICATION')
    if (!pill_image && !vm.existing) return Object.values(refusals)[0] ?? translate('Please check the data you have entered')
  }
  function viewExisting() {
    void leadBack('medications_pharmacies')
  }

  profileService.getProfile().then(({ user }) => { vm.birthday = user?.date_of_birth }, () => {})
  void loadChoices()
  if (!isEditing) void loadNames()
  if (start.medicine) void loadDosages()
  if (!isShort) {
    locationFactory.getLocation(
      ({ coords: { latitude, longitude } }) => loadPharmacies({ latitude, longitude }), () => loadPharmacies(), () => loadPharmacies())
  }
  return vm
}
export type AddMedicationCtrl = ReturnType<typeof AddMedicationCtrl>
