import { OV_CONSTANTS } from '../../constants'
import { Orvia } from '../../orvia'
import type { Device, NativeShell } from '../bridge'
import '../inAppBrowserService'
import '../nativeStorageService'
import '../pushNotificationService'
import { pressBack } from './backButton'
import { watchKeyboard } from './keyboard'
import { openWhatNotificationNames } from './notificationLaunch'
import { checkSession } from './resume'

function platformFlags({ platform, model }: Device) {
  const flags = {
    isAndroid: platform === OV_CONSTANTS.ANDROID_PLATFORM_STRING,
    isIOS: platform === OV_CONSTANTS.IOS_PLATFORM_STRING,
    isBlackberry: platform === OV_CONSTANTS.BLACKBERRY_PLATFORM_STRING,
    isIPad: model.includes('iPad'),
    isIPhone: model.includes('iPhone'),
  }
  return { ...flags, isApplePlatform: flags.isIOS || flags.isIPad || flags.isIPhone }
}

/** If newer code can't be fetched, the app keeps working with the code it has. */
function updateCode({ codeUpdates }: NativeShell) {
  const failed = (error: unknown) => { window.codePushError = error }
  codeUpdates.sync().catch(failed)
  codeUpdates.currentPackage().then((code) => { Orvia.rootScope.codepushVersion = code?.label ?? null }, failed)
}

export async function startPhone(shell: NativeShell) {
  await shell.ready
  const { rootScope, services } = Orvia
  updateCode(shell)
  const { model, platform, version } = shell.device
  Object.assign(rootScope, platformFlags(shell.device))
  services.errorReporting.setTags({ 'device.platform': platform, 'device.model': model, 'device.version': version })
  services.inAppBrowserService.initialize(shell)
  shell.appRating.initialize()

  shell.on('backButton', () => pressBack(shell))
  // If a tap on a notification has opened the app, the notification's page comes first, so check the session a moment later.
  shell.on('resume', () => { setTimeout(checkSession, 50) })
  watchKeyboard(shell)
  openWhatNotificationNames(shell)
  void services.pushNotificationService.initialize(shell)
}

declare module '../../orvia' {
  interface RootScope {
    isAndroid?: boolean
    isIOS?: boolean
    isIPad?: boolean
    isIPhone?: boolean
    isBlackberry?: boolean
    isApplePlatform?: boolean
    /** Label of the newer code that the app has fetched since its release in the store. */
    codepushVersion?: string | null
  }
}
declare global {
  interface Window { codePushError?: unknown }
}
