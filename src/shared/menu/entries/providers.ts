/*
 * Builds the Providers entry, called Find Care for Velmont, and the Medicines entry. Providers has
 * some sub-entries common to all editions and inserts one of two lists between them, depending on
 * `isVelmont`. The state lists at the top are kept apart from the builders because several entries
 * use the same ones. Some ids occur in both lists or in both entries, with conditions that keep
 * the editions apart.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type { MenuItem, Viewer } from '../menuItem'
import { hasSectionPermission, reads } from '../sectionRights'
import { CARE_TEAM } from './myHealth'
import { BOTH, clicked } from './shared'

const { APP_ROUTES, ROUTE_STATES: S } = OV_CONSTANTS
const { PAST_LIST, UPCOMING_LIST } = APP_ROUTES.APPOINTMENTS
/**
 * The upcoming list comes first here, though for `select` it only matters which states are
 * included.
 */
export const APPOINTMENT_LISTS = [UPCOMING_LIST, PAST_LIST]
export const PHARMACIES = [S.PHARMACIES_LIST, S.PHARMACY_DETAIL]
/**
 * Profile pages belong to a different sub-entry in each edition: Find Care for Velmont, View My
 * Providers for the others. The parent lists them as well.
 */
const PROFILES = [S.DOCTOR_PROFILE, S.FACILITY_PROFILE]
/**
 * Copied into a new array, so that the Care Team entry, which uses `CARE_TEAM` itself, doesn't
 * gain the profile pages.
 */
export const MY_PROVIDERS = [...CARE_TEAM, ...PROFILES]
/** States of Velmont's provider search. */
export const FIND_CARE = [
  S.ADD_DOCTOR_SUGGESTION, S.REZIRIRE_LANDING, S.FIND_CARE_NOW, S.MEDICAL_RECORD_AUTHORIZE, S.MRC_WALKTHROUGH,
  S.PORTAL_DOCTORS_LIST, S.PROVIDE_PORTAL_CREDENTIALS, S.FIND_A_DOCTOR, APP_ROUTES.FIND_CARE.SYMPTOM_CHECKER,
  APP_ROUTES.FIND_CARE.SEARCH_CARE, ...PROFILES,
]
/**
 * The counterpart of `FIND_CARE` for the other editions. `allOthers` adds the search state when it
 * uses the list, so the exported list doesn't contain it.
 */
export const FIND_A_PROVIDER = [S.FIND_A_DOCTOR, S.MEDICAL_RECORD_AUTHORIZE, S.PROVIDE_PROTAL_CREDENTIAL]

/**
 * Each sub-entry has its own condition, unlike in `allOthers`. Appointments asks for the section
 * right to scheduling, the others for a right to read. The pharmacy search sits here because the
 * Medicines entry hides its own one for Velmont. The COVID-19 entry has the id of the top-level
 * one, which for Velmont is limited to the mobile platform.
 */
const velmontOnly = (viewer: Viewer): MenuItem[] => [
  {
    id: 'find-doctor-subitem', title: translate('Find Care'), state: 'findDoctor', order: 1, select: FIND_CARE,
    hidden: !reads(viewer, 'doctors'),
  },
  {
    id: 'appointments-list-subitem', title: translate('Appointments'), state: 'appointmentsList', order: 3,
    select: APPOINTMENT_LISTS, hidden: !hasSectionPermission(viewer, 'scheduling'),
  },
  {
    id: 'pharmacy-search-item', title: translate('Find a Pharmacy'), state: 'pharmacies', order: 5, select: PHARMACIES,
    hidden: !reads(viewer, 'pharmacies'),
  },
  {
    id: 'covid-item', title: translate('COVID-19 Testing'), state: 'covidResources', order: 6, select: [S.COVID],
    hidden: !reads(viewer, 'doctors'),
  },
]

const allOthers = (viewer: Viewer): MenuItem[] => {
  // One right governs all three sub-entries, so they appear or vanish together.
  const hidden = !reads(viewer, 'doctors')
  return [
    {
      id: 'view-doctor-subitem', title: translate('View My Providers'), state: 'viewDoctors', order: 7,
      select: MY_PROVIDERS,
      hidden,
    },
    {
      id: 'find-doctor-subitem', title: translate('Find a Provider'), state: 'findDoctor', order: 8,
      select: [...FIND_A_PROVIDER, S.REZIRIRE_SEARCH], hidden,
    },
    {
      id: 'emergency-help-subitem', title: translate('Get Emergency Help'), state: 'getEmergencyHelp', order: 10,
      select: [S.HAVE_EMERGENCY], hidden,
    },
  ]
}

