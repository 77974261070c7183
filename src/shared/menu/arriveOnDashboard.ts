import { isVelmont } from '@/core/edition'
import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { MenuCtrl } from './MenuCtrl'

/** Opens the dashboard's dialogs, one after the other. */
export interface DialogChain { onLoadComplete?(isFirstVisit?: boolean): void }

/** `auth_token` of the last session that has seen the dashboard. */
let welcomed: unknown

/** Velmont's new members are offered an appointment for their vaccination. */
async function offerVaccination() {
  const { commonUtils, dynamicSettingsService, onboardingService } = Orvia.services
  commonUtils.updateMixpanelText('Onboarding')
  const { vaccine_appointment_flow } = await dynamicSettingsService.clientFeatures()
  const { params } = router.globals
  if (vaccine_appointment_flow?.disabled || !params.registrationComplete) return

  const state = await onboardingService.showVaccinationModal().catch(() => undefined)
  // Remove the parameter, so that the appointment is offered only once.
  // This opens no page, as the member may be on the way to another one.
  removeAddressKeys(['registrationComplete'])
  delete params.registrationComplete
  if (state) void openPage(state)
}

export function arriveOnDashboard(chain: DialogChain, menu: MenuCtrl) {
  const token = Orvia.services.appStorage.get('auth_token')
  chain.onLoadComplete?.(token !== welcomed)
  welcomed = token
  const isNew = !!router.globals.params.registrationComplete
  // `onLoadComplete` has dropped the settings from before the registration, so the menu reads them anew.
  if (isNew) void menu.init()
  if (!isVelmont()) Orvia.services.onboardingService.showExploreMainMenuModal()
  else if (isNew) void offerVaccination()
}
