import { OV_CONSTANTS } from '../../constants'
import { Orvia } from '../../orvia'
import type { NativeShell } from '../bridge'

const { NAVIGATOR_MIXPANEL_TEXT, REDIRECT_URL_KEY } = OV_CONSTANTS

/** A tap on a notification of the phone itself may have opened the app. */
export function openWhatNotificationNames({ localNotifications }: NativeShell) {
  const { appStorage, mixPanelService } = Orvia.services
  const route = appStorage.get<string>(REDIRECT_URL_KEY)
  if (localNotifications?.launchDetails?.action !== 'click' || !route) return
  setTimeout(() => {
    location.hash = route
    appStorage.remove(REDIRECT_URL_KEY)
    mixPanelService.trackEvent(NAVIGATOR_MIXPANEL_TEXT, {
      type: 'Opened app by Clicking on Destination Reached Notification',
    })
  }, 1_000)
}
