import type { MomentInput } from 'moment'
import { computed, reactive, watch } from 'vue'
import { isOpenedAnew } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { pageOpens } from '@/core/guard/pathOpens'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { recordsOf } from '@/core/rest/recordsOf'
import type { CareProviderSetting, ClientFeatures } from '@/core/settings/records'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { whileHere } from '@/core/whileHere'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import { typedPlace } from '@/shared/filters/location/searchPosition'
import { useForm } from '@/shared/forms/useForm'
import { searchRequest, urgencyOf } from '../../find_a_doctor/searchForm'
import type { SearchForm } from '../../find_a_doctor/searchForm'
import { hasAddress, searchPlace } from '../../find_a_doctor/searchPlace'
import { nameOfMember } from '../../find_a_doctor/searchVisitor'
import { askPlatformSuggestions, askServiceSuggestions } from '../../find_a_doctor/suggestions'
import type { SearchSuggestion } from '../../find_a_doctor/suggestions'

const {
  commonInsuranceFilterOptions: { NOT_FOUND, SELF_PAY }, images, ISO_DATE_FORMAT, LOCATION_CONSTANTS: { HOME_ADDRESS_ID },
  mainMenuKeys, numericConstants: { SEARCH_MINIMUM_CHARACTERS }, SOMEONE_ELSE, specialities, templateUrls, THEME_NAME,
} = OV_CONSTANTS
const SEARCHED = 'Providers - Find Care - Searched for Doctor Name, Specialty, Facility'
const SEARCHES: Record<string, SearchForm> = {
  [mainMenuKeys.primaryCare]: { isPrimaryCare: true, search: specialities.primaryCare },
  [mainMenuKeys.urgentCare]: { isUrgentCare: true, search: specialities.urgentCare },
  [mainMenuKeys.emergencyCare]: { isEmergencyCare: true, search: specialities.emergencyCare },
  [mainMenuKeys.adultVaccine]: { isAdultVaccine: true, search: '' },
  [mainMenuKeys.covidProvider]: { isCovidProvider: true, search: '' },
}

export interface Patient { id: string, name: string, relation?: string, picture?: string | null, isOther?: boolean }

/** What the member had entered on this page; `place` only if they chose one. */
interface Left { place?: SearchForm, insurance?: InsuranceSelection, patient?: Patient, dateOfBirth: MomentInput }

