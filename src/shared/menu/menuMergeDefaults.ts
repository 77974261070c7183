import { OV_CONSTANTS } from '@/core/constants'
import { guestSignUp } from '../commonUtils/navigation/screens'
import { CARE_TEAM, myHealth } from './entries/myHealth'
import { APPOINTMENT_LISTS, FIND_A_PROVIDER, FIND_CARE, MY_PROVIDERS, PHARMACIES } from './entries/providers'
import type { MenuItem, Viewer } from './menuItem'
import { hasSectionPermission, reads } from './sectionRights'
import { getStaticMenuItems } from './staticMenu'

const { APP_ROUTES, ROUTE_STATES: S } = OV_CONSTANTS
const { DETAIL, DETAIL_USING_APPOINTMENT_NUMBER } = APP_ROUTES.APPOINTMENTS

type Defaults = Record<string, Omit<MenuItem, 'id'>>

/** Entries that keep our title; clients name all others. */
const WITH_TITLE = ['kinfold-item', 'virtual-health-subitem', 'claims-item', 'settings-item-patient']

/** Analytics events of clicks in the side menu, by entry. */
const SIDE_MENU_EVENTS: Record<string, string> = {
  'dashboard-item': 'Clicked Home', 'covid-item': 'Clicked Covid-19 Testing',
  'request-vaccine': 'Clicked Request COVID-19 Vaccine', 'covid-vaccine': 'Clicked Covid-19 Vaccines',
  'knowledge-center-subitem': 'Clicked Knowledge Center', 'email-subitem': 'Clicked Email Us',
  'live-chat-subitem': 'Clicked Live Chat', 'schedule-call-subitem': 'Clicked Schedule a Call',
  'support-item': 'Clicked Support', 'settings-item': 'Clicked Settings', 'visit-item': 'Clicked Visits',
}

/** Entries that only clients' menus have, or that differ from ours there. */
function ofClients(viewer: Viewer): Defaults {
  const noProviders = !reads(viewer, 'doctors')
  const noPharmacies = !reads(viewer, 'pharmacies')
  const profiles = [S.FIND_A_DOCTOR, S.FACILITY_PROFILE]
  return {
    'dashboard-item': { state: 'dashboard' },
    'covid-item': { state: 'covidResources', select: [S.COVID] },
    'navigator': { state: 'explore', select: [S.EXPLORE, APP_ROUTES.GOZIO.FAVORITES] },
    'appointments-list-subitem': {
      state: 'appointmentsList', select: APPOINTMENT_LISTS, hidden: !hasSectionPermission(viewer, 'scheduling'),
    },
    'pharmacy-search-item': { state: 'pharmacies', select: PHARMACIES },
    'provider-messages': { state: 'providerMessages', select: [S.PROVIDER_MESSAGES], hidden: !viewer.hasMessaging },
    'view-doctor-subitem': { state: 'viewDoctors', select: CARE_TEAM, hidden: noProviders },
    'find-doctor-subitem': { state: 'findDoctor', select: FIND_CARE, hidden: noProviders },
    'claims-subitem-billing': { state: 'billingInsurance', select: [S.BILLING_INSURANCE] },

    'symptom-checker': {
      state: 'symptomChecker', permission: hasSectionPermission(viewer, 'symptom-checker'), disabled: true,
    },
    'view-provider-subitem': { state: 'viewDoctors', select: MY_PROVIDERS, hidden: noProviders },
    'find-provider-subitem': { state: 'findDoctor', select: FIND_A_PROVIDER, hidden: noProviders },
    'pharmacies-subitem': { state: 'pharmacies', select: PHARMACIES, hidden: noPharmacies },
    'find-pharmacies-subitem': { state: 'pharmacies', select: PHARMACIES, hidden: noPharmacies },
    'covid-subitem': { state: 'covidResources', select: [S.COVID], hidden: noProviders },
    'request-vaccine': {
      state: 'requestVaccine',
      select: [S.SQUEEZE_PAGE_INTRO, S.SQUEEZE_PAGE_FORM, S.SQUEEZE_PAGE_SUBMISSION, S.SQUEEZE_PAGE_SORRY],
    },
    'covid-vaccine': { state: 'vaccineDoses', select: [S.VACCINE_DOSES, ...profiles] },
    'visit-item': {
      state: 'appointmentsList', select: [...APPOINTMENT_LISTS, DETAIL, DETAIL_USING_APPOINTMENT_NUMBER],
    },
    'find-care-search': { state: 'rezirireSearch', select: [S.REZIRIRE_SEARCH, ...profiles, S.DOCTOR_PROFILE] },
    'urgent-care': { state: 'urgentCare', select: profiles },
    'emergency-care': { state: 'emergencyCare', select: profiles },
    'primary-care': { state: 'primaryCare', select: profiles },
    // This entry ends the session, so only guests have it, whatever the client allows.
    'create-account': { permission: true, hidden: !viewer.isGuest, on_click: guestSignUp },
  }
}

/** Defaults for the entries of a client's own menu, by id. Even for Velmont they come from our menu without Velmont's differences. */
export function menuMergeDefaults(viewer: Viewer): Defaults {
  const ours = getStaticMenuItems({ ...viewer, isVelmont: false }).flatMap((item) => [item, ...item.sub_items ?? []])
  const defaults: Defaults = {}
  for (const { id, title, state, select, permission, hidden, show_in_mobile } of ours) {
    defaults[id] ??= { state, select, permission, hidden, show_in_mobile, ...WITH_TITLE.includes(id) && { title } }
  }
  // Only our own menu shows these as tiles.
  for (const id of ['benefits-item', 'wellness-programs-item']) delete defaults[id]!.show_in_mobile
  // Only our own menu has the marketplace.
  delete defaults['marketplace-item']
  // The defaults above ignore Velmont, where the right to doctors alone opens "My Health". So check again for this viewer.
  defaults['my-health-item']!.permission = myHealth(viewer).permission
  defaults['my-benefits-item']!.hidden = viewer.isMobileView || viewer.isDashboard
  Object.assign(defaults, ofClients(viewer))
  for (const [id, mixpanel] of Object.entries(SIDE_MENU_EVENTS)) defaults[id]!.mixpanel = mixpanel
  return defaults
}