/**
 * The numbers of the inserted list have to fit between those of the common sub-entries. Velmont
 * gets 1, 3, 5 and 6 from its list, with Provider Messages at 2 and Virtual Health at 4. The
 * others get 7, 8 and 10, with the price comparison at 9, Virtual Health at 1 and Provider
 * Messages at 4. A new number must be free in the edition it is meant for.
 */
export function providers(viewer: Viewer): MenuItem {
  const { client, hasMessaging, hasPriceCompare, isVelmont, portalTiles, virtualHealthTabName } = viewer
  // Virtual Health needs at least one telemedicine partner as well as the right; a missing list
  // and an empty one both hide it. The price comparison asks for `all` on doctors, so a viewer who
  // may only read them doesn't get it.
  return {
    id: 'my-doctor-item', title: isVelmont ? translate('Find Care') : translate('Providers'),
    state: 'providerLandingPage', permission: hasSectionPermission(viewer, 'my-doctors'),
    select: [S.REZIRIRE_SEARCH, S.FIND_A_DOCTOR, ...PROFILES], order: isVelmont ? 3 : 7,
    order_mobile: isVelmont ? 1 : 4,
    platform: BOTH, icon: isVelmont ? 'search' : 'stethoscope', mixpanel_event: clicked('Providers'),
    sub_items: [
      {
        id: 'virtual-health-subitem', title: virtualHealthTabName, state: 'virtualHealth', order: isVelmont ? 4 : 1,
        select: [S.VIRTUAL_HEALTH_PROGRAM, S.VIRTUAL_HEALTH], hidden: !client.telemedicine_partners?.length || !reads(viewer, 'teladoc'),
      },
      {
        id: 'provider-messages', title: translate('Provider Messages'), state: 'providerMessages',
        order: isVelmont ? 2 : 4, select: [S.PROVIDER_MESSAGES], hidden: !hasMessaging,
      },
      ...isVelmont ? velmontOnly(viewer) : allOthers(viewer),
      {
        id: 'price-compare-subitem', title: translate('Procedure Price Compare'), state: 'procedurePriceCompare',
        order: 9, select: [S.PROCEDURE_PRICE_COMPARE], hidden: !hasPriceCompare || !viewer.rights.doctors?.all,
      },
      {
        id: 'messages-subitem', title: translate('Messages'), state: 'mychartTile_messages', order: 11,
        select: [S.MESSAGES], hidden: !portalTiles.messages,
      },
      {
        id: 'talk-to-doctor-subitem', title: translate('Talk to a Doctor Now'), state: 'talk_to_doctor', order: 13,
        select: [S.TALK_TO_DOCTOR, S.TELADOC_REDIRECT], hidden: !viewer.hasTalkToDoctor || !reads(viewer, 'teladoc'),
      },
    ],
  }
}

export function medicines(viewer: Viewer): MenuItem {
  const { isVelmont, portalTiles } = viewer
  // Applies to everything but Pharmacies, which has a right of its own. A viewer without access to
  // medication can therefore still find a pharmacy here, if the section is permitted.
  const hidden = !reads(viewer, 'medication')
  // The sub-entries have no `order`, so the array is the only thing here that gives their
  // sequence.
  return {
    id: 'medicine-item', title: isVelmont ? translate('Medicine') : translate('Medicines'),
    state: 'medicationsPharmacy',
    permission: hasSectionPermission(viewer, 'medications-pharmacies'), order: isVelmont ? 2 : 10,
    // Comes after "Visits", which the menu only has if the patient portal shows appointments.
    order_mobile: isVelmont ? 8 : portalTiles.appointments ? 7 : 5,
    platform: BOTH, icon: 'pills', mixpanel_event: clicked('Medicines'),
    sub_items: [
      {
        id: 'reminder-subitem', title: translate('Reminders'), state: 'reminders', select: [S.MEDICINE_REMINDER],
        hidden,
      },
      {
        id: 'cabinet-subitem', title: translate('Cabinet'), state: 'medications', hidden,
        select: [S.MEDICATIONS_PHARMACIES, S.ADD_MEDICINE, S.MEDICATIONS_LIST, S.FORMULARY, S.MEDICATION_DETAILS],
      },
      {
        id: 'alerts-subitem', title: translate('Alerts and Refills'), state: 'alerts', select: [S.MEDICATION_ACTIONS],
        hidden,
      },
      {
        id: 'princing-subitem', title: translate('Pricing'), state: 'pricingComparision',
        select: [S.PRICING_COMPARISON], hidden,
      },
      {
        id: 'pharmacy-search-item', title: translate('Pharmacies'), state: 'pharmacies', select: PHARMACIES,
        hidden: isVelmont || !reads(viewer, 'pharmacies'),
      },
    ],
  }
}
