/*
 * Declares the states for finding, adding and showing doctors and facilities, together with the
 * symptom search and virtual care pages. Each entry is plain data that ties an address to a
 * template and a controller, or to a redirect; nothing is registered here. The tab key comes about
 * in one of three ways: a literal, a value picked once from the edition, or a function of the
 * visit's own params. Where entries share a controller, as the doctor searches do, the state name
 * and the params tell the visits apart.
 */
import { THEME_CONSTANTS } from '@/core/edition'
import type { RouteParams, RouteState } from '@/core/routes'
import { forward } from './forward'

/**
 * Picked once, when the module loads, so it stays the same for the whole session and can't depend
 * on the visit. An edition whose APP_PORTAL is 'velmont' puts the add, edit and speciality forms
 * under 'MY_HEALTH_TABS'; any other value gives 'DOCTORS_TAB'.
 */
const providerFormTabs = THEME_CONSTANTS.APP_PORTAL === 'velmont' ? 'MY_HEALTH_TABS' : 'DOCTORS_TAB'
/**
 * A function, because the same profile page belongs to different tabs depending on how it was
 * reached. The strict comparison lets only the boolean true choose 'MY_HEALTH_TABS': `{ mrcFlow:
 * false }`, `{}` and even the text 'true' all give 'DOCTORS_TAB'. The addresses therefore declare
 * `{mrcFlow:bool}`, so that the query text arrives as a boolean.
 */
const profileTabs = ({ mrcFlow }: RouteParams) => mrcFlow === true ? 'MY_HEALTH_TABS' : 'DOCTORS_TAB'

/**
 * Spread into both `doctor_profile` and `facility_profile`, so a change here reaches both pages.
 * `locationText` isn't part of either address: it can be handed over on navigation but is null
 * when the page is opened from its address. `as const` keeps the template and controller names as
 * literal types instead of widening them to string.
 */
const profile = { template: 'doctorProfile', controller: 'DoctorProfileCtrl', params: { locationText: null } } as const

/**
 * Check overlapping addresses before changing a pattern. `/doctor/add/` can't be taken for a
 * profile, because `{doctorId:int}` accepts digits only. `/facility/add/` fits both `{page:add}`
 * and `{facilityId:string}`, and the route tests expect `facility_add_edit` to win. Names under
 * `params` that also stand in the address, such as `zipcode`, get a default there; others, such as
 * `index`, travel outside the address. An entry without `kinfoldSection`, such as `nice_work`,
 * must be listed in the tests as open on purpose or belong to one of the sign-in exception lists.
 */
