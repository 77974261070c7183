// What the server decides for this client and this member. Every field may be absent.

export interface AppUrls {
  app_store_url?: string
  play_store_url?: string
  webapp_domain?: string
  onboarding_video_url?: string
}

export interface ThrottleModalSettings {
  throttle_feature_flag?: boolean
  /** Number of failures that each show a dialog. After that the app freezes. */
  failure_threshold?: number
  /** Seconds for which the app is frozen. */
  recovery_timeout?: number
  /**
   * Joined with -1 and 0 when applied: [500] from the server becomes [500, -1, 0] in `rootScope`,
   * so this list alone isn't the full set.
   */
  expected_exception_status_codes?: number[]
}

export interface QuestionnaireConstants {
  /**
   * Values may be numbers or text. `===` between 1 and "1" fails, so bring both sides to one type
   * before comparing.
   */
  member_question_types?: Record<string, number | string>
  dependency_operators?: Record<string, number | string>
  title_texts?: { quiz_text?: string }
  /** Route names for links in questionnaires, by `redirect_state`. */
  resource_states_map?: Record<string, string>
}

export interface AppRatingSettings {
  show_app_rating_prompt?: boolean
  android_allowed?: boolean
  store_details?: { ios_app_id?: string, play_store_url?: string }
  ios_review_type?: string
  android_review_type?: string
  extra_preference?: Record<string, unknown>
}

/**
 * Requested once, then applied again from the cache for each caller. After a member's settings
 * have arrived, applying these again must not put this `app_name` or `kinfold_term` back in place
 * of the client's.
 */
export interface AnonymousSettings {
  app_name?: string
  parent_company_name?: string
  app_urls?: AppUrls
  support_email?: string
  questionnaire_constants?: QuestionnaireConstants
  reward_timeline_page_size?: number
  /**
   * `ClientInfo` has its own term. When that is absent, `keepMemberSettings` falls back to the
   * constant default and not to this one.
   */
  kinfold_term?: string
  age_of_consent?: number
  image_max_size?: number
  language_switcher_disabled?: boolean
  /**
   * `ClientConfigurations` has the same switch. With true here and null there the chat stays off,
   * whichever answer comes first; with false here and true there it is off too.
   */
  live_chat_disabled?: boolean
  disable_recaptcha?: boolean
  new_tos_policy_effective_date?: string
  new_tos_policy_published_date?: string
  throttle_modal_settings?: ThrottleModalSettings
  app?: { rating?: AppRatingSettings }

  guest_access_enabled?: boolean
  guest_menu_config?: ClientMenuItem[]
  guest_access_permissions?: Record<string, boolean>

  enable_mixpanel?: boolean
  enable_analytics_service?: boolean
  send_events_to_mixpanel?: boolean
  send_events_to_analytics?: boolean
  analytics_service_base_url?: string
  mobile_app_banner_enabled?: boolean
  /** Facility code for urgent-care bookings, and for moved appointments that have none of their own. */
  solv_registration_mrn?: string

  /** Whether each sign-in flow is open, by the flow's name. */
  user_authentication_flow_enabled?: Record<string, boolean>
  allowed_registration_state_codes?: string[]
  enable_driver_license_scan?: boolean
  mastercard_idp?: boolean
  user_registration_type?: number | string
  employee_id_registration?: { enabled?: boolean, employee_id_length?: number }
}

/**
 * `applyMemberSettings` puts the whole object into `rootScope` and two of its flags beside it.
 * Those two are copies: changing the object later doesn't change them.
 */
export interface MemberPermissions {
  journey_permission?: boolean
  kinfold_permission?: boolean
  rewards_permission?: boolean
  points_permission?: boolean
  talk_to_counsellor_permission?: boolean
  /**
   * Repeats two names from the level above. The type doesn't tie them together, so code that reads
   * one level can't assume that the other agrees.
   */
  reward_system_permission?: {
    rewards_permission?: boolean
    points_permission?: boolean
    level_rank_permission?: boolean
    badge_permission?: boolean
  }
}

/**
 * Used for the single `telemedicine_partner`. The list `telemedicine_partners` holds
 * `VirtualHealthProgram` records instead, which have an `id` and no `phone`, so code for one shape
 * doesn't fit the other.
 */
export interface TelemedicinePartner {
  name?: string
  integration_type?: string
  account_url?: string
  consultation_url?: string
  phone?: string
  phone_text?: string
  account_button_text?: string
  consultation_button_text?: string
}

