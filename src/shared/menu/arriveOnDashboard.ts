import { isVelmont } from '@/core/edition'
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
  if (vaccine_appointment_flow?.disabled) return

  const state = await onboardingService.showVaccinationModal().catch(() => undefined)
  if (state) void openPage(state)
  else void router.stateService.go('.', { registrationComplete: null }, { location: 'replace' })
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
