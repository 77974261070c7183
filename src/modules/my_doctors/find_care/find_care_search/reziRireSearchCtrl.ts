import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { CareProviderSetting } from '@/core/settings/records'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import type { VisitForSelection } from '@/shared/visit_for/visitForSelection'
import { serviceClient } from '../../find_a_doctor/engines'
import type { SearchSuggestion } from '../../find_a_doctor/FindADoctorCtrl'
import { searchRequest } from '../../find_a_doctor/searchForm'
import type { SearchForm } from '../../find_a_doctor/searchForm'
import { searchPlace } from '../../find_a_doctor/searchPlace'

const {
  commonInsuranceFilterOptions: { NOT_FOUND, SELF_PAY }, ISO_DATE_FORMAT, LOCATION_CONSTANTS: { CITY_STATE_ID, ZIPCODE_ID }, mainMenuKeys,
  MODAL_SIZE, SOMEONE_ELSE, specialities, templateUrls, THEME_NAME,
} = OV_CONSTANTS
const SEARCHES: Record<string, SearchForm> = {
  [mainMenuKeys.primaryCare]: { isPrimaryCare: true, search: specialities.primaryCare },
  [mainMenuKeys.urgentCare]: { isUrgentCare: true, search: specialities.urgentCare },
  [mainMenuKeys.emergencyCare]: { isEmergencyCare: true, search: specialities.emergencyCare },
  [mainMenuKeys.adultVaccine]: { isAdultVaccine: true, search: '' },
  [mainMenuKeys.covidProvider]: { isCovidProvider: true, search: '' },
}

