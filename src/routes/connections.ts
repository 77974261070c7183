/*
 * Maps the addresses for health data sources, medical record connections, portal credentials and
 * the embedded pages under /mychart/. Most entries name a screen, while a few old addresses hold a
 * redirect built by `forward`. `forward` runs once, while the table is built, and returns the
 * function that later turns the given parameters into a target state. It also sets `leadsTo` on
 * that function, so the target can be read without calling it. Targets are plain strings: after
 * renaming a state here, change the `forward` calls that name it too.
 */
import type { RouteState } from '@/core/routes'
import { forward } from './forward'

/**
 * `health_data` and `activity_add` open `my_fitness` with `isAddHealthData: true`. `forward`
 * spreads its extra values last, so they win over a parameter of the same name: `{ params: 'x' }`
 * becomes `{ params: 'x', isAddHealthData: true }`. `provide_portal_credentials` differs from its
 * target by the final "s" and repeats the target's query list, because a parameter it didn't
 * declare would not reach the redirect. `portalName` is in no address, so it is null unless the
 * caller passes it. The twelve `IframeCtrl` routes share template and query parameters; they
 * differ in name, path and `bottomTabKey`, which `symptomchecker` leaves out.
 */
export const connections = [
  {
    name: 'my_fitness', url: '/health-id/fitness/?params&isAddHealthData', template: 'connectedHealth',
    controller: 'MyFitnessCtrl', bottomTabKey: 'MY_HEALTH_TABS',
  },
  {
    name: 'sources', url: '/health-id/sources/?params&isAddHealthData', template: 'connectedHealth',
    controller: 'MyFitnessCtrl', bottomTabKey: 'MY_HEALTH_TABS',
  },
  {
    name: 'my_fitness_detail',
    url: '/my-health/fitness_detail/?view&isOpenAddDataPointModal&isAddHealthData&isShowAllDataModal&params',
    template: 'connectedHealth', controller: 'MyFitnessCtrl', bottomTabKey: 'MY_HEALTH_TABS',
  },
  { name: 'health_data', url: '/health-id/all/?params', redirectTo: forward('my_fitness', { isAddHealthData: true }) },
  {
    name: 'activity_add', url: '/health-id/activity/add/?params',
    redirectTo: forward('my_fitness', { isAddHealthData: true }),
  },
  {
    name: 'medical_sources', url: '/health-id/medical-sources/?params', template: 'medicalSources',
    controller: 'MedicalSourceCtrl', kinfoldSection: 'myFitness',
  },
  {
    name: 'medical_connection_list',
    url: '/medical-record-connections/?tab&params&filters&portalCredentialAdded&showModals&isOpenMrcModal&physicianId&facilityId&newConnectionsCount&isFinalState&alreadyConnectedConnection&{tfaRejectedConnection:bool}&{goodNews:bool}',
    template: 'medicalConnectionList', controller: 'MedicalConnectionListCtrl', bottomTabKey: 'MY_HEALTH_TABS',
    kinfoldSection: 'doctors',
  },
  {
    name: 'medical_connection_detail', url: '/medical-record-connections/{connectionId:int}/?params',
    template: 'medicalConnectionDetail', controller: 'MedicalConnectionDetailCtrl', bottomTabKey: 'MY_HEALTH_TABS',
    kinfoldSection: 'doctors',
  },
  {
    name: 'medical_record_authorize',
    url: '/medical-record-connections/authorize/{providerId:int}/?params&{isFacility:bool}&{reAuthorize:bool}',
    template: 'medicalRecordAuthorization', controller: 'MedicalRecordAuthorizationCtrl',
    bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'medical_record_share_access', url: '/connections/authorization/share/{shareId:int}/?params',
    template: 'medicalRecordShareAccess', controller: 'MedicalRecordShareAccessCtrl', wordsNotFound: true,
  },
  {
    name: 'portal_doctors_list',
    url: '/doctor/portals/?params&connectionList&providerId&allAffectedConnections&{isFacility:bool}&newConnectionsCount&isLab&{goodNews:bool}',
    template: 'portalDoctorList', controller: 'PortalDoctorsCtrl', kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'mrc_walkthrough',
    url: '/mrc-walkthrough/?params&connectionList&providerId&allAffectedConnections&isMoreConnections&{isProviderCredentialsFlow:bool}&affectedConnections&{isFacility:bool}',
    template: 'mrcWalkthrough', controller: 'MRCWalkthroughCtrl', params: { portalName: null }, kinfoldSection: 'doctors',
    permission: 'all',
  },
  {
    name: 'provide_portal_credential',
    url: '/medical-record/portal-credentials/?params&connectionList&providerId&allAffectedConnections&isMoreConnections&affectedConnections&connectionId&{isFacility:bool}',
    template: 'providePortalCredentials', controller: 'ProvidePortalCredentialsCtrl', bottomTabKey: 'DOCTORS_TAB',
    kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'provide_portal_credentials',
    url: '/provide-portal-credentials/?params&connectionList&providerId&allAffectedConnections&isMoreConnections&affectedConnections&connectionId&{isFacility:bool}',
    redirectTo: forward('provide_portal_credential'),
  },
  {
    name: 'mychart', url: '/mychart/?params&tileState&iframeKey&myChartError', template: 'mychart',
    controller: 'MyChartCtrl',
  },
  {
    // Page for the in-app browser, which gets its cookies for the patient portal here.
    name: 'mychart_mobile_init', url: '/mychart-mobile-init/', template: 'mychart_mobile_init',
  },
  {
    name: 'medrefill', url: '/mychart/medrefill/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'MEDICATION_TABS',
  },
  {
    name: 'evisit', url: '/mychart/evisit/?iframeKey&referer&params', template: 'iframe', controller: 'IframeCtrl',
    bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'symptomchecker', url: '/mychart/symptomchecker/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl',
  },
  {
    name: 'patientestimates', url: '/mychart/patientestimates/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'CLAIMS_TABS',
  },
  {
    name: 'financialAssistance', url: '/mychart/financialAssistance/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'CLAIMS_TABS',
  },
  {
    name: 'accountsummary', url: '/mychart/accountsummary/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'CLAIMS_TABS',
  },
  {
    name: 'appointments', url: '/mychart/appointments/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'messages', url: '/mychart/messages/?iframeKey&referer&params', template: 'iframe', controller: 'IframeCtrl',
    bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'scheduling', url: '/mychart/scheduling/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'letters', url: '/mychart/letters/?iframeKey&referer&params', template: 'iframe', controller: 'IframeCtrl',
    bottomTabKey: 'MY_HEALTH_TABS',
  },
  {
    name: 'growthchart', url: '/mychart/growthchart/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'MY_HEALTH_TABS',
  },
  {
    name: 'questionnaire', url: '/mychart/questionnaire/?iframeKey&referer&params', template: 'iframe',
    controller: 'IframeCtrl', bottomTabKey: 'MY_HEALTH_TABS',
  },
] as const satisfies readonly RouteState[]
