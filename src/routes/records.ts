/*
 * Declares the states of the member's health record: clinical summary, documents, labs, allergies,
 * care needs, family history and assessments. Most entries join an address to a template and a
 * controller, while a few only lead on through `redirectTo`, so that a general address such as
 * `/health-id/` ends at a concrete page. Adding and editing often share one template and
 * controller, and the id in the address is what separates them. `kinfoldSection` names the right a
 * page needs, and can be a list, as for the care needs.
 */
import type { RouteState } from '@/core/routes'
import { forward, toNewEncounter } from './forward'

/** Care needs also open from completed challenges, so the right to journeys is enough. */
const ofCareNeed = ['careNeeds', 'journeys'] as const

/**
 * `array: true` with `value: []` makes a query parameter arrive as a list however often it occurs:
 * no `emptySections` gives [], and a single `emptySections=labs` gives ['labs'], so the controller
 * needs no special case for one value. `report` of `lab_detail` isn't in the address, so it is
 * null after a reload or when a link is opened directly. `/health-id/clinical/share/` and the same
 * path with `{shareId:int}` are separate states, as are the two `/invite-family-member/`
 * addresses. `invite_family_member` has no page of its own: it leads to `family_history` with
 * `isAddFamilyMember` set.
 */
export const records = [
  { name: 'health_id', url: '/health-id/?params&tab', redirectTo: forward('clinical_summary') },
  {
    name: 'clinical_summary', url: '/health-id/clinical/?params&isShowModal&typeOfModal&defaultOption&scrollTo',
    template: 'clinicalSummary', controller: 'ClinicalSummaryCtrl', bottomTabKey: 'MY_HEALTH_TABS',
  },
  { name: 'clinical_summary_encounter', url: '/health-id/clinical/encounters/add/', redirectTo: toNewEncounter },
  {
    name: 'share_clinical_summary', url: '/health-id/clinical/share/?emptySections&params',
    template: 'shareClinicalSummary', controller: 'ShareClinicalSummaryCtrl',
    params: { emptySections: { array: true, value: [] } }, bottomTabKey: 'MY_HEALTH_TABS',
    kinfoldSection: 'clinicalSummaryAll', permission: 'all',
  },
  {
    name: 'download_clinical_summary', url: '/health-id/clinical/download/?emptySections&params',
    template: 'shareClinicalSummary', controller: 'ShareClinicalSummaryCtrl',
    params: { emptySections: { array: true, value: [] } }, bottomTabKey: 'MY_HEALTH_TABS',
    kinfoldSection: 'clinicalSummaryAll', permission: 'all',
  },
  {
    name: 'share_access', url: '/health-id/clinical/share/{shareId:int}/?params', template: 'clinicalShareAccess',
    controller: 'clinicalShareAccessCtrl', wordsNotFound: true,
  },
  {
    name: 'medical_documents', url: '/health-id/clinical/medical/?params&filters&isAddNewDocument&auto_back&doc_type',
    template: 'medicalDocuments', controller: 'MedicalDocumentsCtrl',
    bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'clinicalSummaryAll',
  },
  {
    name: 'medical_doc_share', url: '/medical-doc-share/?params&medicalDocId',
    template: 'medicalDocShare', controller: 'MedicalDocShareCtrl', kinfoldSection: 'clinicalSummaryAll', permission: 'all',
  },
  {
    name: 'medical_doc_share_access', url: '/health-id/medical/share/{shareId:int}/?params',
    template: 'medicalDocShareAccess', controller: 'medicalDocShareAccessCtrl', wordsNotFound: true,
  },
  {
    name: 'health_timeline',
    url: '/health-id/timeline/?id&claimId&medicalHistoryIndex&practice&physician&params&isClaimNumber&category&from&to',
    template: 'healthTimeline', controller: 'HealthTimelineCtrl', params: { category: { array: true, value: [] } },
    bottomTabKey: 'MY_HEALTH_TABS', wordsNotFound: true,
  },
  {
    name: 'labs', url: '/health-id/labs/?params&filterData&labId&newLabs&scrollOffset', template: 'labs',
    controller: 'LabsCtrl', bottomTabKey: 'MY_HEALTH_TABS',
  },
  {
    name: 'lab_detail', url: '/health-id/labs/detail/?params&scrollOffset', template: 'lab_detail',
    controller: 'LabDetailCtrl', params: { report: null }, bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'labs',
    wordsNotFound: true,
  },
  {
    name: 'allergies', url: '/health-id/allergies/?params&isAddNewAllergy', template: 'allergies',
    controller: 'AllergiesCtrl', bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'allergy',
  },
  {
    name: 'add_allergy', url: '/health-id/allergy/add/?params', template: 'addAllergy',
    controller: 'AddEditAllergyCtrl', bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'allergy', permission: 'all',
  },
  {
    name: 'edit_allergy', url: '/health-id/allergy/{allergyId:int}/edit/?params', template: 'addAllergy',
    controller: 'AddEditAllergyCtrl', bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'allergy', permission: 'all',
    wordsNotFound: true,
  },
  {
    name: 'care_need_detail', url: '/care-needs/{careNeedId:int}/?params', template: 'careNeedsDetail',
    controller: 'CareNeedsDetailCtrl', kinfoldSection: ofCareNeed, wordsNotFound: true,
  },
  {
    name: 'care_need_detail_page', url: '/care-need/{careNeedId:int}/?params&isShowModal',
    template: 'careNeedDetailPage', controller: 'CareNeedDetailCtrl', kinfoldSection: ofCareNeed, wordsNotFound: true,
  },
  {
    name: 'care_need_complete', url: '/care-need-complete/{careNeedId:int}/?params', template: 'careNeedComplete',
    controller: 'careNeedCompleteCtrl', kinfoldSection: ofCareNeed, wordsNotFound: true,
  },
  {
    name: 'member_care_plan_detail', url: '/care-plan/{carePlanId:int}/?params&mixpanelName',
    template: 'carePlanDetailPage', controller: 'MemberCarePlanDetailCtrl', kinfoldSection: 'carePlans',
  },
  {
    name: 'family_history', url: '/family-history/?params&isAddFamilyMember&relationId', template: 'familyHistory',
    controller: 'FamilyHistoryCtrl', bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'familyHistory',
  },
  {
    name: 'invite_family_member', url: '/invite-family-member/?params&relationId',
    kinfoldSection: 'familyHistory',
    redirectTo: forward('family_history', { isAddFamilyMember: true }),
  },
  {
    name: 'internal_family_member_survey', url: '/invite-family-member/{fmid:int}/?params',
    template: 'familyMemberSurvey', controller: 'FamilyMemberSurveyCtrl', kinfoldSection: 'familyHistory',
    permission: 'all',
  },
  {
    name: 'family_member_survey', url: '/survey/:uid/:fmid/', template: 'familyMemberSurveyAccess',
    controller: 'familyMemberSurveyAccessCtrl',
  },
  {
    name: 'health_assessments', url: '/assessments-overview/?params', template: 'healthAssessment',
    controller: 'HealthAssessmentsCtrl', bottomTabKey: 'MY_HEALTH_TABS', kinfoldSection: 'healthSurvey',
  },
  { name: 'assessments_overview', url: '/assessments/?params', redirectTo: forward('health_assessments') },
] as const satisfies readonly RouteState[]