/** The front page of the search for care: one field, and the client's own ways to care. */
export function reziRireSearchCtrl(services: Services) {
  const {
    $featureFlags, accountsService, appStorage, commonUtils, doctorFactory, doctorsService, dynamicSettingsService, mixPanelService,
    modalService, providerSearchService, reziRireService,
  } = services
  const usesService = !!$featureFlags.fetchedFeatureFlags.useProviderSearchService
  const isGuest = appStorage.get('is_guest_session', false)
  const member = appStorage.get<UserInfo>('user_info') ?? {}
  const words = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const place = searchPlace(services, { isGuest })
  const newest = latest()
  const self = member.uuid && !isGuest ? { id: member.uuid, display_text: translate('Myself') } : undefined

  const settings = loading(async () => {
    const features = await dynamicSettingsService.clientFeatures()
    const tiles = Object.values(features.care_provider_settings ?? {}).filter(({ enabled }) => enabled)
      .sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
    if (features.care_provider_settings && !tiles.length) void router.stateService.go('page_not_found', {}, { location: 'replace' })
    vm.form.distance = doctorFactory.getDefaultProviderSearchDistance(features.provider_search?.client_specifications?.default_distance)
    return {
      tiles, hasSearch: usesService || !!features.general_settings?.enable_find_care_search,
      hasInsurance: !!features.general_settings?.enable_insurance_on_find_care_search_page,
    }
  })
  const vm = reactive({
    settings,
    title: translate(isVelmont() ? 'Find Care' : 'Find a Provider'),
    isBrookhale: THEME_CONSTANTS.APP_PORTAL === THEME_NAME.BROOKHALE,
    searchText: '',
    form: { locationSelect: words.LOCATION_CHOICES.current_location } as SearchForm,
    place: computed((): string => {
      const { city, locationSelect, state, zipcode } = vm.form
      if (locationSelect?.id === CITY_STATE_ID) return [city, state?.displayText].filter(Boolean).join(', ')
      return (locationSelect?.id === ZIPCODE_ID && zipcode) || locationSelect?.display_text || ''
    }),
    insurance: undefined as InsuranceSelection | undefined,
    insuranceText: computed((): string => [vm.insurance?.insurance_payor, vm.insurance?.insurance_plan].filter(Boolean).join(', ')),
    offersVisitFor: !!Orvia.rootScope.SCHEDULING_FOR_OTHER,
    visitFor: (self ? { userData: self } : {}) as VisitForSelection,
    titleOf: ({ title, translated_title }: CareProviderSetting) =>
      commonUtils.getCurrentLanguageCode() === 'es' && translated_title ? translated_title : title,
    suggest, openTile, chooseInsurance, choosePlace, chooseVisitFor, search,
  })

  const goTo = (state: string, params = {}) => void commonUtils.goToState(state, params, 'rezirire_search', router.globals.params)

  async function suggest(text: string): Promise<SearchSuggestion[]> {
    if (usesService) {
      const { data } = await providerSearchService.getTypeahead({ search: text, client: serviceClient() })
      return data.providers?.search_as_you_type?.map(({ id, text: label, type }) => ({ id, label, isSpeciality: type === 'specialty' })) ?? []
    }
    const found = await doctorsService.doctorTypeAheadSearchNew({ ...searchRequest(vm.form, {}), content: text })
    return commonUtils.createDataForTypeAheadSearchResultsProvider(found) as SearchSuggestion[]
  }

  function openTile({ external_link, id, mixpanel_event }: CareProviderSetting) {
    if (mixpanel_event) mixPanelService.trackEvent(mixpanel_event)
    if (SEARCHES[id]) goTo('find_a_doctor', { providerData: commonUtils.encodeParams(SEARCHES[id]) })
    else if (id === mainMenuKeys.virtualHealth) goTo('virtual_health')
    else if (id === mainMenuKeys.specialityCare) chooseSpeciality()
    else openAddress(external_link, services.deviceService.isMobileApp ? '_system' : '_blank')
  }
  function chooseSpeciality() {
    modalService.open<{ id: number, name: string }>({
      templateUrl: templateUrls.specialitySelectionModal, size: MODAL_SIZE.SIZE_414, windowClass: 'animate-bottom',
      resolve: { load: () => doctorsService.getSpecialties() },
    }).result.then(({ id, name }) => goTo('find_a_doctor', {
      providerData: commonUtils.encodeParams({ specialities: [id], specialityName: name }),
    }), () => {})
  }

  async function chooseInsurance() {
    const insurances = await newest(reziRireService.getProviderInsurance({}, true).catch(() => []))
    const isPlan = vm.insurance && vm.insurance.id !== SELF_PAY && vm.insurance.id !== NOT_FOUND
    commonUtils.openInsuranceModal({
      insurances, selectedInsurances: isPlan ? [vm.insurance!] : [{}], singleInsurance: true, clearOptions: { show: true },
    }).result.then((chosen) => { vm.insurance = chosen?.[0] }, () => {})
  }
  async function choosePlace() {
    const states = await newest(accountsService.getStateOptions().catch(() => []))
    commonUtils.openLocationFilterModal([...words.RADIUS_CHOICES], place.choices, states, vm.form, translate('Distance'))
      .result.then((chosen) => {
        vm.form = { ...vm.form, ...chosen }
        void locate()
      }, () => {})
  }
  function chooseVisitFor() {
    commonUtils.openVisitForModal([...self ? [self] : [], { id: SOMEONE_ELSE, display_text: translate('Someone Else') }], { ...vm.visitFor })
      .result.then((chosen) => { vm.visitFor = chosen }, () => {})
  }
  /** A place that is found late doesn't replace one that the member has chosen meanwhile. */
  async function locate() {
    const form = { ...vm.form }
    await newest(place.locate(form).catch(() => false))
    vm.form = { ...vm.form, ...form }
  }

  function search() {
    const { id } = vm.insurance ?? {}
    const { dateOfBirth, userData } = vm.visitFor
    mixPanelService.trackEvent('Clicked Find Care')
    goTo('find_a_doctor', {
      providerData: commonUtils.encodeParams({
        ...vm.form, search: vm.searchText, ...id === SELF_PAY && { self_pay: true },
        ...id && id !== SELF_PAY && id !== NOT_FOUND && { insurances: [vm.insurance] },
      }),
      userData: commonUtils.encodeParams({
        selectedUserId: userData?.id, selectedUserName: userData?.display_text,
        dateOfBirth: dateOfBirth ? moment(dateOfBirth).format(ISO_DATE_FORMAT) : '',
      }),
    })
  }

  void locate()
  return vm
}
export type reziRireSearchCtrl = ReturnType<typeof reziRireSearchCtrl>
