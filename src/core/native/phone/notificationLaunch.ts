import { OV_CONSTANTS } from '../../constants'
import { Orvia } from '../../orvia'
import type { NativeShell } from '../bridge'
import { reminderRoute } from '../pushNotificationService'

/** If a tap on a reminder has launched the app, opens the reminder's page. */
export function openWhatNotificationNames({ localNotifications }: NativeShell) {
  const route = reminderRoute.get()
  if (localNotifications?.launchDetails?.action !== 'click' || !route) return
  setTimeout(() => {
    location.hash = route
    reminderRoute.remove()
    Orvia.services.mixPanelService.trackEvent(OV_CONSTANTS.NAVIGATOR_MIXPANEL_TEXT, {
      type: 'Opened app by Clicking on Destination Reached Notification',
    })
  }, 1_000)
}
