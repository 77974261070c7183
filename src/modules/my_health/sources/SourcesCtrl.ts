/*
 * Runs the screen of connected devices and apps: listing, connecting, inspecting and removing
 * them. A removal starts with a choice in a dialog. It then goes straight to the service, or first
 * through the aggregator's page if a connection there has to end. Changes are announced with the
 * 'sourcesChanged' broadcast, which this controller also hears and answers by loading its list
 * again. Progress and failures are held in `connecting`, `deleting` and `disconnecting`, which the
 * screen reads from the view model.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { sending, whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { connectingSource, connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import { saidHere } from '@/shared/commonUtils/errors/expectedStatuses'
import { isLossTold } from '../connected_health/dodirUPIService'
import type { HealthDataSource } from '../connected_health/wellness'

const {
  APPLE_DEVICE_NAME, HAPI_DEVICE_TYPE, HAPI_REMOVE_SOURCE_MIXPANEL_TEXT, removeConnectedSourceChoices: CHOICES, source: ORIGIN,
  templateUrls,
} = OV_CONSTANTS
/**
 * Keyed by the choice made in the dialog. The texts are translated only when they are used.
 */
const REMOVED = {
  [CHOICES.DELETE_CONNECTION_AND_ALL_DATA]: 'This device and data has been removed successfully. You’ll see the changes in your account shortly.',
  [CHOICES.DELETE_CONNECTION_BUT_KEEP_DATA]: 'This device has been removed successfully. You’ll see the changes in your account shortly.',
  [CHOICES.KEEP_CONNECTION_BUT_REMOVE_DATA]: 'Data has been removed successfully. You’ll see the changes in your account shortly.',
}

