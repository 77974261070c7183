// Providers and care search.
export const providers = {
  SORT_OPTIONS: {
    RELEVANCE: 'relevance',
    DISTANCE: 'distance',
    RATINGS: 'ratings',
    AVAILABILITY: 'availability',
    ALPHABET: 'alphabetical',
  },
  TIERS: { one: 1, two: 2 },
  /** Prefix of facility codes at the provider-search service. */
  FACILITY_ALIAS_PREFIX: 'Velmont-Alias-',
  TELADOC_SLUG_NAME_MAP: {
    teladoc: 'teladoc',
    mdlive: 'mdlive',
    calladoc: 'calladoc',
    dialcare: 'dialcare',
    velmont_health_on_demand_visits: 'velmont_health_on_demand_visits',
    static: 'static',
  },
  TELADOC_REDIRECTION_CHOICE_MAP: { WEB_APP: 1 },
  TELADOC_HELP_LINE: '1-800-835-2362',
  TELADOC_ADDRESS: 'Teladoc, Privacy Officer, 100 Consultation Way, Birmingham, AL 35203',
  TALK_TO_DOCTOR_REDIRECT: {
    MD_LIVE: { logo: 'mdLiveAdLogo' },
    CALLADOC: { logo: 'careTelemedicine' },
    DIALCARE: { logo: 'careTelemedicine' },
  } as const,
  VIRTUAL_HEALTH: { PROGRAM: { AVAILABILITY: { EVERYDAY: 'EVERYDAY' } } },
  LOCATION_CONSTANTS: {
    ZIPCODE_ID: 1,
    CITY_STATE_ID: 2,
    HOME_ADDRESS_ID: 3,
    MY_LOCATION_ID: 4,
    MY_LOCATION_DISPLAY_TEXT: 'Current Location',
    HOME_ADDRESS_DISPLAY_TEXT: 'Home Address',
  },
  GMAP_RESTRICTION: { latLngBounds: { north: 85, south: -85, west: -180, east: 180 }, strictBounds: true },
  FIND_CARE: { SEARCH_LIMIT: 1000 },
  BACK_PARAMS_FOR_DOCTORS: [
    'doctors_list', 'search_care', 'symptom_checker', 'rezirire_search', 'rezirire_landing', 'find_care_now',
    'doctor_profile', 'facility_profile', 'nice_work', 'medical_connection_list', 'clinical_summary',
    'care_need_detail', 'care_need_detail_page', 'add_medicine', 'medication_details', 'upcoming_appointments_list',
    'appointment_details', 'vaccine_doses', 'claims_financials', 'quiz_base', 'journey_quiz_questions',
    'challenge_details', 'journey_challenge_detail', 'explore',
  ],
  APP_SECTION: { DOCTORS_SECTION: 'doctors_section' },
  FACILITY_SEARCH_MIXPANEL_TEXT: 'My Health - Find a Facility - Clicked Next',
}
