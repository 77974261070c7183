/*
 * Declares the states for support, the knowledge center, programs, affidavits, resources and the
 * explore maps. Most are fixed pairs of template and controller, and many reuse one pair under
 * several addresses, leaving the controller to work from the state and its params. The `affidavit`
 * state is different: its template is an async function that looks at the address and the member's
 * profile before it names a page. Other entries show nothing themselves and go through
 * `redirectTo`, either to a sibling state by way of `forward` or to the live chat and message
 * openers.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { RouteParams, RouteState, TemplateKey } from '@/core/routes'
import { forward, openLiveChat, openProviderMessages } from './forward'

/**
 * Chooses the page for the `affidavit` state from the `type` in the address first and the member's
 * company second. It is passed as a function, not called, in the table below, so the choice is
 * made for a visit and not at load. The profile is awaited before `type` is looked at: even a
 * known type waits for it, and if `getProfile` rejects, no template is chosen at all. The return
 * type holds each name to `TemplateKey`, which matters because the route tests check only
 * templates given as strings.
 */
async function affidavitTemplate({ type }: RouteParams): Promise<TemplateKey> {
  // The types are read from the constants, so the addresses built elsewhere and the cases here can
  // share one spelling. The route accepts `{type:[a-z]+}` only, so a new choice must consist of
  // lower-case letters: a value with a digit, hyphen or capital would not match the address and so
  // would never get this far.
  const { AFFIDAVIT_TYPE_CHOICES: { NICOTINE, RETROHEALTH, TESSALY_AFFIDAVIT }, CLIENT_SLUGS } = OV_CONSTANTS
  // For any other `type`, the member's company decides which statement there is to sign.
  const { client_slug } = await Orvia.services.profileService.getProfile()
  // Compares strictly, and each case returns, so nothing falls through from one to the next. There
  // is no default on purpose of the flow: a type that matches none of the three leaves the switch
  // and reaches the company check below. A known type wins over the company, so a member of any
  // company gets 'nicotineAffidavit' for `NICOTINE.TYPE`.
  switch (type) {
    case NICOTINE.TYPE: return 'nicotineAffidavit'
    case RETROHEALTH.TYPE: return 'retroHealthOptInAffidavit'
    case TESSALY_AFFIDAVIT.TYPE: return 'tessalyWellnessAffidavit'
  }
  // The last resort, which gives a page for any type. A member whose slug equals `TARROW_COMPANY`
  // gets 'wellnessProgramAffidavit'; every other slug, an absent one included, gets
  // 'dunmoreProgramAffidavit'. A further company with its own statement therefore needs a check
  // before this line, or its members are shown the second page.
  return client_slug === CLIENT_SLUGS.TARROW_COMPANY ? 'wellnessProgramAffidavit' : 'dunmoreProgramAffidavit'
}

/**
 * `/programs/nested/` and `/programs/completed/` stay apart from `program_detail` because
 * `{program:int}` takes digits only; a text id there would make them overlap. The knowledge center
 * list pages share one controller and take `category_id` as text, whereas the article pages take
 * `categoryId` or `sectionId` as integers, so the names aren't interchangeable. `displayText` and
 * `icon` of `places` and `valet_list` aren't in the address and are null after a reload. The
 * `demo_` states have a template but no controller. The program and covid resources share
 * templates and controllers, so a change to one shows in both.
 */
