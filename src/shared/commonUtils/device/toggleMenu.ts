/*
 * Flips the menu for signed-in members on narrow screens, and may show the explore modal when it
 * opens.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'

export function toggleMenu(skipExplore = false) {
  const { rootScope, services } = Orvia
  // If either condition fails the result is false, so a call on a wide screen closes an open menu.
  rootScope.toggle = services.orviaValues.isMobileView && !!services.appStorage.get('auth_token') && !rootScope.toggle
  if (rootScope.toggle && !skipExplore && THEME_CONSTANTS.APP_PORTAL !== OV_CONSTANTS.THEME_NAME.VELMONT) {
    services.onboardingService.showExploreMainMenuModal()
  }
}
