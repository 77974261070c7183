/*
 * Builds the answers to the settings requests, for visitors as well as members. Large literals
 * hold the common values, while the request's headers and origin fill in client names and
 * addresses. The member, feature and configuration answers then pass through memberSettingsOf,
 * featuresOf and configurationsOf together with the request. update_member_preferences writes the
 * member's modal flags, kept through platform.own, and one profile field; member_settings lays
 * those flags over the built answer.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { AnonymousSettings, ClientConfigurations, ClientFeatures, MemberSettings } from '@/core/settings/records'
import { clientOf, configurationsOf, featuresOf, memberSettingsOf } from '../organisations'
import { wordFor } from '../platform'
import type { Asked, Handlers } from '../platform'
import { questionnaireConstants } from '../questionnaire_constants'
import { day } from '../world'
import { hasDoneTodo } from './onboarding'
import { accountOf } from './rewards'

const {
  CLIENT_SLUGS, DEFAULT_KINFOLD_TERM, MINIMUM_REGISTRATION_AGE, REGISTRATION_TYPES, TELADOC_SLUG_NAME_MAP,
} = OV_CONSTANTS

/**
 * Shared by the anonymous and the member settings, so both report the same names. Just the ORVIA
 * client shows its company as the parent; for other clients the parent is the app name again.
 */
function appOf(asked: Asked) {
  const { company, name, slug } = clientOf(asked)
  return { app_name: name, parent_company_name: slug === CLIENT_SLUGS.ORVIA ? company : name }
}

/**
 * Reads the headers and the origin but nothing of the member, so it can answer before anybody
 * signs in. The registration type is taken straight from the app-portal header, not from clientOf.
 * Some values are repeated elsewhere and should be changed together: image_max_size is also in
 * ofMember, live_chat_disabled in configurations, and the age of consent in features, though that
 * one comes from a shared constant.
 */
const anonymous = (asked: Asked): AnonymousSettings => ({
  ...appOf(asked),
  app_urls: {
    app_store_url: 'https://apps.example/orvia', play_store_url: 'https://play.example/orvia',
    webapp_domain: `${asked.origin}/web-app`, onboarding_video_url: '/videos/welcome',
  },
  support_email: clientOf(asked).email,
  questionnaire_constants: questionnaireConstants,
  reward_timeline_page_size: 10,
  kinfold_term: DEFAULT_KINFOLD_TERM,
  age_of_consent: MINIMUM_REGISTRATION_AGE,
  image_max_size: 5,
  language_switcher_disabled: false,
  live_chat_disabled: false,
  // There is no captcha service here.
  disable_recaptcha: true,
  new_tos_policy_effective_date: day(23),
  new_tos_policy_published_date: day(-22),
  throttle_modal_settings: {
    throttle_feature_flag: true, failure_threshold: 3, recovery_timeout: 60,
    expected_exception_status_codes: [502, 503, 504],
  },
  app: {
    rating: {
      android_allowed: true, ios_review_type: 'AppStoreReview', android_review_type: 'InAppReview',
      store_details: { ios_app_id: '000000000', play_store_url: 'market://details?id=example.orvia.member' },
    },
  },
  guest_access_enabled: true,
  guest_menu_config: [],
  guest_access_permissions: {},
  enable_mixpanel: true,
  enable_analytics_service: false,
  send_events_to_mixpanel: true,
  send_events_to_analytics: false,
  analytics_service_base_url: '',
  mobile_app_banner_enabled: false,
  solv_registration_mrn: 'OV-100',
  user_authentication_flow_enabled: { login: true, registration: true, covid_vaccine: true },
  allowed_registration_state_codes: [],
  enable_driver_license_scan: false,
  mastercard_idp: false,
  // Velmont asks for e-mail and phone first.
  user_registration_type: asked.headers['app-portal'] === CLIENT_SLUGS.VELMONT
    ? REGISTRATION_TYPES.DATA_USER_VALIDATION_REGISTRATION_WITH_CONTACT_FIRST : REGISTRATION_TYPES.DATA_USER_VALIDATION_REGISTRATION,
  employee_id_registration: { enabled: false, employee_id_length: 10 },
})

