import { computed, reactive, ref } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import type { SearchSuggestion } from '@/modules/my_doctors/find_a_doctor/FindADoctorCtrl'
import { searchRequest } from '@/modules/my_doctors/find_a_doctor/searchForm'
import type { SearchForm } from '@/modules/my_doctors/find_a_doctor/searchForm'
import type { ProviderFilterInputs } from '@/modules/my_doctors/provider_filters/providerFilters'
import type { HealthCondition } from './symptomCheckerService'

const { APIUrls: { externalEndPoints }, MODAL_SIZE, templateUrls } = OV_CONSTANTS
/** Only these kinds of care have a card. */
const CARDS: Record<string, string> = {
  'Primary Care': 'icon-stethoscope', 'Speciality Care': 'icon-specialty-care', 'Urgent Care': 'icon-bandaid',
  'Emergency Care': 'icon-ambulance', 'Velmont eVisit': 'icon-virtual-care', 'Physical Therapy': 'icon-physical-therapy',
  'COVID-19': 'icon-virus',
}

/** Finds the right kind of care by what the member needs, or by what ails them. */
export function reziRireCtrl(services: Services, { params }: ScreenInputs) {
  const {
    accountsService, commonUtils, deviceService, doctorsService, dynamicSettingsService, modalService, reziRireService,
    symptomCheckerService,
  } = services
  const words = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const conditions = ref<HealthCondition[]>([])
  const options = loading(() => symptomCheckerService.getCareOptions(
    conditions.value.length ? { health_condition_ids: conditions.value.map(({ id }) => id) } : {}))
  const vm = reactive({
    options,
    isSymptomChecker: params.isSymptomChecker === true,
    tabs: [translate('Search for care'), translate('Search by symptom')].map((title) => ({ title })),
    cards: computed((): { name: string, icon: string, specialities: number[] }[] => [...options.data ?? []]
      .sort((a, b) => a.priority - b.priority).filter(({ name }) => CARDS[name])
      .map(({ name, specialities }) => ({ name, specialities, icon: CARDS[name]! }))),
    searchText: '',
    form: {
      locationSelect: words.LOCATION_CHOICES.home_address, distance: words.RADIUS_CHOICES[2],
    } as SearchForm,
    conditions,
    suggest, select, search, openCard, showTab, chooseConditions, removeCondition, openFilters,
  })

  const goTo = (state: string, own: Record<string, unknown>) =>
    void commonUtils.goToState(state, own, router.globals.current.name, router.globals.params)

  async function suggest(content: string): Promise<SearchSuggestion[]> {
    const found = await doctorsService.doctorTypeAheadSearchNew({ ...searchRequest(vm.form, {}), content })
    return commonUtils.createDataForTypeAheadSearchResultsProvider(found) as SearchSuggestion[]
  }
  function select({ id, is_practice, isSpeciality }: SearchSuggestion) {
    if (isSpeciality) handOver({ specialities: [Number(id)] })
    else if (is_practice) goTo('facility_profile', { facilityId: id })
    else goTo('doctor_profile', { doctorId: id })
  }

  const handOver = (wanted: SearchForm) =>
    goTo('find_a_doctor', { providerData: commonUtils.encodeParams({ ...vm.form, ...wanted }) })
  function search(text = vm.searchText) { handOver({ search: text || undefined }) }
  function openCard({ name, specialities }: { name: string, specialities: number[] }) {
    if (name === 'Velmont eVisit') openAddress(externalEndPoints.velmontAmwell, deviceService.isMobileApp ? '_system' : '_blank')
    else handOver({
      specialities, specialityName: specialities.length === 1 ? name : undefined, covid_testing_location: name === 'COVID-19' || undefined,
    })
  }

  function showTab(id: number) {
    vm.isSymptomChecker = id === 1
    vm.searchText = ''
    if (id === 0 && vm.conditions.length) changeConditions([])
  }
  function changeConditions(chosen: HealthCondition[]) {
    conditions.value = chosen
    void options.load()
  }
  async function chooseConditions() {
    const all = await symptomCheckerService.getHealthConditions().catch(() => [])
    modalService.open<HealthCondition[]>({
      templateUrl: templateUrls.healthConditionModal, size: MODAL_SIZE.SIZE_400, windowClass: 'animate-bottom',
      resolve: { all: [...all].sort((a, b) => a.priority - b.priority), chosen: vm.conditions },
    }).result.then(changeConditions, () => {})
  }
  function removeCondition(id: number) { changeConditions(vm.conditions.filter((one) => one.id !== id)) }

  async function openFilters() {
    const [insurances, states, features] = await Promise.all([
      reziRireService.getProviderInsurance({}, true).catch(() => []), accountsService.getStateOptions().catch(() => []),
      dynamicSettingsService.clientFeatures(),
    ])
    const filters: ProviderFilterInputs = {
      insurances, states, choices: {}, filterList: { ...features.provider_search_filters, accepting_new_patients: false },
      radiusChoices: words.RADIUS_CHOICES, locationChoices: Object.values(words.LOCATION_CHOICES), usesService: false,
      isMyProviders: false, clientDistance: words.RADIUS_CHOICES[2]!.id,
    }
    modalService.open<SearchForm>({
      templateUrl: templateUrls.filterProviderModal, controller: 'FilterProviderModalCtrl', size: MODAL_SIZE.SIZE_414,
      windowClass: 'animate-bottom', resolve: { filters, form: vm.form },
    }).result.then((form) => { vm.form = form }, () => {})
  }

  // Clients without the checker have a page of their own for this.
  dynamicSettingsService.memberDynamicSettings()
    .then(({ symptom_checker_enabled }) => { if (!symptom_checker_enabled) goTo('rezirire_landing', {}) }, () => {})
  return vm
}
export type reziRireCtrl = ReturnType<typeof reziRireCtrl>
