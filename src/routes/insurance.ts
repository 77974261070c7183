import type { RouteState } from '@/core/routes'
import { OV_CONSTANTS } from '@/core/constants'

export const insurance: RouteState[] = [
  {
    name: 'claims_financials', url: '/claims-financials/?selectedMember&params&isConnectNewInsurance',
    template: 'claimsFinancials', controller: 'ClaimsFinancialsCtrl', bottomTabKey: 'CLAIMS_TABS',
  },
  // NOTE Sets the translated page title; back leads to claims_financials unless the back record names a state.
  { name: 'claims_help', url: '/claims-help/', template: 'claimsHelp' },
  {
    name: 'claim_detail', url: '/claim-detail/?claimIds&date&medicalHistoryIndex&showHistoricClaim&fromId&toId&params',
    template: 'claimDetail', controller: 'ClaimDetailCtrl',
    params: { claimIds: { array: true, value: null }, selectedMember: OV_CONSTANTS.FAMILY_TEXT }, reloadOnSearch: false,
    bottomTabKey: 'CLAIMS_TABS', kinfoldSection: 'claims',
  },
  // NOTE Where claim_detail leads while the flag useEOBMfe is on.
  {
    name: 'claims_list', url: '/claims-list/?claimIds&date&medicalHistoryIndex&showHistoricClaim&fromId&toId&params',
    template: 'claimDetail', controller: 'ClaimDetailCtrl',
    params: { claimIds: { array: true, value: null }, selectedMember: OV_CONSTANTS.FAMILY_TEXT }, reloadOnSearch: false,
    bottomTabKey: 'CLAIMS_TABS', kinfoldSection: 'claims',
  },
  // NOTE Goes at once to claim_detail with the same params.
  { name: 'claim_list', url: '/claim-list/?params' },
  {
    name: 'claim_eob_doc', url: '/claim-detail/eob/{claimID:string}/?isClaimOwner&params&filters',
    template: 'claimEobDoc', controller: 'claimEobDocCtrl', params: { pdfUrl: null, isClaimNumber: null },
    kinfoldSection: 'claims',
  },
  {
    name: 'eob_share_access', url: '/claim/eob-share/{shareId:int}/?params', template: 'eobShareAccess',
    controller: 'eobShareAccessCtrl',
  },
  {
    name: 'billing_insurance', url: '/billing-insurance/?params', template: 'billingInsurance',
    controller: 'BillingInsuranceCtrl',
  },
  {
    name: 'insurance_status', url: '/insurance-status/?params&member_id&status', template: 'insuranceStatus',
    controller: 'insuranceStatusCtrl',
  },
  {
    name: 'insurance_payors', url: '/insurance-payors/?params&isAddNewInsurance&memberPayorId',
    template: 'insurancePayors', controller: 'InsurancePayorsCtrl', bottomTabKey: 'CLAIMS_TABS',
    kinfoldSection: 'claims', permission: 'all',
  },
  // NOTE Goes at once to insurance_payors with the same params and isAddNewInsurance true.
  { name: 'insurance_payor_add', url: '/insurance-payors/add/?params', kinfoldSection: 'claims', permission: 'all' },
  // NOTE Goes at once to insurance_payors with the same params, isAddNewInsurance true and memberPayorId from insurancePayorId.
  {
    name: 'insurance_payor_edit', url: '/insurance-payors/{insurancePayorId:int}/edit/?params',
    kinfoldSection: 'claims', permission: 'all',
  },
  {
    name: 'add_insurance_plan', url: '/add-insurance-plan/?params', template: 'addEditInsurancePlan',
    controller: 'AddEditInsuranceCtrl', bottomTabKey: 'CLAIMS_TABS',
  },
  {
    name: 'edit_insurance_plan', url: '/edit-insurance-plan/?params&memberPayorId&memberPlanId',
    template: 'addEditInsurancePlan', controller: 'AddEditInsuranceCtrl', bottomTabKey: 'CLAIMS_TABS',
  },
  {
    name: 'plan_benefits', url: '/plan-benefits/?params&planIndex&isAddNewInsurance', template: 'planBenefits',
    controller: 'PlanBenefitsCtrl', bottomTabKey: 'CLAIMS_TABS',
  },
  {
    name: 'plan_benefits_documents', url: '/plan-benefits-documents/?params', template: 'planBenefitsDocuments',
    controller: 'PlanBenefitsDocumentCtrl',
  },
  {
    name: 'your_documents', url: '/your-documents/?params', template: 'yourDocuments',
    controller: 'PlanBenefitsDocumentCtrl',
  },
  { name: 'plan_detail', url: '/plan-detail/?params', template: 'planDetail', controller: 'PlanBenefitsDocumentCtrl' },
  {
    name: 'add_document', url: '/add-document/?params', template: 'addDocument', controller: 'PlanBenefitsDocumentCtrl',
  },
  {
    name: 'edit_document', url: '/edit-document/?params', template: 'editDocument',
    controller: 'PlanBenefitsDocumentCtrl',
  },
  {
    name: 'move_document', url: '/move-document/?params', template: 'moveDocument',
    controller: 'PlanBenefitsDocumentCtrl',
  },
  {
    name: 'connect_insurance', url: '/connect-insurance/?params', template: 'connectInsurance',
    controller: 'PlanBenefitsDocumentCtrl',
  },
  { name: 'id_cards', url: '/id-cards/?params&card', template: 'idCards', controller: 'IDCardsCtrl' },
  { name: 'add_id_card', url: '/add-id-card/?params', template: 'addIdCard', controller: 'AddIDCardCtrl' },
  {
    name: 'id_card_detail', url: '/id-card-detail/:cardId/?params', template: 'idCardDetail',
    controller: 'IDCardDetailCtrl',
  },
  {
    name: 'records_transfer', url: '/records_transfer/?params&code&state', template: 'recordsTransfer',
    controller: 'MedicalRecordTransferCtrl',
  },
  // NOTE Reads the answer after the last # of the address: an access_token that comes with the kept state goes on to records_transfer, anything else shows an error.
  { name: 'call_back_quenby', url: '/callback/quenby', template: 'recordsTransfer' },
  {
    name: 'third_party_request_process', url: '/third_party_request_process/?params&domain&app_type&status_code&payor',
    template: 'thirdPartyRequestProcess', controller: 'thirdPartyRequestProcessController',
  },
  {
    name: 'coffee_page', url: '/coffee_page/?params&domain&app_type&status_code&payor', template: 'coffeePage',
    controller: 'CoffeePageController',
  },
]