const ofMember = ({ headers, member, origin, platform }: Asked): MemberSettings => ({
  member_permissions: {
    journey_permission: true, kinfold_permission: true, rewards_permission: true, points_permission: true,
    talk_to_counsellor_permission: true,
    reward_system_permission: {
      rewards_permission: true, points_permission: true, level_rank_permission: true, badge_permission: true,
    },
  },
  client_info: {
    name: clientOf({ headers }).slug,
    display_name: clientOf({ headers }).company,
    type_of_client: 'employer',
    kinfold_term: DEFAULT_KINFOLD_TERM,
    base_client_url: '',
    is_profile_editable: true,
    primary_care_call: null,
    covid_19_external_urls: `${origin}/partner/COVID-19`,
    way_finding: true,
    disable_claims_financials_page: false,
    sharing_claim_enabled: true,
    hide_single_program_list_page: false,
    eap_program_article: { categoryId: 1, sectionId: 11, articleId: 111 },
    knowledge_centre_settings: { billing_faq_article_ids: { category_id: 4, section_id: 41, article_id: 411 } },
    telemedicine_partners: [{
      id: 1, name: 'care_telemedicine', display_name: 'Care Telemedicine', raw_name: 'care_telemedicine', computed_price: 45,
      account_url: `${origin}/partner/Care Telemedicine`, account_button_text: 'Create Account',
      account_button_text_raw: 'Create Account', account_button_prefix: '<p>Your first visit?</p>',
      consultation_url: `${origin}/partner/Care Telemedicine`, consultation_button_text: 'Start a Visit',
      consultation_button_text_raw: 'Start a Visit', consultation_button_prefix: '<p>Already have an account?</p>',
      details_description: '<p>Talk to a doctor by video about colds, rashes, infections and other things that can’t wait.</p>',
      availability_title: 'Open', availability_text: 'Every day, day and night',
      response_title: 'Waiting time', response_description: 'Usually less than 15 minutes',
      partner: { details_description_title: 'See a doctor from home' }, details_bottom_text: 'In an emergency, call 911.',
    }],
    telemedicine_partner: {
      name: 'Care Telemedicine', integration_type: TELADOC_SLUG_NAME_MAP.static,
      account_url: `${origin}/partner/Care Telemedicine`,
      consultation_url: `${origin}/partner/Care Telemedicine`, phone: '2025550142', phone_text: '(202) 555-0142',
      account_button_text: 'Set Up Account', consultation_button_text: 'Request a Consult',
    },
    virtual_health_launch_name: wordFor({ headers }, 'Virtual Health'),
    provider_network_display: 1,
    client_specific_support_enabled: false,
    client_support_phone: '2025550100',
    client_support_email: clientOf({ headers }).email,
    other_support_button_text: 'Other Support',
  },
  member_info: { health_journey_id: 1, is_first_onboarding_todo_completed: true, is_reward_targeted: !!accountOf({ member, platform }).goal },
  my_benefits_section_id: 11,
  allowed_external_calendar_services: [
    { id: 'google', display_text: 'Google Calendar', open_external_url: true },
    { id: 'apple', display_text: 'Apple Calendar', open_external_url: false },
  ],
  image_max_size: 5,
  pill_image_max_size: 5,
  has_eligible_program_resources: true,
  display_commitment_form: false,
  display_share_data_with_client_toggle: true,
  modal_flags: { hide_health_information_modal: false },
  banner_section: {},
  symptom_checker_enabled: true,
  protocol_engine_enabled: true,
  urgent_care_appointment_booking_disabled: false,
  vaccine_flow_disabled: false,
  vaccine_booking_disabled: false,
  covid_visit_reason_codes: { vaccine_one_code: ['VAC1'], vaccine_two_code: ['C2A', 'C2V'] },
  pfizer_offset: 21,
  moderna_offset: 28,
  is_mychart_integration_enabled: false,
  client_mychart_integration_request_url: `${origin}/patient-portal/connect?redirect_uri=${encodeURIComponent(origin)}`,
  mychart_settings: { enable_mychart_modal_at_todo: false },
  mychart_programs_resources_redirection_mapping: {},
})

/**
 * One object serves the general search filters and the six kinds of care. An edit here reaches
 * them all, and code that changed it at run time would affect later requests too.
 */
const SEARCH_FILTERS = {
  availability: true, insurance: true, patient_age: true, accepting_new_patients: true, covid_testing_location: false,
}
/**
 * The event name is derived from the title, so "Primary Care" reports "Clicked Primary Care", and
 * rewording a title also renames its event. Both languages go out side by side here, unlike the
 * texts that pass through wordFor.
 */
const care = (id: string, title: string, translated_title: string, icon: string, order: number) => ({
  id, title, translated_title, icon, order, enabled: true, mixpanel_event: `Clicked ${title}`,
  provider_search_filters: SEARCH_FILTERS,
})

/**
 * Needs just headers and origin, so the result is the same for different members of one client.
 * The search distance of 25 stands in two places, under the default location and under the client
 * specifications; change both to keep them equal. Nurse Line takes the common care entry and adds
 * a link to it.
 */