/** What a partner of the client offers by phone or video. */
export interface VirtualHealthProgram {
  id: number
  /** The partner's slug. */
  name: string
  display_name?: string
  /** Untranslated name, for analytics. */
  raw_name?: string
  /** Clock times like "09:00 AM"; without any the program is always open. */
  availability?: { day: string, time_start: string, time_end: string, timezone: string }[]
  redirection_method?: number | string
  is_sso_enabled?: boolean
  account_url?: string
  account_button_text?: string
  account_button_text_raw?: string
  account_button_prefix?: string
  /** An absolute address, or a path of this app. */
  consultation_url?: string
  consultation_button_text?: string
  consultation_button_text_raw?: string
  consultation_button_prefix?: string
  android_package_name?: string
  android_url_scheme?: string
  ios_url_scheme?: string
  app_store_link?: string
  /** May come as a decimal text, like "0.00". */
  computed_price?: number | string
  details_description?: string
  availability_title?: string
  availability_text?: string
  response_title?: string
  response_description?: string
  instructions_title?: string
  instructions?: { instruction_description: string }[]
  details_bottom_text?: string
  partner?: {
    launch_logo?: string
    launch_description?: string
    details_top_title?: string
    details_logo?: string
    details_description_title?: string
  }
}

export interface ClientInfo {
  name?: string
  display_name?: string
  type_of_client?: string
  kinfold_term?: string
  /** Address of the client's patient portal. */
  base_client_url?: string
  is_profile_editable?: boolean
  /**
   * Absent and null end up alike, as null in `rootScope`. An empty text isn't replaced there,
   * since `??` lets it through.
   */
  primary_care_call?: string | null
  covid_19_external_urls?: string
  way_finding?: boolean
  disable_claims_financials_page?: boolean
  sharing_claim_enabled?: boolean
  hide_single_program_list_page?: boolean
  /**
   * Keys are in camel case here but in snake case in `billing_faq_article_ids` below, `categoryId`
   * against `category_id`, so the two objects aren't interchangeable.
   */
  eap_program_article?: { categoryId?: number, sectionId?: number, articleId?: number }
  knowledge_centre_settings?: {
    billing_faq_article_ids?: { category_id?: number, section_id?: number, article_id?: number }
  }
  telemedicine_partners?: VirtualHealthProgram[]
  telemedicine_partner?: TelemedicinePartner
  virtual_health_launch_name?: string
  /** 0 shows the client's own network. */
  provider_network_display?: number
  client_specific_support_enabled?: boolean
  client_support_phone?: string
  client_support_email?: string
  other_support_button_text?: string
}

/**
 * These fields are all required, unlike those of `MemberSettings`. The list that holds the
 * services may itself be absent, and then `rootScope.allowedExternalCalendarServices` is
 * undefined, not empty.
 */
export interface ExternalCalendarService { id: string, display_text: string, open_external_url: boolean }

export interface MemberSettings {
  app_name?: string
  parent_company_name?: string
  /**
   * Null is allowed beside absent. `?.` turns both into undefined, so the flags in `rootScope` are
   * then undefined rather than false.
   */
  member_permissions?: MemberPermissions | null
  client_info?: ClientInfo
  member_info?: {
    /**
     * Kept in `appStorage` for the length of a session, and not written if the member signs out
     * before the answer arrives.
     */
    health_journey_id?: number
    is_first_onboarding_todo_completed?: boolean
    is_reward_targeted?: boolean
    /** The member has providers already. */
    resultsFound?: boolean
  }
  my_benefits_section_id?: number
  allowed_external_calendar_services?: ExternalCalendarService[]
  image_max_size?: number
  pill_image_max_size?: number
  has_eligible_program_resources?: boolean
  display_commitment_form?: boolean
  display_share_data_with_client_toggle?: boolean
  modal_flags?: { hide_health_information_modal?: boolean }
  /** Notices above sections of the app, by section. */
  banner_section?: Record<string, { text: string, redirect_url?: string }>