/** First page of the search for care, with a search field and the client's tiles. */
export function reziRireSearchCtrl(services: Services) {
  const {
    $featureFlags, accountsService, appStorage, commonUtils, doctorFactory, doctorsService, dynamicSettingsService,
    kinfoldService, locationFactory, mixPanelService, modalService, profileService, reziRireService,
  } = services
  /** A function, since after sign-in by a link the flags may arrive later than the page. */
  const usesService = () => !!$featureFlags.fetchedFeatureFlags.useProviderSearchService
  const isGuest = appStorage.get('is_guest_session', false)
  const member = appStorage.get<UserInfo>('user_info') ?? {}
  const words = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const place = searchPlace(services, { isGuest })
  /** If two dialogs are loading, only the one that was clicked last opens. */
  const newestDialog = latest()
  const someoneElse: Patient = { id: SOMEONE_ELSE, name: translate('Someone Else'), isOther: true }
  const self: Patient | undefined = member.uuid && !isGuest
    ? {
      id: member.uuid, name: nameOfMember(member),
      relation: kinfoldService.isOriginalUser() ? translate('Myself') : undefined,
    } : undefined
  commonUtils.updateMixpanelText('Find Care', 'Find Care')
  commonUtils.checkShowEmergencyBanner()
  const last = rememberPlace('rezirire_search', (): Left => {
    const { dateOfBirth, form, insurance, patient } = vm
    return { place: hasChosenPlace ? form : undefined, insurance, patient, dateOfBirth }
  })
  // Opened anew, as by the menu, the page starts empty.
  const left = isOpenedAnew() ? undefined : last

  const here = whileHere()
  const usualDistance = ({ provider_search }: ClientFeatures) =>
    doctorFactory.getDefaultProviderSearchDistance(provider_search?.client_specifications?.default_distance)
  const asksInsurance = ({ general_settings }: ClientFeatures) => !!general_settings?.enable_insurance_on_find_care_search_page
  const settings = loading(async () => {
    const features = await here(dynamicSettingsService.clientFeatures())
    // Without the client's features, the page would be empty.
    if (features.status !== undefined && !usesService()) throw features
    const tiles = recordsOf(Object.values(features.care_provider_settings ?? {})).filter(({ enabled }) => enabled)
      .sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
    const hasSearch = usesService() || !!features.general_settings?.enable_find_care_search
    if (features.care_provider_settings && !tiles.length && !hasSearch) void leadOn('page_not_found')
    vm.form.distance ??= usualDistance(features)
    return {
      tiles: tiles.filter(({ id }) => id !== mainMenuKeys.virtualHealth || pageOpens('virtual_health')),
      hasSearch, hasInsurance: asksInsurance(features),
    }
  })
  const vm = reactive({
    settings,
    fields: useForm(),
    title: translate(isVelmont() ? 'Find Care' : 'Find a Provider'),
    isBrookhale: THEME_CONSTANTS.APP_PORTAL === THEME_NAME.BROOKHALE,
    /** The search with its place, as far as that is known. */
    located: loading(async (): Promise<SearchForm> => {
      // Set a distance first: `locate` replaces it if the client's default place has its own.
      const distance = vm.form.distance ?? usualDistance(await dynamicSettingsService.clientFeatures())
      const form = { ...vm.form, distance }
      await place.locate(form)
      return form
    }),
    searchText: '',
    /** The chosen suggestion, if it is a speciality. */
    speciality: undefined as string | undefined,
    form: left?.place ?? { locationSelect: words.LOCATION_CHOICES.current_location } as SearchForm,
    place: computed((): string => typedPlace(vm.form) || vm.form.locationSelect?.display_text || ''),
    insurances: loading(async () => asksInsurance(await dynamicSettingsService.clientFeatures())
      ? reziRireService.getProviderInsurance({}, true) : []),
    insurance: left?.insurance,
    /** The setting comes with the client's features, maybe later than this page. */
    offersVisitFor: computed((): boolean => !!Orvia.rootScope.SCHEDULING_FOR_OTHER),
    patient: left?.patient ?? self,
    needsDateOfBirth: computed((): boolean => vm.offersVisitFor && (isGuest || vm.patient?.id === SOMEONE_ELSE)),
    dateOfBirth: left?.dateOfBirth,
    titleOf: ({ title, translated_title }: CareProviderSetting) =>
      commonUtils.getCurrentLanguageCode() === 'es' && translated_title ? translated_title : title,
    track: (event: string) => mixPanelService.trackEvent(event),
    suggest, select, openTile, chooseInsurance, choosePlace, choosePatient, search,
  })

  async function suggest(text: string) {
    if (usesService()) {
      mixPanelService.trackEvent(SEARCHED, { search: text })
      return askServiceSuggestions(text)
    }
    const { distance = null, latitude = null, longitude = null, zipcode = null } = searchRequest(vm.form, {})
    const place = { distance, zipcode, latitude, longitude }
    const found = await askPlatformSuggestions(text, place)
    mixPanelService.trackEvent(SEARCHED, { content: text, ...place })
    return found
  }
  function select({ field, label }: SearchSuggestion) {
    vm.speciality = field === 'specialty' ? label : undefined
  }

  function openTile({ external_link, id, mixpanel_event }: CareProviderSetting) {
    if (mixpanel_event) mixPanelService.trackEvent(mixpanel_event)
    if (SEARCHES[id]) openResults(SEARCHES[id])
    else if (id === mainMenuKeys.virtualHealth) void openPage('virtual_health')
    else if (id === mainMenuKeys.specialityCare) chooseSpeciality()
    else if (id === mainMenuKeys.covidVaccine) openAddress(commonUtils.prepareWebappSiteURL(images.book_covid_vaccine_pdf), '_system')
    else openAddress(external_link, '_system')
  }
  function chooseSpeciality() {
    modalService.open<{ id: number, name: string }>({
      templateUrl: templateUrls.specialitySelectionModal, resolve: { load: () => doctorsService.getDoctorSpecialities(true) },
    }).result.then(({ id, name }) => {
      mixPanelService.trackEvent('Specialty or sub-specialty - Selected specialty or sub-specialty')
      openResults({ specialities: [id], specialityName: name, ...urgencyOf(name) })
    }, () => {})
  }

  async function chooseInsurance() {
    const insurances = await newestDialog(Promise.resolve(vm.insurances.data ?? []))
    const isPlan = vm.insurance && vm.insurance.id !== SELF_PAY && vm.insurance.id !== NOT_FOUND
    commonUtils.openInsuranceModal({
      insurances, selectedInsurances: isPlan ? [vm.insurance!] : [{}], singleInsurance: true, clearOptions: { show: true },
    }).result.then((chosen) => { vm.insurance = chosen?.[0] }, () => {})
  }
  let hasChosenPlace = !!left?.place
  locationFactory.whenAllowed(() => {
    if (hasChosenPlace) return
    vm.form = { ...vm.form, locationSelect: words.LOCATION_CHOICES.current_location }
    void vm.located.load()
  })
  async function choosePlace() {
    mixPanelService.trackEvent('Clicked Currently searching filter settings')
    const [states, profile] = await newestDialog(Promise.all([
      accountsService.getStateOptions().catch(() => []), isGuest ? {} : profileService.getProfile().catch(() => ({})),
    ]))
    const choices = place.choices.filter(({ id }) => id !== HOME_ADDRESS_ID || hasAddress(profile))
    commonUtils.openLocationFilterModal([...words.RADIUS_CHOICES], choices, states, vm.form, 'Distance')
      .result.then((chosen) => {
        hasChosenPlace = true
        vm.form = { ...vm.form, ...chosen }
        void vm.located.load()
      }, () => {})
  }
  function choosePatient() {
    mixPanelService.trackEvent('Clicked Who is this visit for?')
    const picture = profileService.memberProfile?.user?.profile_pic
    modalService.open<Patient>({
      templateUrl: templateUrls.reziRireUserModal,
      resolve: { list: [...self ? [{ ...self, picture }] : [], someoneElse], chosen: vm.patient },
    }).result.then((chosen) => { vm.patient = chosen }, () => {})
  }

  function search() {
    if (vm.searchText.length < SEARCH_MINIMUM_CHARACTERS) return
    const { insurance, searchText, speciality } = vm
    mixPanelService.trackEvent('Clicked Find Care')
    openResults({
      ...vm.form, ...urgencyOf(searchText), search: searchText, ...speciality === searchText && { specialityName: speciality },
      ...insurance?.id === SELF_PAY ? { self_pay: true } : insurance && insurance.id !== NOT_FOUND && { insurances: [insurance] },
    })
  }
  /** Passes on the patient and a chosen place, also from tiles, which don't use the form. */
  function openResults(form: SearchForm) {
    const { needsDateOfBirth, patient } = vm
    const born = needsDateOfBirth && vm.dateOfBirth ? moment(vm.dateOfBirth) : undefined
    void openPage('find_a_doctor', {
      providerData: commonUtils.encodeParams({ ...hasChosenPlace && vm.form, ...form }),
      userData: commonUtils.encodeParams({
        selectedUserId: patient?.id, selectedUserName: patient?.name,
        dateOfBirth: born?.isBefore() ? born.format(ISO_DATE_FORMAT) : '',
      }),
    })
  }

  watch(() => vm.located.data, (form) => { vm.form = { ...vm.form, ...form, distance: form?.distance ?? vm.form.distance } })
  return vm
}
export type reziRireSearchCtrl = ReturnType<typeof reziRireSearchCtrl>
