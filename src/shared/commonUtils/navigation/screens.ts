import { OV_CONSTANTS } from '@/core/constants/first'
import { openAddress } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { registrationOutside } from './outsideAccounts'

export const isDashboard = (stateName?: string): boolean => stateName === 'dashboard'

/** Whether the main menu is hidden on this page. */
export const isMenuRestrictedPage = (stateName: string): boolean =>
  OV_CONSTANTS.RESTRICTED_MENU_STATES.some(([name]) => name === stateName)

export const detectRefresh = (): boolean => Orvia.rootScope.fromState?.name === ''

/** The state to open for one named in a legal document's link: the same. */
export const getTargetStateForLegalDocsRedirection = (stateName: string): string => stateName

/** Scrolls to the element of the id, else to the one that the address names. */
export function scrollToId(id?: string | null, yOffset = 0, onScrolled?: (id: string) => void) {
  const target = id || router.globals.params.scrollTo as string | null
  if (target == null) return
  requestAnimationFrame(() => {
    const element = document.getElementById(target)
    if (!element) return
    window.scrollTo({ top: element.getBoundingClientRect().top + window.scrollY - yOffset })
    onScrolled?.(target)
  })
}

/** Ends the session, most often a guest's, and opens registration. */
export function guestSignUp() {
  if (openAddress(registrationOutside())) return
  Orvia.services.accountsService.logout()
  void openPage('onboarding', {}, { wayBack: { back: 'login' }, reload: true })
}
