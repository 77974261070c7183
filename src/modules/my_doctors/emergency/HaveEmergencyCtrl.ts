/*
 * Supplies the emergency help page with its title, the number to call, map searches for nearby
 * care and the way back, and tracks what the member clicks.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { openAddress } from '@/core/native/openAddress'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { readWayBack } from '@/core/wayBack'

const {
  APIUrls: { externalEndPoints }, EMERGENCY_DIAL_MIXPANEL_TEXT, EMERGENCY_HELP_NUM, EMERGENCY_HOSPITAL_MIXPANEL_TEXT,
  EMERGENCY_URGENT_CARE_MIXPANEL_TEXT,
} = OV_CONSTANTS

export function HaveEmergencyCtrl({ commonUtils, mixPanelService }: Services) {
  // Returns a handler, so nothing is tracked or opened until the click. The term is encoded
  // because it contains a space: `urgent care` becomes `urgent%20care`.
  const search = (event: string, term: string) => () => {
    mixPanelService.trackEvent(event)
    openAddress(externalEndPoints.google_maps + encodeURIComponent(term), '_system')
  }
  return {
    title: commonUtils.getTranslatedTitle('have_emergency'),
    isBack: !!readWayBack().back,
    emergencyHelpNum: EMERGENCY_HELP_NUM,
    findHospital: search(EMERGENCY_HOSPITAL_MIXPANEL_TEXT, 'emergency room'),
    findUrgentCare: search(EMERGENCY_URGENT_CARE_MIXPANEL_TEXT, 'urgent care'),
    // Tracks the click and nothing more; it doesn't place the call.
    dialed: () => mixPanelService.trackEvent(EMERGENCY_DIAL_MIXPANEL_TEXT),
    goBack: () => {
      mixPanelService.trackEvent('Providers - Get Emergency Help - Clicked Back')
      void leadBack('dashboard')
    },
  }
}
export type HaveEmergencyCtrl = ReturnType<typeof HaveEmergencyCtrl>
