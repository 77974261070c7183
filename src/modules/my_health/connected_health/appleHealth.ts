/*
 * Leads a phone's owner through granting access to Apple Health, then starts the upload and
 * follows it until it ends. `checkAppleHealthEligibility` must have run before either entry point
 * picks a dialog, since `appleDataEligible` in the shared `state` starts out false. From the
 * dialogs control passes through `requestAppleHealthAccess` to `kickoffAppleData`, which starts
 * both upload and polling. The caller's two callbacks take over when another device is wanted or
 * the sources must be read again.
 */
import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import type { PlainOptions } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { after } from '@/core/timers'

const { HEALTHKIT_PERMISSION_IDS, HISTORICAL_HEALTHKIT_PERMISSION_IDS, templateUrls } = OV_CONSTANTS
const LOOK_AGAIN = 500
const HEADS_UP_STAYS = 1_000

interface Screen {
  /** Connects a device other than Apple Health. */
  connectDevice(): void
  refreshConnectedSources(): void
}

/** Connects Apple Health, step by step. */
export function appleHealth(services: Services, { connectDevice, refreshConnectedSources }: Screen) {
  const { appStorage, deviceService, iOSHealthService, mixPanelService, modalService, nativeStorageService } = services
  const state = reactive({
    /** The phone holds its owner's data, so nobody connects it for somebody else. */
    isAppleDevice: iOSHealthService.isAppleDevice() && !!appStorage.get<UserInfo>('user_info')?.is_original_user,
    /** The phone can still ask for access. */
    appleDataEligible: false,
    isUserSyncing: false,
    syncingAppleData: false,
    initialAppleSync: false,
  })

  const shown = { size: 400, windowClass: 'modal-center-vertical', backdrop: 'static' } as const
  const open = <Result = void>(dialog: PlainOptions) => modalService.open<Result>({ ...shown, ...dialog })

  async function refreshUserSyncing() {
    // Only the outcome of the promise counts: fulfilled means syncing, rejected means not, and the
    // value it resolves to is ignored.
    state.isUserSyncing = await nativeStorageService.isUserSyncing().then(() => true, () => false)
  }
  async function checkAppleHealthEligibility() {
    if (!state.isAppleDevice) return
    const status = await iOSHealthService.permissionStatusAppleHealth()
    // One undetermined permission is enough: with one answered and another still UNDETERMINED this
    // is true. Once none is undetermined, it turns false.
    state.appleDataEligible = Object.values(status).includes(iOSHealthService.permissionValues.UNDETERMINED)
    await refreshUserSyncing()
  }

  /** Polls until the upload has ended, then reloads the sources. */
  function appleHealthDataLoadWaiting() {
    const isRunning = iOSHealthService.getSyncStatusAppleHealth()
    // Must be worked out before the next line overwrites the flag. With the flag true and nothing
    // running, the sources reload; on the next call the flag is already false, so one upload leads
    // to one reload.
    const hasEnded = state.syncingAppleData && !isRunning
    state.syncingAppleData = isRunning
    state.initialAppleSync = isRunning && iOSHealthService.isInitialSync()
    if (hasEnded) refreshConnectedSources()
    if (isRunning) look()
  }
  let stopLooking = () => {}
  let isHere = true
  // Needs an active Vue scope, so call `appleHealth` during setup. `isHere` covers steps that
  // still await a permission when the screen goes: they may reach `look` later, and must not start
  // a new timer then.
  onScopeDispose(() => {
    isHere = false
    stopLooking()
  })
  function look() {
    // Drops a pending look first, so that calls from the screen and from `kickoffAppleData` don't
    // leave two polling loops side by side.
    stopLooking()
    if (isHere) stopLooking = after(LOOK_AGAIN, appleHealthDataLoadWaiting)
  }

  async function kickoffAppleData() {
    await nativeStorageService.updateAppleHealthPermissionUsers(HEALTHKIT_PERMISSION_IDS)
    await nativeStorageService.updateAppleHealthPermissionUsers(HISTORICAL_HEALTHKIT_PERMISSION_IDS)
    // Reached only when both updates have succeeded. The upload isn't awaited, as the polling
    // follows its progress.
    void iOSHealthService.startDataSyncAppleHealth()
    mixPanelService.trackEvent('Apple HealthKit Connected')
    void checkAppleHealthEligibility()
    appleHealthDataLoadWaiting()
  }

  async function requestAppleHealthAccess() {
    // Set before the prompt, so that `appleHealthDataLoadWaiting` takes an upload as under way. If
    // it has already ended by the first look, the sources still reload.
    state.initialAppleSync = state.syncingAppleData = true
    try {
      await iOSHealthService.requestPermissionsAppleHealth()
    } catch {
      state.initialAppleSync = state.syncingAppleData = false
      void checkAppleHealthEligibility()
      return showSettingsSteps()
    }
    await kickoffAppleData()
    // Dismissing gives undefined, like closing without a result, so only a truthy result such as
    // 'connect' goes on to another device.
    const isLeaving = await open<'connect' | void>({ templateUrl: templateUrls.apple_health_wait_modal }).result.catch(() => undefined)
    if (isLeaving) connectDevice()
    else refreshConnectedSources()
  }

  function showSettingsSteps() {
    const bold = { boldStart: markup`<b>`, boldEnd: markup`</b>` }
    const dialog = open({
      templateUrl: templateUrls.apple_health_settings_info_modal, resolve: {
        steps: [
          translateMarkup('Go to [[boldStart]]SETTINGS[[boldEnd]] app on your device', bold),
          translateMarkup('Scroll till you see the [[boldStart]]HEALTH[[boldEnd]] app', bold),
          translateMarkup('Scroll down to [[boldStart]]DATA ACCESS & DEVICES[[boldEnd]]', bold),
          translateMarkup('Click on [[appName]] and [[boldStart]]Turn All Categories On[[boldEnd]]',
            { ...bold, appName: configConstant.PROJECT_NAME || translate('app name') }),
        ],
        openSettings: async () => {
          await (await deviceService.ready).app.openSettings().catch(() => {})
          dialog.close()
        },
      },
    })
  }

  async function openAppleHealthConnectedDialog() {
    const hasEverGivenPermission = await nativeStorageService.isUserSyncing(true).then(() => true, () => false)
    open({ templateUrl: templateUrls.apple_health_already_connected_modal, resolve: { hasEverGivenPermission } })
      .result.then(requestAppleHealthAccess, () => {})
  }

  async function connectApple() {
    await refreshUserSyncing()
    if (!state.appleDataEligible) return openAppleHealthConnectedDialog()
    const dialog = open({
      templateUrl: templateUrls.apple_health_headsup_modal, resolve: {
        confirm: () => {
          void requestAppleHealthAccess()
          // Close the dialog only once the phone's permission prompt covers it.
          setTimeout(() => dialog.close(), HEADS_UP_STAYS)
        },
      },
    })
  }

  /** Connects a new source. On an iPhone this may be Apple Health. */
  async function openAppleModalIfEligible() {
    if (!state.isAppleDevice) return connectDevice()
    await refreshUserSyncing()
    // With no permission left to ask for, a syncing phone goes straight to other devices, while
    // one that isn't syncing gets the dialog from which access can be requested again.
    if (!state.appleDataEligible) return state.isUserSyncing ? connectDevice() : openAppleHealthConnectedDialog()
    const choice = await modalService.open({
      ...shown, templateUrl: templateUrls.apple_health_modal, controller: 'AppleHealthPermissionsModalCtrl',
    }).result.catch(() => undefined)
    if (choice?.connectApple) void connectApple()
    else if (choice?.openDodirUPI) connectDevice()
  }

  return { state, checkAppleHealthEligibility, appleHealthDataLoadWaiting, connectApple, openAppleModalIfEligible }
}
