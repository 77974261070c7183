import { onScopeDispose } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { AnyController } from '@/core/controllers'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import type { ControlledModal } from '@/core/modal/modalService'
import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { MemberSettings } from '@/core/settings/records'
import { inBrowser } from '@/core/storage/stored'
import { healthInformationIsDue } from '@/modules/login/session/startSession'
import type { DialogChain } from '@/shared/menu/arriveOnDashboard'

const { DEFAULT_KINFOLD_TERM, templateUrls, THEME_NAME } = OV_CONSTANTS
/** The dialogs on medical records show once a session: a switch to a relative doesn't bring them back. */
const recordDialogsShown = inBrowser<boolean>('openDashboardMRCModal', 'signedIn')
type AddressKey = 'openDemoModal' | 'openInvitesModal' | 'showMembershipForm'

/** Opens the dialogs that members see when they arrive, most of them only once. */
export function DashboardRedesignCtrl(services: Services, { params }: ScreenInputs): DialogChain {
  const {
    appStorage, commonUtils, dashboardService, dynamicSettingsService, iOSHealthService, kinfoldService, npsUtils,
    onboardingFactory,
  } = services
  let hasLeft = false
  onScopeDispose(() => { hasLeft = true })

  const isSet = (key: string) => !!params[key] && params[key] !== 'false'
  /** Removes the key from the address without a transition, which could interrupt one that has just begun. */
  function forget(key: AddressKey) {
    removeAddressKeys([key])
    delete router.globals.params[key]
    delete params[key]
  }

  /** Opens a dialog and waits until it closes. After the member has left the page it doesn't open. */
  async function show<C extends AnyController>(options: ControlledModal<C>, onShown: () => void) {
    if (hasLeft) return
    const dialog = await commonUtils.asyncModal(options)
    if (hasLeft) return dialog.dismiss()
    onShown()
    await dialog.result.catch(() => {})
  }

  async function showInvitations() {
    const kinfoldTerm = await kinfoldService.getKinfoldTerm().catch(() => DEFAULT_KINFOLD_TERM)
    await show({
      templateUrl: templateUrls.genericInfoModal, controller: 'InvitationsModalCtrl', resolve: { kinfoldTerm },
    }, () => {
      forget('openInvitesModal')
      recordDialogsShown.set(true)
    })
  }

  const showHealthInformation = () => show({
    templateUrl: templateUrls.healthInformationModal, controller: 'HealthInformationModalCtrl', size: 'SIZE_400',
  }, () => healthInformationIsDue.remove())

  /** Brookhale only: the dialog leads to an authorization that no other client has. */
  const isHealthInformationDue = ({ display_commitment_form, modal_flags }: MemberSettings) =>
    commonUtils.getCurrentTheme() === THEME_NAME.BROOKHALE && !isSet('onboardingCompleted')
    && display_commitment_form && !modal_flags?.hide_health_information_modal && mayChange('doctors')
    && healthInformationIsDue.get()

  /** Opens the most important dialog that is due. Runs twice at the first visit after sign-in, so two may open in turn. */
  async function showMostImportant(settings: MemberSettings = {}) {
    if (hasLeft) return
    if (isSet('openDemoModal')) {
      forget('openDemoModal')
      return onboardingFactory.openDemoModal('dashboard')
    }
    if (isVelmont()) return
    if (isSet('openInvitesModal')) return showInvitations()
    if (isHealthInformationDue(settings)) return showHealthInformation()
    if (recordDialogsShown.get()) return
    recordDialogsShown.set(true)
    return commonUtils.openDashboardMRCModals()
  }

  const showAgreement = () => show({
    templateUrl: templateUrls.membershipAgreementModal, controller: 'MembershipAgreementModalCtrl', size: 'SIZE_800',
    resolve: {
      userEmail: appStorage.get<UserInfo>('user_info')?.email ?? '', authToken: appStorage.get('auth_token', ''),
      showPdf: true, mixPanelParentEvent: 'Dashboard - ',
    },
  }, () => forget('showMembershipForm'))

  // Once the dialog shows, clears the cache, so that the next visit checks again whether the portal has records.
  const showEmptyPortal = (portalName: string) => show({
    templateUrl: templateUrls.genericInfoModal, controller: 'NoRecordsModalCtrl', resolve: { portalName },
  }, () => dashboardService.clearDashboardCache())

  async function onLoadComplete(isFirstVisit: boolean) {
    if (isSet('registrationComplete')) dynamicSettingsService.clearMemberDynamicSettingsCache()
    void npsUtils.npsAndAppRatingOnDashboard()

    // Requested before the dialogs open, as the menu's cached answer may expire meanwhile.
    const details = dashboardService.getDashboardDetails(true).catch(() => undefined)
    const settings = await dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
    await showMostImportant(settings)
    if (isFirstVisit) await showMostImportant(settings)
    if (isSet('showMembershipForm')) await showAgreement()
    const portalName = (await details)?.member_portal_info?.portal_name
    if (portalName) await showEmptyPortal(portalName)
  }

  void iOSHealthService.updateAppleHealthData()
  return { onLoadComplete: (isFirstVisit = false) => { void onLoadComplete(isFirstVisit) } }
}
