import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import { connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import type { ConnectedSources } from '../connected_health/dodirUPIService'
import type { HealthDataSource } from '../connected_health/wellness'

const {
  API_ERROR_WITH_EMAIL, APPLE_DEVICE_NAME, HAPI_DEVICE_TYPE, HAPI_REMOVE_SOURCE_MIXPANEL_TEXT,
  removeConnectedSourceChoices: CHOICES, source: ORIGIN, templateUrls,
} = OV_CONSTANTS
const NOTICE_KEY = 'showRecentlyDisconnectedModal'

/** The member's devices and apps. */
export function SourcesCtrl(services: Services) {
  const { commonUtils, dodirUPIService, mixPanelService, modalService, nativeStorageService } = services
  const newest = latest()
  const mayRead = !!Orvia.rootScope.kinfoldSectionPermissions?.myFitness.read

  const vm = reactive({
    mayChange: mayChange('myFitness'),
    sources: undefined as ConnectedSources | undefined,
    isLoading: false,
    error: undefined as string | undefined,
    load, sourcesDodirUPIConnect, openSourceDetail, dynosenseLogin,
    deleteSource: (source: HealthDataSource) => void chooseRemoval(source),
  })
  const reload = () => void router.stateService.reload()

  async function load() {
    if (!mayRead) return
    vm.isLoading = true
    vm.error = undefined
    try {
      show(await newest(dodirUPIService.getDodirUPISources()))
    } catch {
      vm.error = translate('An error occurred while fetching sources.') + translate(API_ERROR_WITH_EMAIL)
    }
    vm.isLoading = false
  }
  function show(sources: ConnectedSources, hasChanged = dodirUPIService.noteSourceCount(sources)) {
    vm.sources = sources
    if (hasChanged) reload()
  }

  /** Opens the page on which devices are connected and disconnected. */
  async function askAggregator() {
    vm.isLoading = true
    vm.error = undefined
    try {
      return await newest(connectSource())
    } catch {
      vm.error = translate('An error occurred while loading data.') + translate(API_ERROR_WITH_EMAIL)
    } finally {
      vm.isLoading = false
    }
  }
  async function sourcesDodirUPIConnect() {
    const answer = await askAggregator()
    if (answer) show(answer.sources, answer.hasChanged)
  }

  // Removing

  async function chooseRemoval(source: HealthDataSource) {
    const choice = await modalService.open<number>({
      templateUrl: templateUrls.apple_health_remove_modal, size: 400, windowClass: 'animate-bottom',
      resolve: { name: source.source.name, isOnOtherPage: source.source.source === ORIGIN.HUMAN_API },
    }).result.catch(() => undefined)
    if (!choice) return false
    if (source.source.source === ORIGIN.HUMAN_API && choice !== CHOICES.KEEP_CONNECTION_BUT_REMOVE_DATA) {
      void removeAtAggregator(source, choice === CHOICES.DELETE_CONNECTION_AND_ALL_DATA)
    } else void remove(source, choice)
    return true
  }

  const REMOVED = {
    [CHOICES.DELETE_CONNECTION_AND_ALL_DATA]: 'This device and data has been removed successfully. You’ll see the changes in your account shortly.',
    [CHOICES.DELETE_CONNECTION_BUT_KEEP_DATA]: 'This device has been removed successfully. You’ll see the changes in your account shortly.',
    [CHOICES.KEEP_CONNECTION_BUT_REMOVE_DATA]: 'Data has been removed successfully. You’ll see the changes in your account shortly.',
  }
  async function remove({ id, source }: HealthDataSource, choice: number) {
    const remove_connection = choice !== CHOICES.KEEP_CONNECTION_BUT_REMOVE_DATA
    vm.isLoading = true
    try {
      await newest(dodirUPIService.deleteSourceData(id, {
        remove_data: choice !== CHOICES.DELETE_CONNECTION_BUT_KEEP_DATA, remove_connection,
      }))
      // Nothing else ends what the phone uploads.
      if (remove_connection && source.name === APPLE_DEVICE_NAME && services.deviceService.isMobileApp) {
        await nativeStorageService.removeAppleHealthPermissionUser()
      }
      await commonUtils.openSimpleTextModal('', translate(REMOVED[choice]!), translate('Ok')).result.catch(() => {})
      reload()
    } catch {
      // The list shows that the device is still there.
    }
    vm.isLoading = false
  }

  /** Only the aggregator's own page ends its connections. What the member wanted is completed afterwards. */
  async function removeAtAggregator({ id }: HealthDataSource, withData: boolean) {
    const answer = await askAggregator()
    if (!answer) return
    const { recently_disconnected_sources: gone = [] } = answer.sources
    let isDone = gone.some((one) => one.id === id)
    if (isDone && withData) {
      isDone = await dodirUPIService.deleteSourceData(id, { remove_data: true, remove_connection: true }).then(() => true, () => {
        vm.error = translate('An error occurred while deleting historical information. Please try again.')
        return false
      })
    }
    await announceDisconnected(isDone ? gone.filter((one) => one.id !== id) : gone)
    show(answer.sources, answer.hasChanged)
  }
  /** Members hear once of sources that are lost, and what may become of their data. */
  async function announceDisconnected(disconnectedSources: HealthDataSource[]) {
    if (localStorage.getItem(NOTICE_KEY) === 'true' || !disconnectedSources.length) return
    localStorage.setItem(NOTICE_KEY, 'true')
    for (const _ of disconnectedSources) mixPanelService.trackEvent(HAPI_REMOVE_SOURCE_MIXPANEL_TEXT, { type: HAPI_DEVICE_TYPE[1] })
    await modalService.open({
      templateUrl: templateUrls.removeSourcesModal, controller: 'RemoveSourceModalCtrl', size: 'SIZE_414', backdrop: 'static',
      windowClass: 'animate-bottom', resolve: { disconnectedSources },
    }).result.catch(() => {})
  }

  // One source

  async function openSourceDetail(source: HealthDataSource) {
    const wantsRemoval = await modalService.open<boolean>({
      templateUrl: templateUrls.wellnessSourceDetailModal, controller: 'WellnessSourceDetailModalCtrl', size: 'SIZE_414',
      windowClass: 'animate-bottom', resolve: { source },
    }).result.catch(() => false)
    if (wantsRemoval && !await chooseRemoval(source)) void openSourceDetail(source)
  }
  function dynosenseLogin() {
    modalService.open({
      templateUrl: templateUrls.dynosenseLogin, controller: 'dynosenseLoginCtrl', size: 'SIZE_414', windowClass: 'animate-bottom',
    }).result.then(reload, () => {})
  }

  Orvia.listen('sourcesChanged', () => void load())
  void load()
  return vm
}
export type SourcesCtrl = ReturnType<typeof SourcesCtrl>