  /**
   * Absent means on. The check is `!== false`, so undefined and null both give `hasSymptomChecker`
   * true.
   */
  symptom_checker_enabled?: boolean
  protocol_engine_enabled?: boolean
  /**
   * A negative switch: when absent it is falsy, so a plain truth test leaves the feature open. The
   * two below work alike.
   */
  urgent_care_appointment_booking_disabled?: boolean
  vaccine_flow_disabled?: boolean
  vaccine_booking_disabled?: boolean
  covid_visit_reason_codes?: { vaccine_one_code?: string[], vaccine_two_code?: string[] }
  /** Days between two doses. */
  pfizer_offset?: number | null
  moderna_offset?: number | null

  is_mychart_integration_enabled?: boolean
  client_mychart_integration_request_url?: string
  mychart_settings?: { enable_mychart_modal_at_todo?: boolean }
  /** Outside addresses that replace tiles of the patient portal, by tile. */
  mychart_programs_resources_redirection_mapping?: Record<string, string>
}

export interface CareProviderSetting {
  id: string
  title: string
  translated_title?: string
  enabled?: boolean
  order?: number
  icon?: string
  mixpanel_event?: string
  external_link?: string
  provider_search_filters?: Record<string, boolean>
}

/**
 * `clientFeatures()` resolves even when its request fails: a 403 gives `{ status: 403 }`, whereas
 * `memberDynamicSettings()` rejects. Callers that don't look at `status` see each switch as
 * absent, not as false.
 */
export interface ClientFeatures {
  /** Status of a failed request. Then all other fields are missing. */
  status?: number
  general_settings?: {
    /**
     * False takes the emergency banner away even if `ClientConfigurations` leaves its own switch
     * null. When this request fails the banner stays, as the client's wish is then unknown.
     */
    enable_emergency_banner?: boolean
    enable_about_us_app_info?: boolean
    age_of_consent?: number
    enable_call_to_schedule?: boolean
    enable_find_care_search?: boolean
    enable_insurance_on_find_care_search_page?: boolean
  }
  contact_information?: { phone_dc?: string, phone_md?: string }
  appointments?: {
    enable_scheduling_for_others?: boolean
    enable_in_app_scheduling?: boolean
    enable_insurance_upload_on_pre_visit_form?: boolean
  }
  /** `disabled_pages`: full addresses of pages closed to guests. */
  guest_user_settings?: { disabled_pages?: string[], disable_support_section?: boolean }
  covid_vaccine_tracker?: { disabled?: boolean, disable_hero_carousel_tile?: boolean }
  /**
   * The index signature has to admit undefined because the optional `all` must fit it too.
   */
  covid_vaccine_scheduling_settings?: { all?: boolean, [kind: string]: boolean | undefined }
  vaccine_appointment_flow?: { disabled?: boolean }
  mychart?: {
    enabled?: boolean
    mychart_org_name?: { long_version?: string, short_version?: string }
    tile_language_mapping?: Record<string, string>
    data_tile_base_url?: string
  }
  journey_settings?: {
    objective_name?: string
    associated_quiz_name?: string
    show_level_and_stages?: boolean
    show_modals?: boolean
    journey_detail_page_name?: string
  }
  labs?: { hide_physicians?: boolean }
  clinical_summary_settings?: Record<string, { providers?: { hide?: boolean } }>
  referral_program?: { referral_program_enabled?: boolean }
  /** Milliseconds. */
  hero_carousel_slide_interval?: number
  provider_search?: {
    default_search_location?: {
      enable_zipcode?: boolean
      enable_state_city?: boolean
      arguments?: { zipcode?: string, city?: string, state?: string }
      distance?: number
    }
    client_specifications?: {
      show_client_providers_only?: boolean
      hide_favorite_icon_on_search_results_page?: boolean
      default_distance?: number
    }
  }
  provider_search_filters?: Record<string, boolean>
  care_provider_settings?: Record<string, CareProviderSetting>
}

/**
 * A tree: `sub_items` holds items of this same type, so code that walks a whole menu must recurse.
 * Fields beyond the three named are `unknown` and need narrowing before use, and a misspelt field
 * name gives `unknown` instead of a missing-property error.
 */
export interface ClientMenuItem { id: string, title?: string, sub_items?: ClientMenuItem[], [field: string]: unknown }

export interface ClientConfigurations {
  emergency_banner_settings?: { enable_emergency_banner?: boolean, text?: string, spanish_text?: string }
  live_chat_disabled?: boolean
  is_menu_config_enabled?: boolean
  menu_config?: ClientMenuItem[]
  bottom_tab_disabled?: boolean
  dashboard_tile_count?: number
}

export interface AboutUs { about_us_content?: string }
