import { OV_CONSTANTS } from '@/core/constants'
import { pageOpens } from '@/core/guard/pathOpens'
import { leadOn } from '@/core/leadOn'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { encodeParams } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'

const { APP_ROUTES: { FIND_CARE: { SEARCH_CARE } }, ROUTE_STATES: { FIND_A_DOCTOR, FIND_CARE_NOW, HAVE_EMERGENCY }, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

interface Way { text: string, note?: string, icon: string, open(): unknown }

/** The ways into the search for care. Clients with a symptom checker begin with that. */
export function reziRireLandingCtrl(
  { appStorage, commonUtils, dynamicSettingsService, mixPanelService, userInteractionService, virtualHealthService }: Services,
) {
  const here = whileHere()
  const mayFind = pageOpens(FIND_A_DOCTOR)

  async function begin() {
    const settings = await here(dynamicSettingsService.memberDynamicSettings().catch(() => undefined))
    if (settings?.symptom_checker_enabled && mayFind) return leadOn(SEARCH_CARE)
    commonUtils.checkShowEmergencyBanner()
    if (!settings || appStorage.get('is_guest_session', false)) return
    const { client_info, member_info } = settings
    const enabled = await here(virtualHealthService.hasPermission())
    await userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DOCTORS_SECTION_EXPLAINER_MODAL, {
      templateUrl: templateUrls.listViewExplainerModal, controller: 'DoctorsSectionExplainerModalCtrl',
      resolve: {
        telemedecineDetails: { enabled, telemedicinePartners: client_info?.telemedicine_partners },
        hasDoctors: !!member_info?.resultsFound, heading: translate('Care Team'),
      },
    })
  }
  // Ignore failures: the page works without these dialogs.
  begin().catch(() => {})

  const track = (event: string) => mixPanelService.trackEvent(`Providers - Find Care - Clicked ${event}`)
  const way = (event: string, state: string, params = {}) => () => {
    track(event)
    void openPage(state, params)
  }
  const searches: Way[] = [
    { text: 'Find a provider', note: 'I know what I need.', icon: 'icon-search', open: way('Find a Provider', FIND_CARE_NOW) },
    {
      text: 'Book an appointment', note: 'Select a provider to schedule an appointment', icon: 'icon-calendar',
      open: way('Book an Appointment', FIND_CARE_NOW),
    },
    {
      text: 'COVID-19', note: 'Find local testing and treatment sites.', icon: 'icon-virus',
      open: way('COVID-19', FIND_A_DOCTOR, { providerData: encodeParams({ covid_testing_location: true }) }),
    },
  ]
  // Opening the emergency page is tracked by `pageEvents`.
  const emergency: Way = { text: 'Get Emergency Help', icon: 'icon-ambulance', open: () => openPage(HAVE_EMERGENCY) }
  return { track, ways: mayFind ? [...searches, emergency] : [emergency] }
}
export type reziRireLandingCtrl = ReturnType<typeof reziRireLandingCtrl>
