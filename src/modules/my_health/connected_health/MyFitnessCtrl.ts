import { computed, reactive, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { lookFirst } from '@/core/sending/overNewest'
import { sending, whenSent } from '@/core/sending/sending'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { readWayBack } from '@/core/wayBack'
import { connectingSource, connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { introduction } from '../introduction'
import { appleHealth } from './appleHealth'
import type { WellnessOverview } from './wellness'
import { wellnessCards } from './wellnessCards'
import type { WellnessCard } from './wellnessCards'
import { hasReadings, summaryOf, WELLNESS_KINDS } from './wellnessKinds'

const { templateUrls, USER_INTERACTIONS } = OV_CONSTANTS
const LINKED_DIALOGS = ['isAddHealthData', 'isOpenAddDataPointModal', 'isShowAllDataModal']

declare module '@/core/orvia' {
  interface AppEvents { sourcesChanged: [] }
}
declare module '@/core/wayBack' {
  interface BackParams {
    /** Kind of data whose readings are listed, in place of its graph. */
    activeView?: string
  }
}

/** What the member's devices measure: today's values, or the readings of one kind. */
export function MyFitnessCtrl(services: Services, { params }: ScreenInputs) {
  const { $featureFlags, modalService, myHealthService } = services
  const screen = router.globals.current.name!
  const wayBack = readWayBack()
  const mayRead = !!Orvia.rootScope.kinfoldSectionPermissions?.myFitness.read
  const mayAdd = mayChange('myFitness')
  const recordsOf = wayBack.activeView
  const activeView = recordsOf ?? String(params.view ?? '')
  // Today's values decide whether a kind has a page, so its page can't open before they are there.
  const startMode = recordsOf !== undefined ? 'records' : mayRead && WELLNESS_KINDS[activeView] ? 'opening' : 'list'

  const apple = appleHealth(services, { connectDevice: dodirUPIConnect, refreshConnectedSources })
  const vm = reactive({
    params, mayRead, mayAdd,
    /** A getter: if a link opens the page, the flags may arrive later. */
    get hasOnlyDevices() { return !!$featureFlags.fetchedFeatureFlags.useFHIRHealthData },
    activeView,
    mode: startMode as 'list' | 'opening' | 'detail' | 'records',
    /** Whether the phone shows only the sources. */
    isSourceList: screen === 'sources',
    hasWayBack: !!wayBack.back,
    overview: mayRead && recordsOf === undefined ? loading(readOverview) : undefined,
    connecting: connectingSource(),
    marking: sending(() =>
      `${translate('An error occurred while marking you have no sources.')} ${translate('Please refresh. If problem persists, contact administrator.')}`,
    { mayRepeat: true }),
    apple: apple.state,
    title: computed((): string => {
      const kind = WELLNESS_KINDS[vm.activeView]
      if (vm.mode === 'list') return translate(vm.isSourceList ? 'Connected Sources' : 'Connected Health')
      if (vm.mode !== 'records') return translate(kind!.title)
      return kind ? translate('[[title]] Records', { title: translate(kind.title) }) : translate('Records')
    }),
    cards: computed((): WellnessCard[] => wellnessCards(vm.overview?.data?.data ?? {}, mayAdd)),
    /** Whether to offer Apple Health in place of empty cards. */
    offersAppleHealth: computed((): boolean => {
      const { appleDataEligible, isAppleDevice, isUserSyncing } = apple.state
      return isAppleDevice && (appleDataEligible || !isUserSyncing)
    }),
    hasPortal: !!THEME_CONSTANTS.SSO_URLS?.MEDICATIONS,
    connectApple: apple.connectApple, openAppleModalIfEligible: apple.openAppleModalIfEligible,
    dodirUPIConnect, markNoConnectedSource, goToAddConnectedDevice, activePageDetail, addDataPoint, healthData, sourceList,
    openNewHealthFunctionModal, goBack, forgetLink,
  })

  async function readOverview(): Promise<Partial<WellnessOverview>> {
    return await myHealthService.getHealthDetails({ timezone_offset: moment().format('Z') }) ?? {}
  }

  // Links may open a dialog with the page.

  function isAskedFor(dialog: string) { return String(params[dialog]) === 'true' }
  /** Clears the link's parameters, so that "Back" doesn't reopen its dialog. */
  function forgetLink() {
    if (router.globals.current.name !== screen || !LINKED_DIALOGS.some(isAskedFor)) return
    void noteInAddress(Object.fromEntries(LINKED_DIALOGS.map((dialog) => [dialog, undefined])))
  }

  // Sources

  /** Makes all parts of the page reload the sources. */
  function refreshConnectedSources() { Orvia.broadcast('sourcesChanged') }
  function dodirUPIConnect() { void vm.connecting.send(connectSource, refreshConnectedSources) }
  function sourceList(isShown = false) {
    vm.isSourceList = isShown
    scrollTo({ top: 0 })
  }
  /** Saves that the member has no device. If one was connected elsewhere meanwhile, reloads the sources instead. */
  function markNoConnectedSource() {
    void vm.marking.send(async () => {
      const { source_count } = await lookFirst(readOverview)
      if (!source_count) await myHealthService.markNoConnectedSources()
      return !source_count
    }, (hasNone) => {
      if (hasNone) vm.overview!.data!.has_no_connected_source = true
      else refreshConnectedSources()
    })
  }
  function goToAddConnectedDevice() {
    modalService.open({ templateUrl: templateUrls.addConnectedDevice, controller: 'AddConnectedDeviceCtrl' })
  }
  function healthData() {
    modalService.open({ templateUrl: templateUrls.healthDataModal, controller: 'HealthDataModalCtrl' }).result.catch(forgetLink)
  }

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
        ...vm.hasOnlyDevices ? [] : [
          { text: translate('Manually enter data'), class: 'orvia-btns__secondary', onClick: addDataManually },
        ],
      ],
      actionButton: () => dialog.close(),
    })
  }
  async function addDataManually() {
    const connectedWellnessDataIds = Object.values(vm.overview?.data?.data ?? {}).flatMap((summary) => summary?.wellness_type ?? [])
    const hasChanged = await modalService.open({
      templateUrl: templateUrls.wellnessDevices, controller: 'WellnessDevicesCtrl', resolve: { connectedWellnessDataIds },
    }).result.catch(() => undefined)
    if (hasChanged) void vm.overview!.load()
  }

  // One kind

  const isOpen = (view: string) => {
    const summary = summaryOf(view, vm.overview?.data?.data)
    return !mayAdd || vm.hasOnlyDevices || !!summary && hasReadings(view, summary)
  }
  /** "Back" leads from the kind's page to the cards, even if it was opened from `sources`. */
  function openKind(view: string) {
    void openPage('my_fitness_detail', { view }, { wayBack: { back: 'my_fitness', params: router.globals.params } })
  }
  function activePageDetail(view: string) {
    if (isOpen(view)) return openKind(view)
    void addDataPoint(view)
  }

  async function addDataPoint(view: string) {
    const isSaved = await modalService.open({
      templateUrl: templateUrls.addDataPointModal, controller: 'AddDataPointModalCtrl', resolve: { activeView: view },
    }).result.then(() => true, () => false)
    if (!isSaved) {
      // After a lost answer, the cards show whether the reading was saved.
      void vm.overview?.load()
      return forgetLink()
    }
    if (screen !== 'my_fitness_detail') return openKind(view)
    // If a page of this kind is open already, "Back" keeps leading where it did.
    const { params: before } = (recordsOf === undefined ? params : wayBack.params) ?? {}
    void leaveFor('my_fitness_detail', { view, params: before }, { reload: true, replace: recordsOf === undefined })
  }

  function goBack() {
    if (mayRead && vm.isSourceList && (screen !== 'sources' || !wayBack.back)) return sourceList()
    void leadBack(vm.mode === 'list' ? 'dashboard' : 'my_fitness')
  }
  backBySteps(() => !vm.isSourceList || screen === 'sources', sourceList)

  function showDetail(view: string) {
    if (!WELLNESS_KINDS[view]) return void leadOn('dashboard')
    // A kind that isn't in the summary is new, so open its page, which says how to begin.
    const hasPage = view === 'fitness' || !summaryOf(view, vm.overview!.data!.data) || isOpen(view)
    vm.mode = hasPage ? 'detail' : 'list'
    if (!hasPage) void addDataPoint(view)
  }

  const introduce = introduction()
  watch(() => !!vm.overview?.data, () => {
    if (vm.activeView) showDetail(vm.activeView)
    // If a dialog opens with the page, the introduction waits for the next visit.
    if (LINKED_DIALOGS.some(isAskedFor) || modalService.stack.length) return
    void introduce(USER_INTERACTIONS.SHOW_CONNECTED_HEALTH_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'ConnectedHealthExplainerModalCtrl',
      resolve: { connectDevice: dodirUPIConnect },
    })
  }, { once: true })

  titlePage(() => vm.title)
  if (recordsOf && WELLNESS_KINDS[recordsOf]) Orvia.rootScope.headerTitle = translate(WELLNESS_KINDS[recordsOf].title)
  whenSent(() => vm.overview?.load())
  Orvia.listen('sourcesChanged', () => {
    vm.connecting.failure = undefined
    void vm.overview?.load()
    void apple.checkAppleHealthEligibility()
    apple.appleHealthDataLoadWaiting()
  })
  if (mayRead && screen === 'my_fitness' && isAskedFor('isAddHealthData')) healthData()
  void apple.checkAppleHealthEligibility()
  apple.appleHealthDataLoadWaiting()
  return vm
}
export type MyFitnessCtrl = ReturnType<typeof MyFitnessCtrl>
