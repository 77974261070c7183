import { computed, nextTick, reactive, shallowRef, toRaw, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { focusPage } from '@/core/focusPage'
import { mayChange } from '@/core/guard/mayChange'
import type { Section } from '@/core/guard/sectionPermissions'
import { isSameId } from '@/core/isSameId'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { everyPage } from '@/core/rest/everyPage'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { encodeWayBack, readWayBack, startOfFlow } from '@/core/wayBack'
import { useForm } from '@/shared/forms/useForm'
import type { Choice } from '@/shared/records/choice'
import { namesakes, providerLines } from '@/shared/records/namesakes'
import { placeLines } from '@/shared/records/placeLines'
import { SCHEDULE } from '../medication_reminders/reminderForm'
import type { KnownMedicine, MedicationCategory, Pharmaceutical, PrescriptionSubmission } from '../medicineRecords'
import { strengthOf } from '../medicineRecords'
import { cropOwnPicture } from '../ownPicture'
import type { PharmacySearchQuery } from '../pharmaciesService'
import type { OfferedPictures } from './AddMedicationMissingImageCtrl'
import { drugNames, withText } from './drugNames'
import {
  asksForDetails, belongsHere, changesOf, emptyForm, forgetLeft, forgetSent, formOf, isHalfFilled, keepForm, keepLeft, keepRefused, keptForm,
  readForm, submissionOf, takeLeft,
} from './prescriptionForm'
import type { Dosage, DoctorChoice, PharmacyChoice } from './prescriptionForm'
import { wizardPages } from './wizardPages'
import type { WizardPage } from './wizardPages'

const {
  ISO_DATE_FORMAT, NONE_OPTION, OTHER_OPTION, PRESCRIPTION_ADD_ERROR_MIXPANEL_TEXT, PRESCRIPTION_ADD_MIXPANEL_TEXT, ROUTE_STATES, settings,
  templateUrls,
} = OV_CONSTANTS
const WIZARD = 'add_medicine'

export function AddMedicationCtrl(
  {
    $featureFlags, commonUtils, doctorsService, locationFactory, medicPharmaciesService, mixPanelService, modalService,
    pharmaciesService, prescriptionService, profileService,
  }: Services, { params }: ScreenInputs,
) {
  const isShort = !!$featureFlags.fetchedFeatureFlags.newMedicineFlow
  const { doctorData, ...entrance } = readWayBack()
  const stored = readForm()
  const begun = stored && belongsHere(stored, entrance) ? stored : undefined
  if (begun) forgetLeft(begun)
  const flow = startOfFlow(entrance)
  /** The page to return to with the medicine, if any. A details page only counts if it opened this form itself. */
  const waiting = flow?.back === ROUTE_STATES.MEDICATION_DETAILS && entrance.back !== flow.back ? undefined : flow
  // A form that was left is restored only if no page and no condition asks for a certain medicine.
  const isForAny = !params.condition && !waiting
  const start = begun ?? (isForAny ? takeLeft() : undefined) ?? emptyForm({ id: 1 })
  const isEditing = !!start.id
  /** Whether the short form replaces the details page. Then it leads to the health summary, not back to the details. */
  const isInPlaceOfDetails = isShort && isEditing && !asksForDetails(entrance.params)
  const pages = wizardPages({ isShort, isEditing, hasReminder: !!start.before?.reminder.frequency })
  const none = { id: NONE_OPTION, name: translate('None') }
  const other = { id: OTHER_OPTION, name: translate('Other') }
  if (doctorData) {
    const { id, user } = doctorData.physician
    if (start.medicine) start.doctor = { id, name: user.full_name }
    // Removes the new doctor from the address. Otherwise a reload would undo a later choice.
    void noteInAddress({ params: entrance.back && encodeWayBack(entrance) })
  }
  const { doctor = none, pharmacy = none } = start
  Object.assign(start, { doctor, pharmacy })

  /** Reads the member's medicines before adding one, to find the new one after a lost answer, even beside an older one of the same drug. */
  const readOwn = () => isEditing ? undefined : additions(() => medicPharmaciesService.search({}))
  let added = readOwn()

  const newestProducts = latest()
  const products = shallowRef<Pharmaceutical[]>([])
  /** The chosen pharmacy, which `ownPharmacies` may lack. */
  const ownPharmacy = shallowRef<PharmacyChoice>(pharmacy)

  const vm = reactive({
    isShort, isEditing, form: useForm(), data: start, products,
    page: computed((): WizardPage => pages.find(({ name }) => name === vm.data.page) ?? pages[0]!),
    steps: pages.filter(({ isStep }) => isStep),
    hasWayBack: !!entrance.back,
    /** The first list that is needed to go on and failed to load. */
    missing: computed((): Loading<unknown> | undefined => [vm.categories, vm.ownDoctors, vm.names, vm.dosages].find(({ error }) => error)),

    searchText: '',
    /** Category of the search. A chosen medicine has its own in `data.type`. */
    category: start.type,
    found: computed((): Choice<string>[] => withText(vm.names.data ?? [], vm.searchText)),
    tab: start.type.id - 1 as number | undefined,
    categories: loading(async () => (await prescriptionService.getPrescriptionCategoryChoices()).choices),
    ownDoctors: loading(loadDoctors),
    names: loading(async (): Promise<Choice<string>[]> => isEditing ? [] : drugNames(vm.category.id, params.condition)),
    dosages: loading(loadDosages),
    ownPharmacies: loading(loadPharmacies),
    // The entry "Other" leads to the page that adds providers, which needs this right.
    doctors: computed((): DoctorChoice[] => withChosen(vm.ownDoctors.data, doctor, mayChange('doctors'))),
    pharmacies: computed((): PharmacyChoice[] => withChosen(vm.ownPharmacies.data, ownPharmacy.value)
      .map((one) => ({ ...one, lines: placeLines(one) }))),
    birthday: undefined as string | undefined,

    /** Name of the medicine, if the member already has it. */
    existing: undefined as string | undefined,
    imageError: undefined as string | Markup | undefined,
    isNoPicture: false as boolean | undefined,
    saving: sending(
      () => translateMarkup('An error occurred while adding prescription. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
      { mayRepeat: isEditing, outcomes: { [settings.BAD_REQUEST]: refuse } }),

    changeCategory, selectPrescription, selectDosage, selectPhysician, selectPharmacy,
    next, skip, back, cancel, startOver, resetData, addPrescription, viewExisting, showAvailableImages, onImageChange,
    /** On the first page "Back" leaves the form, so it asks the member first. */
    goBack: () => isFirst() ? leaving(back) : back(),
    openDetails: () => leaving(() => leadBack('medications_pharmacies', {}, { with: { tab: 'overview' } })),
    handleMixPanelEvent: (text: string) => mixPanelService.trackEvent(`Onboarding - ${text}`),
    goOnTo: (state: string) => { void openPage(state, {}, { wayBack: { back: WIZARD } }) },
  })
  const index = () => pages.findIndex(({ name }) => name === vm.page.name)
  const isFirst = () => index() === 0 || vm.page.name === 'ADD_MEDICATION_SUCCESS' || (isEditing && vm.page.name === 'ADD_MEDICATION')

  watch(() => vm.data, (data) => {
    if (data.medicine && data.page !== 'ADD_MEDICATION_SUCCESS') keepForm(data)
    else keptForm.remove()
  }, { deep: true, immediate: true })
  watch(() => translate(vm.page.title), (title) => { Orvia.rootScope.headerTitle = title }, { immediate: true })
  watch(() => vm.page, () => {
    void nextTick(() => {
      scrollTo({ top: 0 })
      focusPage()
    })
  })

  // Lists to choose from

  /** Helpers without the right to providers or pharmacies add medicines without them. */
  function mayRead(section: Section) { return !!Orvia.rootScope.kinfoldSectionPermissions?.[section].read }

  async function loadDoctors(): Promise<DoctorChoice[]> {
    if (!mayRead('doctors')) return []
    const own = await doctorsService.getOwnPhysicians()
    const alike = namesakes(own, ({ user }) => user.full_name)
    return own.map((one) => ({ id: one.id, name: one.user.full_name, lines: alike.has(one) ? providerLines(one) : [] }))
  }
  /** The offered entries, `choice` if it isn't among them, "Other" and "None". */
  function withChosen<Choice extends { id: number | string, name: string }>(offered: Choice[] = [], choice: Choice, mayBeOther = true): Choice[] {
    const isMissing = choice.id !== NONE_OPTION && !offered.some(({ id }) => isSameId(id, choice.id))
    return [...isMissing ? [choice] : [], ...offered, ...mayBeOther ? [other as Choice] : [], none as Choice]
  }

  async function loadDosages(): Promise<Dosage[]> {
    const { dosage, medicine, type } = vm.data
    if (!medicine) return []
    const found = await prescriptionService.getPrescriptionDosages({
      name: medicine.id, medication_type: type.id, condition: params.condition, pharmaceutical_id: dosage?.id,
    })
    return found.map((one) => ({ ...one, display_text: strengthOf(one) || one.name }))
  }
  watch(() => vm.dosages.data, (dosages) => {
    if (!dosages) return
    const isUntouched = isEditing && !isHalfFilled(vm.data)
    selectDosage(dosages.find(({ id }) => isSameId(id, vm.data.dosage?.id)))
    // If the saved dosage is no longer offered, it has just been cleared. That doesn't count as the member's change.
    if (isUntouched) vm.data.sent![0] = changesOf(vm.data)
  })

  async function loadPharmacies(): Promise<PharmacyChoice[]> {
    if (isShort || !mayRead('pharmacies')) return []
    const position = await new Promise<Pick<PharmacySearchQuery, 'latitude' | 'longitude'>>((resolve) => {
      const withoutPosition = () => resolve({})
      locationFactory.getLocation(({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }), withoutPosition, withoutPosition)
    })
    return everyPage((page) => pharmaciesService.getPharmacySearchResult({ ...position, search: '', favorite: true, page }))
  }

  // Choosing from the lists

  function changeCategory(category: MedicationCategory) {
    const before = vm.categories.data?.find(({ id }) => id === vm.category.id)?.display_text
    vm.handleMixPanelEvent(`Search Medicine - ${before} - Toggled to ${category.display_text}`)
    if (category.id === vm.category.id) return
    vm.category = category
    vm.names.data = undefined
    void vm.names.load()
  }

  function selectPrescription(choice: Choice<string>) {
    vm.existing = vm.imageError = undefined
    const { medicine, type } = vm.data
    // Choosing the same medicine again keeps what was filled in.
    if (medicine?.id !== choice.id || type.id !== vm.category.id) {
      vm.data = { ...emptyForm(vm.category), medicine: choice, doctor: none, pharmacy: none }
      vm.dosages.data = undefined
      void vm.dosages.load()
    }
    vm.searchText = ''
    next()
  }

  function selectDosage(dosage: Dosage | undefined) {
    if (dosage?.id !== vm.data.dosage?.id) vm.data.isNotAmongProducts = false
    vm.data.dosage = dosage
    products.value = []
    const asked = dosage && !isShort ? prescriptionService.getPrescriptionImagesChoices({ pharmaceutical: dosage.id }) : []
    newestProducts(Promise.resolve(asked)).then((found) => { products.value = found }, () => {})
  }

  function selectPhysician(doctor: DoctorChoice | undefined) {
    if (doctor?.id !== OTHER_OPTION) return void (vm.data.doctor = doctor)
    // Members may not come back from the provider search, so keep the form.
    if (!isEditing) keepLeft(vm.data)
    void openPage('find_a_doctor', { doctorsOnly: true }, { waits: true })
  }

  async function selectPharmacy(pharmacy: PharmacyChoice | undefined) {
    vm.data.pharmacy = pharmacy?.id === OTHER_OPTION ? none : pharmacy
    if (pharmacy?.id !== OTHER_OPTION) return
    const found = await modalService.open({
      templateUrl: templateUrls.pharmaciesSearch, controller: 'PharmaciesSearchCtrl',
    }).result.catch(() => undefined)
    if (!found) return
    vm.data.pharmacy = ownPharmacy.value = found
  }

  // Moving between the form's pages

  function open(page: WizardPage) {
    // A new search drops a medicine that the member already has.
    if (vm.existing && page.name === 'FIND_MEDICATION') vm.data = emptyForm(vm.category)
    vm.data.page = page.name
    vm.form.reset()
    // The failure belongs to the page before, so remove it.
    vm.saving.failure = undefined
    vm.isNoPicture = false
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
    if (vm.saving.isSending) return
    if (!isFirst()) open(pages[index() - 1]!)
    else if (isInPlaceOfDetails) void leaveFor(ROUTE_STATES.CLINICAL_SUMMARY)
    else if (!leave()) void leadBack('medications_pharmacies')
  }
  /** Discards a new medicine. When editing, asks before changes are lost. */
  function cancel() {
    if (isEditing) return vm.goBack()
    if (vm.saving.isSending) return
    vm.data = emptyForm(vm.category)
    search()
  }
  backBySteps(isFirst, back)
  const leaving = askToLeave(() => isHalfFilled(vm.data))
  /** Returns to the page that waits for the medicine; false if none does. */
  function leave() {
    if (!waiting) return false
    keptForm.remove()
    void leadBack('medications_pharmacies', {}, { to: waiting, replace: true })
    return true
  }

  /** Starts another medicine, in the category of the open tab. */
  function resetData() {
    vm.data = emptyForm(vm.category)
    added = readOwn()
    search()
  }
  function startOver() {
    vm.handleMixPanelEvent('Add Your Medicines - Add Medicine - Clicked back')
    search()
  }
  function search() {
    show('FIND_MEDICATION')
    vm.existing = vm.imageError = undefined
    vm.searchText = ''
    if (vm.names.error) void vm.names.load()
  }


  // Pictures
  function showAvailableImages(): void {
    const { dosage, medicine } = vm.data
    if (!products.value.length || !dosage) return
    const data: OfferedPictures = {
      medicine: `${medicine!.display_text} - ${strengthOf(dosage)}`, images: products.value,
    }
    const offered = modalService.open({
      templateUrl: templateUrls.medicationSuggestionModal, controller: 'AddMedicationMissingImageCtrl', size: 'SIZE_400',
      resolve: { data },
    })
    offered.result.then((choice) => {
      if (choice?.image) vm.data.pill_image = choice.image
      // Changes the dosage in place, so the list of dosages shows the chosen
      // product, too. If that has no `label_image`, the old one is removed.
      if (choice?.dosage) Object.assign(vm.data.dosage!, { label_image: undefined }, choice.dosage, { display_text: strengthOf(choice.dosage) })
      vm.data.isNotAmongProducts = !choice?.dosage
    }, () => {})
  }
  async function onImageChange(file: File) {
    const { error, picture } = await cropOwnPicture(file)
    vm.imageError = error
    if (picture) vm.data.pill_image = picture
  }


  // Saving
  function addPrescription(): Promise<void> {
    vm.existing = vm.imageError = undefined
    const body = submissionOf(vm.data, isShort)
    const changes = changesOf(vm.data, isShort)
    const { id, medicine, type } = vm.data
    const success = isEditing
      ? translate('Medicine [[name]] has been updated.', { name: medicine!.display_text }) : translate('You\'ve successfully added your Medicine')
    return vm.saving.send(async () => {
      if (!isEditing) return add(body, type)
      const newest = () => prescriptionService.getPrescriptionOverview(id!).then((now) => changesOf(formOf(now), isShort))
      const changed = await overNewest(vm.data.sent!, changes, newest, [SCHEDULE])
      await prescriptionService.editPrescription({ ...changed, pill_image: body.pill_image }, id!)
      forgetSent(body)
    }, () => {
      commonUtils.showSuccessToast(success)
      if (!isInPlaceOfDetails && leave()) return
      if (isShort) void leaveFor(ROUTE_STATES.CLINICAL_SUMMARY, {}, { replace: true })
      else show('ADD_MEDICATION_SUCCESS')
    }, {
      about: body.pharmaceutical, success, found: isEditing ? undefined : () => findNew(body, type),
      // The form needn't be kept if the member already has the medicine.
      keep: (error) => { if (!isEditing && !refusalsOf(error).pharmaceutical_already_exists) keepRefused(vm.data) },
      // If an earlier try has arrived after all, save what was changed since. Otherwise reminders would come at the old times.
      entry: body, correct: ({ id }) => prescriptionService.editPrescription({ ...body, prescription_fill: undefined }, id),
    })
  }
  async function add(body: PrescriptionSubmission, type: MedicationCategory) {
    try {
      await prescriptionService.addPrescription(body)
    } catch (error) {
      mixPanelService.trackEvent(PRESCRIPTION_ADD_ERROR_MIXPANEL_TEXT)
      throw error
    }
    noteAdded(body, type)
  }
  async function findNew(sent: PrescriptionSubmission, type: MedicationCategory) {
    const found = await added!.find(({ prescriptions }) => prescriptions.filter(({ pharmaceutical, rx_id }) =>
      isSameId(pharmaceutical?.id, sent.pharmaceutical) && isAlike(rx_id, sent.rx_id)))
    if (found) noteAdded(sent, type)
    return found
  }
  /** Runs after saving, even if the member has left the form. */
  function noteAdded(sent: PrescriptionSubmission, { id }: MedicationCategory) {
    forgetSent(sent)
    const type = vm.categories.data?.find((category) => category.id === id)?.display_text
    mixPanelService.trackEvent(PRESCRIPTION_ADD_MIXPANEL_TEXT, { type })
  }

  /** Opens the page of the form that the refusal is about. */
  function refuse(error: ApiError) {
    const { pill_image, pharmaceutical_already_exists: isKnown, ...refusals } = refusalsOf(error)
    const answer = error.response.data as { data?: { pharmaceutical_already_exists?: KnownMedicine[] } } | undefined
    vm.imageError = pill_image
    vm.existing = isKnown && (answer?.data?.pharmaceutical_already_exists?.[0]?.pharmaceutical_name ?? isKnown)
    show(pill_image && !isShort ? 'ADD_PHOTOS' : 'ADD_MEDICATION')
    if (!pill_image && !vm.existing) return Object.values(refusals)[0] ?? translate('Please check the data you have entered')
  }
  function viewExisting() {
    void leadBack('medications_pharmacies')
  }

  profileService.getProfile().then(({ user }) => { vm.birthday = toDay(user?.date_of_birth)?.format(ISO_DATE_FORMAT) }, () => {})
  // After an edit, the browser's Back opens this page without its form, so go on to the details.
  if (!isEditing && waiting?.back === ROUTE_STATES.MEDICATION_DETAILS) leave()
  return vm
}
export type AddMedicationCtrl = ReturnType<typeof AddMedicationCtrl>
