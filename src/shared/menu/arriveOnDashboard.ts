import { isVelmont } from '@/core/edition'
import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { MenuCtrl } from './MenuCtrl'

/** What the dashboard has to tell members, one dialog after the other. */
export interface DialogChain { onLoadComplete?(isFirstVisit?: boolean): void }

/** Token of the session whose member has been here. */
let welcomed: unknown

/** Velmont's new members are offered an appointment for their vaccination. */
async function offerVaccination() {
  const { commonUtils, dynamicSettingsService, onboardingService } = Orvia.services
  commonUtils.updateMixpanelText('Onboarding')
  const { vaccine_appointment_flow } = await dynamicSettingsService.clientFeatures()
  const { params } = router.globals
  if (vaccine_appointment_flow?.disabled || !params.registrationComplete) return

  const state = await onboardingService.showVaccinationModal().catch(() => undefined)
  // Who comes back has answered. No change of screen: the member may be on the way to another one.
  removeAddressKeys(['registrationComplete'])
  delete params.registrationComplete
  if (state) void openPage(state)
}

export function arriveOnDashboard(chain: DialogChain, menu: MenuCtrl) {
  const token = Orvia.services.appStorage.get('auth_token')
  chain.onLoadComplete?.(token !== welcomed)
  welcomed = token
  const isNew = !!router.globals.params.registrationComplete
  // The chain has just dropped the settings from before the registration.
  if (isNew) void menu.init()
  if (!isVelmont()) Orvia.services.onboardingService.showExploreMainMenuModal()
  else if (isNew) void offerVaccination()
}
