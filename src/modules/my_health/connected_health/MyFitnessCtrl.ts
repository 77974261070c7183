import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { appleHealth } from './appleHealth'
import { wellnessCards } from './wellnessCards'
import type { WellnessCard } from './wellnessCards'
import { hasReadings, summaryOf, WELLNESS_KINDS } from './wellnessKinds'

const { templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

declare module '@/core/orvia' {
  interface AppEvents { sourcesChanged: [] }
}

/** What the member's devices measure: today's values, one kind with its graph, or all readings of it. */
export function MyFitnessCtrl(services: Services, { params }: ScreenInputs) {
  const { $featureFlags, commonUtils, modalService, myHealthService, userInteractionService } = services
  const newest = latest()
  const screen = router.globals.current.name!
  const wayBack = commonUtils.decodeParams(params.params)
  const mayRead = !!Orvia.rootScope.kinfoldSectionPermissions?.myFitness.read
  const mayAdd = mayChange('myFitness')
  const hasOnlyDevices = !!$featureFlags.fetchedFeatureFlags.useFHIRHealthData
  const recordsOf = wayBack.activeView as string | undefined

  const apple = appleHealth(services, {
    connectDevice: dodirUPIConnect, refreshConnectedSources, reloadData: () => void vm.overview?.load(),
  })
  const vm = reactive({
    params, mayRead, mayAdd, hasOnlyDevices,
    activeView: recordsOf ?? String(params.view ?? ''),
    mode: recordsOf === undefined ? 'list' : 'records' as 'list' | 'detail' | 'records',
    /** On the phone the sources have the page to themselves. */
    isSourceList: screen === 'sources',
    hasWayBack: !!wayBack.back,
    overview: mayRead && recordsOf === undefined
      ? loading(() => myHealthService.getHealthDetails({ timezone_offset: moment().format('Z') })) : undefined,
    errorMessage: undefined as string | Markup | undefined,
    isMarking: false,
    apple: apple.state,
    title: computed((): string => {
      const kind = WELLNESS_KINDS[vm.activeView]
      if (vm.mode === 'detail') return translate(kind!.title)
      if (vm.mode === 'records') return kind ? translate('[[title]] Records', { title: translate(kind.title) }) : translate('Records')
      return translate(vm.isSourceList ? 'Connected Sources' : 'Connected Health')
    }),
    cards: computed((): WellnessCard[] => wellnessCards(vm.overview?.data?.data ?? {}, mayAdd)),
    /** In place of the cards, while there is nothing on them. */
    offersAppleHealth: computed((): boolean => {
      const { appleDataEligible, isAppleDevice, isUserSyncing } = apple.state
      return isAppleDevice && (appleDataEligible || !isUserSyncing)
    }),
    hasPortal: !!THEME_CONSTANTS.SSO_URLS?.MEDICATIONS,
    connectApple: apple.connectApple, openAppleModalIfEligible: apple.openAppleModalIfEligible,
    dodirUPIConnect, markNoConnectedSource, goToAddConnectedDevice, activePageDetail, addDataPoint, healthData, sourceList,
    openNewHealthFunctionModal, goBack,
  })

  const open = <Result = void>(template: keyof typeof templateUrls, controller: string, resolve = {}) =>
    modalService.open<Result>({ templateUrl: templateUrls[template], controller, size: 'SIZE_414', windowClass: 'animate-bottom', resolve })
  const reload = () => router.stateService.reload()

  // Sources

  function refreshConnectedSources() {
    newest(services.dodirUPIService.getDodirUPISources()).then(reload, () => {})
  }
  function dodirUPIConnect() {
    newest(connectSource()).then(reload, () => {})
  }
  function sourceList(isShown = false) {
    vm.isSourceList = isShown
    scrollTo({ top: 0 })
  }
  async function markNoConnectedSource() {
    vm.errorMessage = undefined
    vm.isMarking = true
    try {
      await myHealthService.markNoConnectedSources()
      vm.overview!.data!.has_no_connected_source = true
    } catch {
      vm.errorMessage = `${translate('An error occurred while marking you have no sources.')} ${translate('Please refresh. If problem persists, contact administrator.')}`
    }
    vm.isMarking = false
  }
  function goToAddConnectedDevice() { open('addConnectedDevice', 'AddConnectedDeviceCtrl') }
  function healthData() { open('healthDataModal', 'HealthDataModalCtrl', { params }) }

  function openNewHealthFunctionModal() {
    const dialog = openInfoModal({
      heading: translate('New Health Function'),
      paragraphs: [
        translate('Let’s track a new health function'),
        translate('How would you like to input the data for your new health function?'),
      ],
      buttons: [
        { text: translate('Connect a device'), onClick: apple.openAppleModalIfEligible },
        { text: translate('Device not listed'), class: 'orvia-btns__secondary', onClick: goToAddConnectedDevice },
        ...hasOnlyDevices ? [] : [
          { text: translate('Manually enter data'), class: 'orvia-btns__secondary', onClick: addDataManually },
        ],
      ],
      actionButton: () => dialog.close(),
    })
  }
  async function addDataManually() {
    const connectedWellnessDataIds = Object.values(vm.overview?.data?.data ?? {}).map((summary) => summary!.wellness_type)
    const result = await open<string | boolean | void>('wellnessDevices', 'WellnessDevicesCtrl', { connectedWellnessDataIds })
      .result.catch(() => undefined)
    if (typeof result === 'string') vm.errorMessage = result
    else if (result) void reload()
  }

  // One kind

  const isOpen = (view: string) => {
    const summary = summaryOf(view, vm.overview?.data?.data)
    return !mayAdd || hasOnlyDevices || !!summary && hasReadings(view, summary)
  }
  function activePageDetail(view: string) {
    if (isOpen(view)) return void commonUtils.goToState('my_fitness_detail', { view }, 'my_fitness', params)
    void addDataPoint(view)
  }

  async function addDataPoint(view: string) {
    const isSaved = await open('addDataPointModal', 'AddDataPointModalCtrl', { activeView: view }).result.then(() => true, () => false)
    if (!isSaved) return
    // From a page of this kind the way back stays what it was.
    const { params: before } = (recordsOf === undefined ? params : wayBack.params) ?? {}
    void commonUtils.goToState('my_fitness_detail', { view, ...screen === 'my_fitness_detail' && { params: before } }, 'my_fitness',
      params, undefined, true, false, { inherit: false })
  }

  function goBack() {
    if (vm.isSourceList && (screen !== 'sources' || !wayBack.back)) return sourceList()
    void commonUtils.goBackToState(params.params, vm.mode === 'list' ? 'dashboard' : 'my_fitness')
  }

  function showDetail(view: string) {
    if (!WELLNESS_KINDS[view]) return void leadOn('dashboard')
    // A kind that isn't in the summary is new; its page says how to begin.
    if (view === 'fitness' || !summaryOf(view, vm.overview!.data!.data) || isOpen(view)) vm.mode = 'detail'
    else void addDataPoint(view)
  }

  function introduce() {
    return userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_CONNECTED_HEALTH_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'ConnectedHealthExplainerModalCtrl', size: 'SIZE_414',
      windowClass: 'animate-bottom', resolve: { connectDevice: dodirUPIConnect },
    })
  }
  watch(() => !!vm.overview?.data, () => {
    if (vm.activeView) showDetail(vm.activeView)
    // A dialog that the member came for has the screen to itself; the introduction waits for the next visit.
    const asksForDialog = [params.isAddHealthData, params.isOpenAddDataPointModal, params.isShowAllDataModal].some((asked) => String(asked) === 'true')
    if (!asksForDialog && !modalService.stack.length) void introduce()
  }, { once: true })

  watch(() => vm.title, (title) => { Orvia.rootScope.pageTitle = title }, { immediate: true })
  Orvia.listen('sourcesChanged', () => {
    void vm.overview?.load()
    void apple.checkAppleHealthEligibility()
    apple.appleHealthDataLoadWaiting()
  })
  if (mayRead && screen === 'my_fitness' && String(params.isAddHealthData) === 'true') healthData()
  void apple.checkAppleHealthEligibility()
  apple.appleHealthDataLoadWaiting()
  return vm
}
export type MyFitnessCtrl = ReturnType<typeof MyFitnessCtrl>
