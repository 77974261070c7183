/*
 * Fits the shared tab lists to Velmont and Brookhale. `installEditionTabs` puts Velmont's lists in
 * place at once and then sets up two watchers on `Orvia.rootScope`: one changes where Velmont's
 * first doctors tab leads, the other hands the provider search setting to
 * `overrideDoctorsTabForProviderSearch`. All changes go into the one `bottomTabs` object, so
 * readers see them through its properties. Each call of `installEditionTabs` adds another pair of
 * watchers, so one call is enough.
 */
import { watch } from 'vue'
import { isVelmont, THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import { bottomTabs } from './bottom_tabs'
import type { BottomTab } from './bottom_tabs'
import { editions } from './editions'
import { APP_ROUTES } from './route_names'

const { SEARCH_CARE } = APP_ROUTES.FIND_CARE

/** Analytics text for visits from a facility's profile, the only ones counted. */
const fromFacility = (target: string) => (fromState: string) => fromState === 'facility_profile'
  ? `Find Care - Facilities - Urgent Care - Location Profile - Clicked ${target} navigation` : undefined

/**
 * Velmont's and Brookhale's lists hold this same object, so a change made to it at run time shows
 * in both. The usual list has a tab of its own with equal values.
 */
const procedurePriceCompare: BottomTab = {
  tab_id: 'procedurePriceCompare',
  icon: 'icon-bandaid',
  action_state: 'procedure_price_compare',
  state: ['procedure_price_compare'],
  visibility: 'isProcedurePriceCompareVisible',
}
/**
 * Shared by both editions like the tab above. Without `visibility` it always shows.
 */
const emergency: BottomTab = {
  tab_id: 'emergency', icon: 'icon-ambulance', action_state: 'have_emergency', state: ['have_emergency'], type: 'danger',
}
/**
 * Velmont uses this object itself. Brookhale spreads it into a new one with another icon and an
 * analytics text, but the `state` array remains shared between the two.
 */
const virtualHealth: BottomTab = {
  tab_id: 'virtualHealth',
  icon: 'icon-firstaid',
  state: ['virtual_health_program', 'talk_to_doctor', 'virtual_health'],
  visibility: 'isvirtualHealthVisible',
  titleKey: 'virtualHealth',
  redirect: 'virtualHealth',
}

/**
 * The search tab must stay first, because `installEditionTabs` changes `velmontDoctors[0]`. Its
 * `state` lists both `rezirire_landing` and `SEARCH_CARE`, so it shows as current whichever of
 * them it leads to.
 */
const velmontDoctors: BottomTab[] = [
  {
    tab_id: 'reziRire',
    icon: 'icon-search',
    action_state: SEARCH_CARE,
    state: ['find_a_doctor', 'rezirire_landing', 'find_care_now', 'doctor_profile', SEARCH_CARE],
    visibility: 'isFindDoctorVisible',
    action: 'removeAppStorage',
    mixPanelText: fromFacility('Find Care'),
  },
  {
    tab_id: 'providerMessage',
    icon: 'icon-communication-chatmain',
    state: [''],
    visibility: 'isVelmont',
    redirect: 'patientPortal',
    mixPanelText: fromFacility('Messages'),
  },
  procedurePriceCompare,
  {
    tab_id: 'appointments_list',
    icon: 'icon-calendar',
    action_state: 'upcoming_appointments_list',
    state: ['upcoming_appointments_list', 'past_appointments_list', 'appointment_details'],
    visibility: 'isAppointmentListVisible',
    mixPanelText: fromFacility('Appointments'),
  },
  virtualHealth,
  {
    tab_id: 'findPharmacy',
    icon: 'icon-pill',
    action_state: 'pharmacies_list',
    state: ['pharmacies_list', 'pharmacy_detail'],
    visibility: 'isPharmacyVisible',
  },
  { tab_id: 'covidTesting', icon: 'icon-virus', state: ['find_a_doctor'], visibility: 'isFindDoctorVisible', redirect: 'covid19Testing' },
  emergency,
]

/**
 * Care team and medical connections share one tab here, while the usual lists keep them apart.
 * `doctor_profile` is also in Velmont's doctors list, so that state alone doesn't tell which
 * section the member is in.
 */
const velmontMyHealth: BottomTab[] = [
  { tab_id: 'clinical_summary', icon: 'icon-list', action_state: 'clinical_summary', state: ['clinical_summary'] },
  {
    tab_id: 'careTeam',
    icon: 'icon-people-provider',
    action_state: 'doctors_list',
    state: [
      'doctors_list', 'doctor_profile', 'add_doctor_facility', 'facility_add_edit', 'facility_profile', 'doctor_add',
      'select_speciality', 'medical_connection_list', 'medical_connection_detail', 'medical_record_authorize',
      'provide_portal_credential',
    ],
    visibility: 'isViewDoctorVisible',
  },
  { tab_id: 'health_timeline', icon: 'icon-calendar', action_state: 'health_timeline', state: ['health_timeline'] },
  { tab_id: 'labs', icon: 'icon-beaker', action_state: 'labs', state: ['labs'] },
  {
    tab_id: 'health_assessments',
    icon: 'icon-checklist',
    action_state: 'health_assessments',
    state: ['health_assessments', 'quiz_base'],
    visibility: 'healthSurvey.read',
  },
  {
    tab_id: 'family_history',
    icon: 'icon-people-kinfold',
    action_state: 'family_history',
    state: ['family_history', 'invite_family_member'],
    visibility: 'familyHistory.read',
  },
  {
    tab_id: 'allergies',
    icon: 'icon-allergies',
    action_state: 'allergies',
    state: ['allergies', 'add_allergy', 'edit_allergy'],
    visibility: 'allergy.read',
  },
]

/**
 * Unlike the usual `findDoctor` tab, the one here leads straight to `rezirire_search`.
 */
const brookhaleDoctors: BottomTab[] = [
  {
    tab_id: 'viewDoctor',
    icon: 'icon-stethoscope',
    action_state: 'doctors_list',
    state: [
      'doctors_list', 'doctor_profile', 'add_doctor_facility', 'facility_add_edit', 'facility_profile', 'doctor_add',
      'select_speciality', 'provide_portal_credential',
    ],
    visibility: 'isViewDoctorVisible',
  },
  {
    tab_id: 'findDoctor',
    icon: 'icon-search',
    action_state: 'rezirire_search',
    state: ['find_a_doctor', 'rezirire_landing', 'find_care_now', 'doctor_profile', 'rezirire_search'],
    visibility: 'isFindDoctorVisible',
  },
  {
    tab_id: 'appointment',
    icon: 'icon-calendar',
    state: ['appointments'],
    visibility: 'isAppointmentVisible',
    iframeKey: '0bba',
    showModal: { key: 'mycharts', action_state: 'appointments' },
    mixPanelText: 'Doctors - My Doctors - Clicked Appointments',
  },
  {
    ...virtualHealth,
    icon: 'icon-communication-chathealth',
    mixPanelText: 'Doctors - Find a Doctor - Clicked Access Virtual Care',
  },
  {
    tab_id: 'messages',
    icon: 'icon-communication-mail',
    state: ['messages'],
    visibility: 'isMessagesVisible',
    iframeKey: 'e938',
    showModal: { key: 'mycharts', action_state: 'messages' },
    mixPanelText: 'Doctors - My Doctors - Clicked Messages',
  },
  procedurePriceCompare,
  emergency,
]

/** Adapts the tab lists to the edition, its symptom checker and its provider search. */
export function installEditionTabs() {
  // Decided once, when this function runs. The watchers below can't undo it, since the only list
  // they assign is Brookhale's.
  if (isVelmont()) {
    bottomTabs.DOCTORS_TAB = velmontDoctors
    bottomTabs.MY_HEALTH_TABS = velmontMyHealth
    // This changes the existing tab, where the lines above replace whole lists. Coming from
    // `facility_profile` the text ends in "Clicked More navigation"; from `labs` it is undefined.
    bottomTabs.MORE_OPTIONS[0]!.mixPanelText = fromFacility('More')
  }
  watch(() => Orvia.rootScope.hasSymptomChecker, (isThere) => {
    // Only a definite `false` leads to the landing page. While the value is still undefined, the
    // tab leads to `SEARCH_CARE`, as it does for `true`. In other editions this changes a list
    // that isn't on show.
    velmontDoctors[0]!.action_state = isThere === false ? 'rezirire_landing' : SEARCH_CARE
  }, { immediate: true, flush: 'sync' })
  // `immediate` covers a setting that was there before the call, and `sync` lets code that has
  // just changed it read the right tabs on its next line.
  watch(() => Orvia.rootScope.useProviderSearchService, overrideDoctorsTabForProviderSearch, { immediate: true, flush: 'sync' })
}

/** Brookhale's doctors tabs change once provider search is on, and stay so when it is turned off. */
export function overrideDoctorsTabForProviderSearch(useProviderSearch: boolean) {
  // There is no `else`, which is what keeps Brookhale's list after the search is turned off: true
  // and then false leaves `brookhaleDoctors` in place. The portal is read anew on each call.
  if (useProviderSearch && THEME_CONSTANTS.APP_PORTAL === editions.THEME_NAME.BROOKHALE) {
    bottomTabs.DOCTORS_TAB = brookhaleDoctors
  }
}