/** The member's devices and apps. */
export function SourcesCtrl(services: Services) {
  const { commonUtils, dodirUPIService, mixPanelService, modalService, nativeStorageService } = services

  const notDeleted = () => translate('An error occurred while deleting historical information. Please try again.')

  const vm = reactive({
    mayChange: mayChange('myFitness'),
    sources: loading(async () => {
      const sources = await dodirUPIService.getDodirUPISources()
      // The broadcast makes this controller load again, so `noteSourceCount` has to be falsy for a
      // count that it already knows, or loading would never end. `tellChanged` is declared further
      // down, which works because this line runs only after the await.
      if (dodirUPIService.noteSourceCount(sources)) tellChanged()
      return sources
    }),
    connecting: connectingSource(),
    // Overload and network failures show here, too, with "Try Again": disconnected devices leave the list.
    deleting: sending(notDeleted, { outcomes: saidHere(notDeleted) }),
    disconnecting: sending(() => translate('This device could not be disconnected. Please try again.')),
    // Whether a removal of this source is under way. It is matched by the id that the removals
    // pass as `about`.
    removes: (id: number) => vm.deleting.sends(id) || vm.disconnecting.sends(id),
    sourcesDodirUPIConnect, openSourceDetail, dynosenseLogin,
    deleteSource: (source: HealthDataSource) => void chooseRemoval(source),
  })
  /** Reloads the sources and their readings. */
  const tellChanged = () => Orvia.broadcast('sourcesChanged')

  function sourcesDodirUPIConnect() { void vm.connecting.send(connectSource, tellChanged) }

  // Removing

  async function chooseRemoval(source: HealthDataSource) {
    const isAtAggregator = source.source.source === ORIGIN.HUMAN_API
    // Closing the dialog rejects its result, which becomes undefined here. The function then
    // returns false, and `openSourceDetail` takes that as a removal given up.
    const choice = await modalService.open<number>({
      templateUrl: templateUrls.apple_health_remove_modal, size: 400, resolve: { name: source.source.name, isOnOtherPage: isAtAggregator },
    }).result.catch(() => undefined)
    if (!choice) return false
    // Removing data alone leaves the connection untouched, so it needs no visit to the aggregator
    // even for its sources.
    if (isAtAggregator && choice !== CHOICES.KEEP_CONNECTION_BUT_REMOVE_DATA) {
      void removeAtAggregator(source, choice === CHOICES.DELETE_CONNECTION_AND_ALL_DATA)
    } else void remove(source, choice)
    // True means that a removal has begun, not that it has succeeded.
    return true
  }

  // Turns the choice into two flags. Deleting everything sets both, keeping the data sets only
  // `remove_connection`, and keeping the connection sets only `remove_data`. Whatever deletes data
  // runs through `deleting`, so `disconnecting` is left for the choice that keeps it.
  function remove({ id, source }: HealthDataSource, choice: number) {
    const remove_data = choice !== CHOICES.DELETE_CONNECTION_BUT_KEEP_DATA
    const remove_connection = choice !== CHOICES.KEEP_CONNECTION_BUT_REMOVE_DATA
    // Only the app on the phone uploads this source's data, and the upload has to end only if the
    // connection does.
    const endsUpload = remove_connection && source.name === APPLE_DEVICE_NAME && services.deviceService.isMobileApp
    return (remove_data ? vm.deleting : vm.disconnecting).send(async () => {
      // An upload that goes on would bring back what is removed.
      if (endsUpload) services.iOSHealthService.stopSync()
      await dodirUPIService.deleteSourceData(id, { remove_data, remove_connection })
      // Otherwise the phone would go on uploading.
      if (endsUpload) await nativeStorageService.removeAppleHealthPermissionUser()
    }, async () => {
      // Dismissing the message must not prevent the reload, hence the empty catch.
      await commonUtils.openSimpleTextModal('', translate(REMOVED[choice]!), translate('Ok')).result.catch(() => {})
      tellChanged()
    }, { about: id, success: translate(REMOVED[choice]!), ...remove_connection && { found: () => findGone(id) } })
  }
  // Finds out whether a removal without an answer has worked: true if the id is in none of the
  // three lists, otherwise undefined. A list that is missing counts as empty. `remove` uses this
  // only when the connection was to end, since a source that stays connected remains listed
  // whether or not its data is gone.
  async function findGone(id: number) {
    const { alternative_sources, connected_sources, dynosense_sources } = await dodirUPIService.getDodirUPISources()
    return ![connected_sources, dynosense_sources, alternative_sources].some((list) => list?.some((one) => one.id === id)) || undefined
  }

  /** Opens the aggregator's page, which alone ends its connections, then deletes the data if the member wants it. */
  function removeAtAggregator({ id }: HealthDataSource, withData: boolean) {
    /** Whether `connecting` has ended. A deletion that is tried again later has to reload the sources itself. */
    let hasEnded = false
    // The steps depend on their order: the aggregator's page, the deletion, the news of other lost
    // sources, then one broadcast. A deletion that succeeds on the first try finds `hasEnded`
    // false and leaves the broadcast to the end. One repeated later finds it true and broadcasts
    // itself.
    return vm.connecting.send(async () => {
      let { sources } = await connectSource()
      const gone = () => sources?.recently_disconnected_sources ?? []
      if (withData) {
        await vm.deleting.send(async () => {
          // Only the list of sources shows whether the member has disconnected this one on the aggregator's page.
          sources ??= await dodirUPIService.getDodirUPISources()
          // If the member came back without disconnecting this source, nothing is deleted.
          if (gone().some((one) => one.id === id)) await dodirUPIService.deleteSourceData(id, { remove_data: true, remove_connection: true })
        }, () => { if (hasEnded) tellChanged() }, { about: id })
      }
      // The source being removed is left out, as the member has already decided about its data.
      return gone().filter((one) => one.id !== id)
    }, async (others) => {
      await announceDisconnected(others)
      hasEnded = true
      tellChanged()
    })
  }
  /** Tells members once of disconnected sources, and asks what becomes of their data. */
  async function announceDisconnected(disconnectedSources: HealthDataSource[]) {
    if (isLossTold.get() || !disconnectedSources.length) return
    // Noted before the dialog opens, so that a second call in the meantime doesn't open another
    // one.
    isLossTold.set(true)
    for (const _ of disconnectedSources) mixPanelService.trackEvent(HAPI_REMOVE_SOURCE_MIXPANEL_TEXT, { type: HAPI_DEVICE_TYPE[1] })
    await modalService.open({
      templateUrl: templateUrls.removeSourcesModal, controller: 'RemoveSourceModalCtrl', backdrop: 'static',
      resolve: { disconnectedSources },
    }).result.catch(() => {})
  }

  // One source

  async function openSourceDetail(source: HealthDataSource, mayRemove = true) {
    // Resolves with a truthy value if the member wants to remove the source. Closing the details
    // counts as false and ends here.
    const wantsRemoval = await modalService.open({
      templateUrl: templateUrls.wellnessSourceDetailModal, controller: 'WellnessSourceDetailModalCtrl', resolve: { source, mayRemove },
    }).result.catch(() => false)
    // If another page has closed the question about the removal, don't reopen the details.
    if (wantsRemoval && !await chooseRemoval(source) && !router.globals.transition) void openSourceDetail(source)
  }
  function dynosenseLogin() {
    // Only a login that succeeds is announced. Closing the dialog changes nothing.
    modalService.open({
      templateUrl: templateUrls.dynosenseLogin, controller: 'dynosenseLoginCtrl',
    }).result.then(tellChanged, () => {})
  }

  Orvia.listen('sourcesChanged', () => {
    // An earlier failure to connect no longer applies once the sources have changed.
    vm.connecting.failure = undefined
    void vm.sources.load()
  })
  whenSent(() => vm.sources.load())
  return vm
}
export type SourcesCtrl = ReturnType<typeof SourcesCtrl>
