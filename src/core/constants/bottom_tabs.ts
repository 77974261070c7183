/**
 * Describes the tabs of each section as plain data: where a tab leads, in which states it is
 * current and what decides whether it shows. The lists below are the usual ones. `edition_tabs.ts`
 * assigns others to the same properties of `bottomTabs` and also changes single tabs in place.
 * Code that needs a list should therefore read it from `bottomTabs` each time, because a list kept
 * from before an edition was installed may be out of date.
 */
export interface BottomTab {
  /** Key of the tab's title in `OV_CONSTANTS[language].TAB_TITLES`. */
  tab_id: string
  /**
   * Every name in these lists and in those of the editions starts with `icon-`. The icon belongs
   * to the list and not to the `tab_id`: `virtualHealth` has one icon here and another in
   * Velmont's list.
   */
  icon: string
  /**
   * State that the tab leads to. Wherever it is set, it is also one of the tab's own `state`
   * entries, so the tab shows as current once the member has arrived; keep both in step when
   * renaming a state. Tabs without it have `showModal` or `redirect` instead, except `more`, which
   * has none of the three.
   */
  action_state?: string
  /** States in which the tab shows as current. */
  state: string[]
  /** Checked by `conditionalTabService.isTabVisible`. Without it the tab always shows. */
  visibility?: string
  /**
   * Goes along with `action_state` and doesn't take its place: the one tab that has it, Velmont's
   * first doctors tab, sets both.
   */
  action?: string
  /**
   * A key such as `patientPortal`, not an address or a state. Tabs that have it set no
   * `action_state`, so the two don't compete for where the tab leads.
   */
  redirect?: string
  /**
   * Set on the `virtualHealth` tabs only, where it equals `tab_id`.
   */
  titleKey?: string
  /**
   * The only value in use is `danger`, on the emergency tab of each doctors list.
   */
  type?: string
  /**
   * Always set together with `showModal`. Brookhale's `appointment` and `messages` tabs repeat the
   * keys of the usual ones, so a changed key has to be changed in both files.
   */
  iframeKey?: string
  /**
   * Stands in for the tab's own `action_state`, which these tabs leave out. The inner
   * `action_state` is again one of the tab's `state` entries: `estimates` names `patientestimates`
   * in both places. The `key` is the same for all of these tabs, so only the inner state and
   * `iframeKey` tell them apart.
   */
  showModal?: { key: string, action_state: string }
  /**
   * Analytics text for a click on the tab. The usual lists hold plain strings, while Velmont's
   * tabs hold functions that get the state the member comes from and return undefined where the
   * click isn't to be counted. Code that reads it has to handle a string, a function and a missing
   * value.
   */
  mixPanelText?: string | ((fromState: string) => string | undefined)
  mobile_only?: boolean
  /** Number of new entries. */
  count?: number
}

/**
 * `MORE_OPTIONS` is left out on purpose of typing: `bottomTabs` has it, but a variable of this
 * type can't name it, so code that goes through the sections doesn't meet the `more` tab, whose
 * `state` is empty. A key added here must get a list in `bottomTabs` too, or the `Record` type
 * there reports an error.
 */
export type BottomTabsKey = 'MY_HEALTH_TABS' | 'DOCTORS_TAB' | 'MEDICATION_TABS' | 'CLAIMS_TABS' | 'EXPLORE_TABS'