const features = ({ headers, origin }: Asked): ClientFeatures => ({
  general_settings: {
    enable_emergency_banner: false, enable_about_us_app_info: true, age_of_consent: MINIMUM_REGISTRATION_AGE,
    enable_call_to_schedule: true, enable_find_care_search: true, enable_insurance_on_find_care_search_page: true,
  },
  contact_information: { phone_dc: '2025550110', phone_md: '2025550120' },
  appointments: {
    enable_scheduling_for_others: true, enable_in_app_scheduling: true, enable_insurance_upload_on_pre_visit_form: true,
  },
  guest_user_settings: { disabled_pages: ['https://app.orvia.example/#/id-cards/'], disable_support_section: false },
  covid_vaccine_tracker: { disabled: false, disable_hero_carousel_tile: true },
  covid_vaccine_scheduling_settings: {
    all: true, schedule_step_1: true, schedule_step_2: true, schedule_step_3: true, dose_2_booking_workflow: true,
    provider_list: true, provider_profile: true,
  },
  vaccine_appointment_flow: { disabled: false },
  mychart: {
    enabled: false, mychart_org_name: { long_version: `${clientOf({ headers }).name} Patient Portal`, short_version: 'Patient Portal' },
    tile_language_mapping: { en: 'en-US', es: 'es-US' }, data_tile_base_url: `${origin}/patient-portal`,
  },
  journey_settings: {
    objective_name: wordFor({ headers }, 'Challenge'), associated_quiz_name: wordFor({ headers }, 'Quiz'),
    show_level_and_stages: true, show_modals: true, journey_detail_page_name: wordFor({ headers }, 'Health Journey'),
  },
  labs: { hide_physicians: false },
  clinical_summary_settings: {},
  referral_program: { referral_program_enabled: true },
  hero_carousel_slide_interval: 4_000,
  provider_search: {
    default_search_location: {
      enable_zipcode: true, enable_state_city: false, distance: 25,
      arguments: { zipcode: '35203', city: 'Birmingham', state: 'AL' },
    },
    client_specifications: {
      show_client_providers_only: false, hide_favorite_icon_on_search_results_page: false, default_distance: 25,
    },
  },
  provider_search_filters: SEARCH_FILTERS,
  care_provider_settings: {
    primary_care: care('primary-care', 'Primary Care', 'Atención primaria', 'stethoscope', 1),
    urgent_care: care('urgent-care', 'Urgent Care', 'Atención de urgencia', 'firstaid', 2),
    emergency_care: care('emergency-care', 'Emergency Care', 'Atención de emergencia', 'ambulance', 3),
    speciality_care: care('speciality-care', 'Specialty Care', 'Atención especializada', 'specialty-care', 4),
    virtual_health: care('virtual-health-subitem', 'Virtual Health', 'Salud virtual', 'virtual-care', 5),
    nurse_line: {
      ...care('nurse-line', 'Nurse Line', 'Línea de enfermería', 'communication-phone', 6), external_link: `${origin}/partner/Nurse Line`,
    },
  },
})

/**
 * A function, so that each request gets a fresh object that configurationsOf can work on without
 * touching a shared one. The emergency banner has a second switch of the same name in features,
 * which is set separately.
 */
const configurations = (): ClientConfigurations => ({
  emergency_banner_settings: {
    enable_emergency_banner: false,
    text: 'If this is an emergency, call 911.', spanish_text: 'Si se trata de una emergencia, llame al 911.',
  },
  live_chat_disabled: false,
  is_menu_config_enabled: false,
  menu_config: [],
  bottom_tab_disabled: false,
  dashboard_tile_count: 6,
})

/**
 * Uses the client's app name, not its company. The line breaks and indentation inside the template
 * have no effect when shown as HTML.
 */
const aboutUs = (name: string) => `
  <h2>About ${name}</h2>
  <p>${name} brings your health records, your care and your benefits together in one place.</p>`

/**
 * Starts empty, so the defaults in the settings hold until the member changes a flag. The update
 * handler writes into the returned object, which works because platform.own hands back the stored
 * one.
 */
const flagsOf = ({ member, platform }: Asked) =>
  platform.own(member, 'modal flags', (): NonNullable<MemberSettings['modal_flags']> => ({}))

export const settings: Handlers = {
  anonymous_settings: { GET: anonymous },
  member_settings: {
    GET: (asked) => {
      // The overlays below build on this result rather than on ofMember, so they also win over
      // what memberSettingsOf puts in.
      const own = memberSettingsOf(asked, { ...ofMember(asked), ...appOf(asked) })
      return {
        ...own, modal_flags: { ...own.modal_flags, ...flagsOf(asked) },
        member_info: { ...own.member_info, is_first_onboarding_todo_completed: asked.member.todos !== 'all' || hasDoneTodo(asked) },
      }
    },
  },
  update_member_preferences: {
    PUT: (asked) => {
      const { body: { display_sensitive_data, modal_flags }, member } = asked
      // Merges, so flags from earlier requests stay unless sent again. A request without
      // modal_flags is fine, as Object.assign skips undefined.
      Object.assign(flagsOf(asked), modal_flags)
      // Tests for undefined and not for truth, so that a member can switch the setting off. A sent
      // false is stored as false, while a request with just modal flags leaves the earlier choice
      // alone.
      if (display_sensitive_data !== undefined) member.profile.display_sensitive_data = !!display_sensitive_data
    },
  },
  client_features: { GET: (asked) => featuresOf(asked, features(asked)) },
  client_configurations: { GET: (asked) => configurationsOf(asked, configurations()) },
  about_us: { GET: (asked) => ({ about_us_content: aboutUs(clientOf(asked).name) }) },
}