export const support = [
  {
    name: 'support', url: '/support/?showOther&params', template: 'support', controller: 'SupportCtrl',
    reloadOnSearch: false,
  },
  {
    name: 'other_support_section', url: '/support/other/?params', template: 'otherSupport',
    controller: 'OtherSupportCtrl',
  },
  {
    name: 'other_support_detail_section', url: '/support/other_details/{index:int}/?params',
    template: 'otherSupportDetail', controller: 'OtherSupportDetailCtrl',
  },
  { name: 'live_chat', url: '/support/live-chat/?params', redirectTo: openLiveChat },
  {
    name: 'support_email', url: '/support-email/?params', template: 'supportEmail', controller: 'SupportEmailCtrl',
    kinfoldSection: 'restrictedSection',
  },
  {
    name: 'support_schedule_call', url: '/support-schedule-call/?params&appointment_type&skipPageEvent',
    template: 'supportScheduleCall', controller: 'SupportScheduleCallCtrl', kinfoldSection: 'restrictedSection',
  },
  {
    name: 'knowledge_center', url: '/knowledge_center/?search&params', template: 'knowledgeCenter',
    controller: 'KnowledgeCenterCtrl',
  },
  {
    name: 'knowledge_center_sections', url: '/knowledge_center/category/{category_id}/sections/?search&params',
    template: 'knowledgeCenter', controller: 'KnowledgeCenterCtrl',
  },
  {
    name: 'knowledge_center_articles',
    url: '/knowledge_center/category/{category_id}/section/{section_id}/articles/?search&{articleId:int}&params',
    template: 'knowledgeCenter', controller: 'KnowledgeCenterCtrl',
  },
  {
    name: 'knowledge_center_article',
    url: '/knowledge_center/category/{categoryId:int}/section/{sectionId:int}/article/{articleId:int}/?params',
    template: 'knowledgeCenterBenefits', controller: 'KnowledgeCenterBenefitsCtrl', kinfoldSection: 'restrictedSection',
  },
  {
    name: 'knowledge_center_benefits', url: '/knowledge-center/my-benefits/{sectionId:int}/articles/?params',
    template: 'knowledgeCenterBenefits', controller: 'KnowledgeCenterBenefitsCtrl', kinfoldSection: 'restrictedSection',
  },
  {
    name: 'programs', url: '/programs/?params', template: 'programs', controller: 'ProgramsCtrl',
    kinfoldSection: 'journeys',
  },
  {
    name: 'program_detail', url: '/programs/{program:int}/?params&isChildProgram', template: 'wellnessPrograms',
    controller: 'programDetailCtrl', kinfoldSection: 'journeys',
  },
  {
    name: 'nested_programs', url: '/programs/nested/?params&program', template: 'nestedPrograms',
    controller: 'NestedProgramsCtrl', kinfoldSection: 'journeys',
  },
  {
    name: 'affidavit', url: '/affidavit/{type:[a-z]+}/?params', template: affidavitTemplate, controller: 'affidavitCtrl',
    kinfoldSection: 'clinicalSummaryAll', permission: 'all',
  },
  {
    name: 'dunmore_program_biometrics', url: '/dunmore-program-biometrics/?params',
    template: 'dunmoreProgramBiometrics', controller: 'DunmoreProgramBiometricsCtrl',
    kinfoldSection: 'clinicalSummaryAll', permission: 'all',
  },
  { name: 'demo_programs', url: '/demo-programs/?params', template: 'demoPrograms' },
  {
    name: 'demo_recommended_programs', url: '/demo-programs/recommended/?params', template: 'recommendedPrograms',
  },
  {
    name: 'demo_in_progress_programs', url: '/demo_programs/in-progress/?params', template: 'inProgressPrograms',
  },
  {
    name: 'demo_completed_programs', url: '/programs/completed/?params', template: 'completedPrograms',
  },
  {
    name: 'demo_sleep_program_results', url: '/demo-programs/sleep-program/results/?params&completedSurvey',
    template: 'sleepProgramResults',
  },
  {
    name: 'demo_sleep_program_survey', url: '/demo-programs/sleep-program/survey/?params',
    template: 'sleepProgramSurvey',
  },
  {
    name: 'demo_roundtrip_program_introduction', url: '/demo-programs/roundtrip/introduction/?params',
    template: 'roundtripProgramIntroduction',
  },
  {
    name: 'demo_everly_well_program_introduction', url: '/demo-programs/everly_well/introduction/?params',
    template: 'everlyWellProgramIntroduction',
  },
  {
    name: 'demo_rx_live_program_introduction', url: '/demo-programs/rx_live/introduction/?params',
    template: 'rxLiveProgramIntroduction',
  },
  {
    name: 'demo_ginger_program_introduction', url: '/demo-programs/ginger/introduction/?params',
    template: 'gingerProgramIntroduction',
  },
  {
    name: 'demo_virta_program_introduction', url: '/demo-programs/virta/introduction/?params',
    template: 'virtaProgramIntroduction',
  },
  {
    name: 'demo_maven_program_introduction', url: '/demo-programs/maven/introduction/?params',
    template: 'mavenProgramIntroduction',
  },
  {
    name: 'lifeworks', url: '/lifeworks/?params', template: 'lifeworks', controller: 'LifeWorksHomeCtrl',
    kinfoldSection: 'teladoc',
  },
  {
    name: 'life_works_sso', url: '/sso/saml/login/pendra/lifeworks/?params&RelayState&jwt_token&internalRedirect',
    template: 'lifeworksSSO', controller: 'LifeWorksCtrl', kinfoldSection: 'teladoc',
  },
  {
    name: 'programs_resource_category_list', url: '/program-resources/?params', template: 'resourceCategoryList',
    controller: 'ResourceCategoryListCtrl',
  },
  {
    name: 'resource_category', url: '/program-resources/category/?params&categoryId', template: 'resourceCategory',
    controller: 'ResourceCategoryCtrl',
  },
  {
    name: 'resource_detail', url: '/program-resources/resource/?params&resourceId', template: 'resourceDetail',
    controller: 'ResourceCtrl',
  },
  {
    name: 'program_resources', url: '/program-resources/all/?params',
    redirectTo: forward('programs_resource_category_list'),
  },
  {
    name: 'program_resources_category_list', url: '/program-resources/categories/?params',
    redirectTo: forward('programs_resource_category_list'),
  },
  { name: 'covid', url: '/covid/?params', redirectTo: forward('covid_resource_category_list') },
  {
    name: 'covid_resource_category_list', url: '/covid/resources/?params', template: 'resourceCategoryList',
    controller: 'ResourceCategoryListCtrl',
  },
  {
    name: 'covid_resource_category', url: '/covid/resources/category/?params&categoryId', template: 'resourceCategory',
    controller: 'ResourceCategoryCtrl',
  },
  {
    name: 'covid_resource', url: '/covid/resources/resource/?params&resourceId', template: 'resourceDetail',
    controller: 'ResourceCtrl',
  },
  { name: 'covid_content', url: '/covid/content/?params', template: 'covidContent', controller: 'CovidContentCtrl' },
  {
    name: 'covid_detail', url: '/covid/content/detail/?params&contentId', template: 'covidContentDetail',
    controller: 'CovidContentDetailCtrl', wordsNotFound: true,
  },
  {
    name: 'explore', url: '/explore/?params&search&{triggerSearch:bool}', template: 'explore',
    controller: 'GozioExploreCtrl', bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'favorites', url: '/explore/favorites/?params&search', template: 'favoritesListPage',
    controller: 'GozioExploreCtrl', bottomTabKey: 'EXPLORE_TABS', kinfoldSection: 'doctors',
  },
  {
    name: 'places', url: '/places/?params&groupingId&locationCategory&textRaw&parentId', template: 'places',
    controller: 'PlacesCtrl', params: { displayText: null, icon: null }, bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'place_profile', url: '/places/{placeId}/?params&destinationReached', template: 'locationDetail',
    controller: 'LocationProfileCtrl', bottomTabKey: 'EXPLORE_TABS', kinfoldSection: 'doctors',
  },
  {
    name: 'valet_list', url: '/valet-list/?params&groupingId&locationCategory&textRaw&parentId', template: 'places',
    controller: 'PlacesCtrl', params: { displayText: null, icon: null }, bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'indoor_map_list', url: '/indoor-map-list/?params&groupingId&locationCategory&textRaw&parentId',
    template: 'places', controller: 'PlacesCtrl', bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'save_my_spot', url: '/save-my-spot/?params&groupingId&locationCategory&textRaw&parentId',
    template: 'saveMySpot', controller: 'PlacesCtrl', bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'transportation', url: '/transportation/?params', template: 'transportation',
    controller: 'TransportationCtrl', bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'view_parking_image', url: '/transportation/parking-photo/?params&hospitalId&{camera:bool}',
    template: 'gozioViewParkingImage', controller: 'ViewParkingImageCtrl', bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'indoor_map', url: '/indoor-map/?params&placeId&name', template: 'indoorMap', controller: 'IndoorMapCtrl',
    bottomTabKey: 'EXPLORE_TABS',
  },
  {
    name: 'indoor_map_navigation', url: '/indoor-map/navigation/?params&placeId', template: 'indoorMap',
    controller: 'IndoorMapCtrl', bottomTabKey: 'EXPLORE_TABS',
  },
  { name: 'providers', url: '/providers/?params', template: 'providers', controller: 'GozioCtrl' },
  { name: 'route_preview', url: '/route-preview/?params', template: 'routePreview', controller: 'GozioCtrl' },
  { name: 'location_details', url: '/location-details/?params', template: 'locationDetails', controller: 'GozioCtrl' },
  // Messages are in the client's patient portal, which opens in a browser of its own.
  { name: 'provider_messages', url: '/provider-messages/?params', redirectTo: openProviderMessages },
] as const satisfies readonly RouteState[]