// Editions replace some of these lists when the app starts.
export const bottomTabs: Record<BottomTabsKey | 'MORE_OPTIONS', BottomTab[]> = {
  MY_HEALTH_TABS: [
    {
      tab_id: 'clinical_summary',
      icon: 'icon-list',
      action_state: 'clinical_summary',
      state: ['clinical_summary', 'share_clinical_summary', 'download_clinical_summary', 'medical_documents'],
    },
    { tab_id: 'health_timeline', icon: 'icon-calendar', action_state: 'health_timeline', state: ['health_timeline'] },
    { tab_id: 'labs', icon: 'icon-beaker', action_state: 'labs', state: ['labs', 'lab_detail'] },
    {
      tab_id: 'connectedHealth',
      icon: 'icon-device',
      action_state: 'my_fitness',
      state: ['my_fitness', 'my_fitness_detail', 'sources', 'health_data'],
    },
    {
      tab_id: 'allergies',
      icon: 'icon-allergies',
      action_state: 'allergies',
      state: ['allergies', 'add_allergy', 'edit_allergy'],
      visibility: 'allergy.read',
    },
    {
      tab_id: 'health_assessments',
      icon: 'icon-checklist',
      action_state: 'health_assessments',
      state: ['health_assessments', 'quiz_base', 'medical_history_quiz', 'questionnaire'],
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
      tab_id: 'medicalConnections',
      icon: 'icon-folder',
      action_state: 'medical_connection_list',
      state: [
        'medical_connection_list', 'medical_connection_detail', 'medical_record_authorize', 'find_a_doctor_mrc_flow',
        'doctor_profile', 'facility_profile',
      ],
      visibility: 'isViewDoctorVisible',
    },
    {
      tab_id: 'letters',
      icon: 'icon-communication-mail',
      state: ['letters'],
      visibility: 'isLettersVisible',
      iframeKey: '320b',
      showModal: { key: 'mycharts', action_state: 'letters' },
    },
    {
      tab_id: 'growthchart',
      icon: 'icon-chart',
      state: ['growthchart'],
      visibility: 'isGrowthChartVisible',
      iframeKey: '12d8',
      showModal: { key: 'mycharts', action_state: 'growthchart' },
    },
  ],
  DOCTORS_TAB: [
    {
      tab_id: 'viewDoctor',
      icon: 'icon-stethoscope',
      action_state: 'doctors_list',
      state: [
        'doctors_list', 'doctor_profile', 'add_doctor_facility', 'add_doctor_suggestion', 'facility_add_edit',
        'facility_profile', 'doctor_add', 'doctor_edit', 'select_speciality', 'provide_portal_credential',
      ],
      visibility: 'isViewDoctorVisible',
    },
    {
      tab_id: 'findDoctor',
      icon: 'icon-search',
      action_state: 'find_a_doctor',
      state: ['find_a_doctor', 'rezirire_landing', 'rezirire_search', 'find_care_now', 'search_care'],
      visibility: 'isFindDoctorVisible',
    },
    {
      tab_id: 'appointment',
      icon: 'icon-calendar',
      state: [
        'appointments', 'scheduling', 'upcoming_appointments_list', 'past_appointments_list', 'appointment_details',
        'appointment_details_using_appointment_number',
      ],
      visibility: 'isAppointmentVisible',
      iframeKey: '0bba',
      showModal: { key: 'mycharts', action_state: 'appointments' },
      mixPanelText: 'Doctors - My Doctors - Clicked Appointments',
    },
    {
      tab_id: 'virtualHealth',
      icon: 'icon-communication-chathealth',
      state: ['virtual_health_program', 'talk_to_doctor', 'virtual_health', 'evisit'],
      visibility: 'isvirtualHealthVisible',
      titleKey: 'virtualHealth',
      redirect: 'virtualHealth',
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
    {
      tab_id: 'procedurePriceCompare',
      icon: 'icon-bandaid',
      action_state: 'procedure_price_compare',
      state: ['procedure_price_compare'],
      visibility: 'isProcedurePriceCompareVisible',
    },
    {
      tab_id: 'emergency',
      icon: 'icon-ambulance',
      action_state: 'have_emergency',
      state: ['have_emergency'],
      type: 'danger',
    },
  ],
  MEDICATION_TABS: [
    {
      tab_id: 'cabinet',
      icon: 'icon-pills',
      action_state: 'medications_pharmacies',
      state: ['medications_pharmacies', 'medications', 'medication_details', 'add_medicine', 'medrefill'],
    },
    { tab_id: 'reminders', icon: 'icon-bell', action_state: 'medicine_reminder', state: ['medicine_reminder'] },
    { tab_id: 'alerts', icon: 'icon-alerts', action_state: 'medication_actions', state: ['medication_actions'] },
    { tab_id: 'pricing', icon: 'icon-tag', action_state: 'pricing_comparison', state: ['pricing_comparison'] },
    {
      tab_id: 'formulary',
      icon: 'icon-prescription',
      action_state: 'formulary',
      state: ['formulary'],
      visibility: 'isFormularyEnabled',
    },
    {
      tab_id: 'pharmacies',
      icon: 'icon-location-building',
      action_state: 'pharmacies_list',
      state: ['pharmacies_list', 'pharmacy_detail'],
      visibility: 'isPharmacyVisible',
    },
  ],
  CLAIMS_TABS: [
    {
      tab_id: 'claimsOverview',
      icon: 'icon-finance-chart',
      action_state: 'claims_financials',
      state: ['claims_financials'],
    },
    { tab_id: 'claims', icon: 'icon-receipt', action_state: 'claims_list', state: ['claims_list', 'claim_detail'] },
    {
      tab_id: 'insurancePlans',
      icon: 'icon-card',
      action_state: 'insurance_payors',
      state: ['insurance_payors', 'add_insurance_plan', 'edit_insurance_plan'],
    },
    {
      tab_id: 'planBenefits',
      icon: 'icon-categorize-benefits',
      action_state: 'plan_benefits',
      state: ['plan_benefits'],
      visibility: 'myPolicy.read',
    },
    {
      tab_id: 'estimates',
      icon: 'icon-finance-money',
      state: ['patientestimates'],
      visibility: 'isEstimateVisible',
      iframeKey: 'c775',
      showModal: { key: 'mycharts', action_state: 'patientestimates' },
    },
    {
      tab_id: 'billing',
      icon: 'icon-page',
      state: ['accountsummary'],
      visibility: 'isBillingVisible',
      iframeKey: '307a',
      showModal: { key: 'mycharts', action_state: 'accountsummary' },
    },
    {
      tab_id: 'financialAssistance',
      icon: 'icon-support',
      state: ['financialAssistance'],
      visibility: 'isfinancialAssistanceVisible',
      iframeKey: '1762',
      showModal: { key: 'mycharts', action_state: 'financialAssistance' },
    },
  ],
  EXPLORE_TABS: [
    {
      tab_id: 'explore',
      icon: 'icon-location-map',
      action_state: 'explore',
      state: ['explore', 'places', 'place_profile'],
    },
    { tab_id: 'favorites', icon: 'icon-heart', action_state: 'favorites', state: ['favorites'] },
    {
      tab_id: 'transportation',
      icon: 'icon-car',
      action_state: 'transportation',
      state: ['transportation', 'valet_list', 'view_parking_image'],
    },
    {
      tab_id: 'saveMySpot',
      icon: 'icon-location-locationmarker',
      action_state: 'save_my_spot',
      state: ['save_my_spot'],
    },
    {
      tab_id: 'indoorMap',
      icon: 'icon-location-navigator',
      action_state: 'indoor_map_list',
      state: ['indoor_map_list', 'indoor_map', 'indoor_map_navigation'],
    },
  ],
  MORE_OPTIONS: [{ tab_id: 'more', icon: 'icon-more', state: [] }],
}