export const providers = [
  {
    name: 'doctors_list', url: '/doctors/?params&providerData&openTypeAhead&{isVirtual:bool}', template: 'findADoctor',
    controller: 'FindADoctorCtrl', bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'doctors',
  },
  {
    name: 'find_a_doctor',
    url: '/find-a-doctor/?providerData&userData&params&{doctorsOnly:bool}&openTypeAhead&mixPanelType&{isCovidVaccineFlow:bool}&{clientProvidersOnly:bool}&{isVirtual:bool}&viewFilter',
    template: 'findADoctor', controller: 'FindADoctorCtrl', bottomTabKey: 'DOCTORS_TAB',
    kinfoldSection: 'doctors',
  },
  {
    name: 'find_a_doctor_mrc_flow',
    url: '/connect-your-provider/?providerData&params&{doctorsOnly:bool}&openTypeAhead&mixPanelType&{clientProvidersOnly:bool}&{isVirtual:bool}',
    template: 'findADoctor', controller: 'FindADoctorCtrl', bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'doctors',
  },
  {
    name: 'add_doctor_suggestion',
    url: '/doctor-add/suggestions/?params&speciality&doctorsOnly&providerData&{isAddingDoctor:bool}&search',
    template: 'addDoctorSuggestion', controller: 'FindADoctorCtrl', params: { index: 0 }, bottomTabKey: 'DOCTORS_TAB',
    kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'add_doctor_facility', url: '/add-doctor-facility/?params&doctorFacilityData&doctorsOnly',
    template: 'addDoctorFacility', controller: 'AddDoctorFacilityCtrl', bottomTabKey: providerFormTabs,
    kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'doctor_add', url: '/doctor/add/?params&doctorFirstName&doctorLastName&zipcode', template: 'addEditDoctor',
    controller: 'AddEditDoctorCtrl', data: { selectedSpecialties: null },
    bottomTabKey: providerFormTabs, kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'doctor_edit', url: '/doctor/edit/{doctorId:int}/?params', template: 'addEditDoctor',
    controller: 'AddEditDoctorCtrl',
    data: { selectedSpecialties: null }, bottomTabKey: providerFormTabs, kinfoldSection: 'doctors',
    permission: 'all',
  },
  {
    name: 'facility_add_edit', url: '/facility/{page:add}/?facilityId&facilityName&zipcode&params', template: 'addEditFacility',
    controller: 'AddEditFacilityCtrl',
    params: { page: 'add', facilityId: null, facilityName: null, zipcode: null },
    data: { selectedSpecialties: null }, bottomTabKey: providerFormTabs, kinfoldSection: 'doctors',
    permission: 'all',
  },
  {
    name: 'select_speciality',
    url: '/medical/select-speciality/?params&doctorsOnly&providerData&specialityList&nextState&multiSelect&allowEmpty',
    template: 'selectSpeciality', controller: 'SelectSpecialityCtrl', bottomTabKey: providerFormTabs,
    kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'doctor_profile',
    url: '/doctor/{doctorId:int}/?userData&portalLogin&isOpenMrcModal&{avoidPromptLogin:bool}&insurances&{mrcFlow:bool}&{openBookAppointmentModal:bool}&{isCovidVaccineFlow:bool}&{useNpi:bool}&{searchPositionDistance:string}&{searchPositionLatitude:string}&{searchPositionLongitude:string}&params',
    ...profile, bottomTabKey: profileTabs, kinfoldSection: 'doctors',
  },
  {
    name: 'facility_profile',
    url: '/facility/{facilityId:string}/?userData&params&{covidOnly:bool}&portalLogin&isOpenMrcModal&{avoidPromptLogin:bool}&{mrcFlow:bool}&{isCovidVaccineFlow:bool}&{useAlias:bool}&{openBookAppointmentModal:bool}&referrer&{searchPositionDistance:string}&{searchPositionLatitude:string}&{searchPositionLongitude:string}&{isBookableOnline:bool}',
    ...profile, bottomTabKey: profileTabs, kinfoldSection: 'doctors',
  },
  {
    name: 'rezirire_search', url: '/find-care-search/?params&id', template: 'reziRireSearch',
    controller: 'reziRireSearchCtrl', params: { id: null }, bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'search_care', url: '/find-care/search-care/?{isSymptomChecker: bool}', template: 'symptomChecker',
    controller: 'reziRireCtrl', bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'symptom_checker', url: '/find-care/symptom-checker/',
    redirectTo: forward('search_care', { isSymptomChecker: true }),
  },
  {
    name: 'confirm_your_doctor', url: '/confirm-your-providers/?params&{onboardingFlow:bool}&points',
    template: 'confirmYourDoctors', controller: 'ConfirmYourDoctorsCtrl', kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'nice_work', url: '/nice-work/?params&{onboardingFlow:bool}&points&{providerId:int}&{isFacility:bool}',
    template: 'niceWork', controller: 'NiceWorkCtrl',
  },
  {
    name: 'have_emergency', url: '/medical/emergency/?params', template: 'haveEmergency',
    controller: 'HaveEmergencyCtrl', bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'procedure_price_compare', url: '/procedure-price-compare/?params', template: 'pricingCompare',
    controller: 'PricingCompareCtrl', bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'virtual_health', url: '/medical/virtual-health/?params', template: 'virtualHealth',
    controller: 'VirtualHealthCtrl', bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'teladoc',
  },
  {
    name: 'virtual_health_program', url: '/medical/virtual-health/{id:int}/?params', template: 'virtualHealthProgram',
    controller: 'VirtualHealthProgramCtrl', bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'teladoc', wordsNotFound: true,
  },
  {
    name: 'talk_to_doctor', url: '/talk-to-doctor/?params&data', template: 'talkToDoctor',
    controller: 'TalkToDoctorCtrl', bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'teladoc',
  },
  {
    name: 'teladoc_redirect', url: '/talk-to-doctor/redirect/?params', template: 'teladocRedirect',
    controller: 'teladocRedirectCtrl', kinfoldSection: 'teladoc',
  },
  {
    name: 'teladoc_restricted', url: '/talk-to-doctor/restricted/?params', template: 'kinfoldNoAccess',
    controller: 'KinfoldNoAccessCtrl',
  },
  {
    name: 'telemedicine_partner_error', url: '/talk-to-doctor/partner-error/?params', template: 'telemedicinePartnerError',
    controller: 'telemedicinePartnerErrorCtrl', params: { previousStateName: null },
  },
] as const satisfies readonly RouteState[]
