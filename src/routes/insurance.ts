/*
 * Maps the addresses for claims, insurance payors and plans, policy documents, ID cards, record
 * transfers and returns from other services. Screens often share a controller:
 * `PlanBenefitsDocumentCtrl` serves seven routes, each with its own template, so a change to it
 * reaches them all. Adding and editing a payor have no screen of their own; their addresses
 * redirect to `insurance_payors` with parameters that choose the mode. These redirects repeat the
 * section and permission of their target, so keep both places in step.
 */
import type { RouteState } from '@/core/routes'
import { forward } from './forward'

/**
 * `claim_list` is a redirect to `claim_detail`, while `claims_list` is a screen; don't mix them
 * up. `claimIds` is declared as an array, so `?claimIds=5` arrives as a list with one entry, not
 * as a bare string. Without a value it is null, and `squash` then leaves it out of the address.
 * `selectedMember` and `pdfUrl` are in no address of their routes, so they are null when a link is
 * opened directly. In `records_transfer`, `code` and `state` are `dynamic`: changing or removing
 * them doesn't reload the screen. That `state` is a query parameter, not the target of a redirect.
 */
export const insurance = [
  {
    name: 'claims_financials', url: '/claims-financials/?selectedMember&params&isConnectNewInsurance',
    template: 'claimsFinancials', controller: 'ClaimsFinancialsCtrl', bottomTabKey: 'CLAIMS_TABS',
    kinfoldSection: 'claims',
  },
  { name: 'claims_help', url: '/claims-help/?params', template: 'claimsHelp', controller: 'ClaimsHelpCtrl' },
  {
    name: 'claim_detail', url: '/claim-detail/?claimIds&date&medicalHistoryIndex&showHistoricClaim&fromId&toId&params',
    template: 'claimDetail', controller: 'ClaimDetailCtrl',
    params: { claimIds: { array: true, value: null, squash: true }, selectedMember: null }, reloadOnSearch: false,
    bottomTabKey: 'CLAIMS_TABS', kinfoldSection: 'claims',
  },
  // Replaces `claim_detail` while the flag `useEOBMfe` is on.
  {
    name: 'claims_list', url: '/claims-list/?claimIds&date&medicalHistoryIndex&showHistoricClaim&fromId&toId&params',
    template: 'claimDetail', controller: 'ClaimDetailCtrl',
    params: { claimIds: { array: true, value: null, squash: true }, selectedMember: null }, reloadOnSearch: false,
    bottomTabKey: 'CLAIMS_TABS', kinfoldSection: 'claims',
  },
  { name: 'claim_list', url: '/claim-list/?params', redirectTo: forward('claim_detail') },
  {
    name: 'claim_eob_doc', url: '/claim-detail/eob/{claimID:string}/?isClaimOwner&{isClaimNumber:bool}&params&filters',
    template: 'claimEobDoc', controller: 'claimEobDocCtrl', params: { pdfUrl: null },
    kinfoldSection: 'claims', wordsNotFound: true,
  },
  {
    name: 'eob_share_access', url: '/claim/eob-share/{shareId:int}/?params', template: 'eobShareAccess',
    controller: 'eobShareAccessCtrl', wordsNotFound: true,
  },
  {
    name: 'billing_insurance', url: '/billing-insurance/?params', template: 'billingInsurance',
    controller: 'BillingInsuranceCtrl',
  },
  {
    name: 'insurance_status', url: '/insurance-status/?params&member_id&status', template: 'insuranceStatus',
    controller: 'insuranceStatusCtrl', kinfoldSection: 'claims', wordsNotFound: true,
  },
  {
    name: 'insurance_payors', url: '/insurance-payors/?params&isAddNewInsurance&memberPayorId',
    template: 'insurancePayors', controller: 'InsurancePayorsCtrl', bottomTabKey: 'CLAIMS_TABS',
    kinfoldSection: 'claims', permission: 'all',
  },
  {
    name: 'insurance_payor_add', url: '/insurance-payors/add/?params',
    kinfoldSection: 'claims', permission: 'all',
    redirectTo: forward('insurance_payors', { isAddNewInsurance: true }),
  },
  {
    name: 'insurance_payor_edit', url: '/insurance-payors/{insurancePayorId:int}/edit/?params',
    kinfoldSection: 'claims', permission: 'all',
    // Written out instead of using `forward`, because the id changes its name on the way: the path
    // calls it `insurancePayorId`, but `insurance_payors` declares `memberPayorId`. Opening
    // /insurance-payors/42/edit/ leads to `insurance_payors` with `memberPayorId` 42 and
    // `isAddNewInsurance` true. That flag is set for editing as well as adding, so the id is what
    // tells the two apart. Unlike the result of `forward`, this function has no `leadsTo`, so its
    // target is known only by calling it.
    redirectTo: ({ params, insurancePayorId }) =>
      ({ state: 'insurance_payors', params: { params, isAddNewInsurance: true, memberPayorId: insurancePayorId } }),
    wordsNotFound: true,
  },
  {
    name: 'add_insurance_plan', url: '/add-insurance-plan/?params', template: 'addEditInsurancePlan',
    controller: 'AddEditInsuranceCtrl', bottomTabKey: 'CLAIMS_TABS', kinfoldSection: 'claims', permission: 'all',
  },
  {
    name: 'edit_insurance_plan', url: '/edit-insurance-plan/?params&memberPayorId&memberPlanId',
    template: 'addEditInsurancePlan', controller: 'AddEditInsuranceCtrl', bottomTabKey: 'CLAIMS_TABS', kinfoldSection: 'claims', permission: 'all',
    wordsNotFound: true,
  },
  {
    name: 'plan_benefits', url: '/plan-benefits/?params&planIndex&isAddNewInsurance', template: 'planBenefits',
    controller: 'PlanBenefitsCtrl', bottomTabKey: 'CLAIMS_TABS', kinfoldSection: 'myPolicy',
  },
  {
    name: 'plan_benefits_documents', url: '/plan-benefits-documents/?params', template: 'planBenefitsDocuments',
    controller: 'PlanBenefitsDocumentCtrl', kinfoldSection: 'myPolicy',
  },
  {
    name: 'your_documents', url: '/your-documents/?params', template: 'yourDocuments',
    controller: 'PlanBenefitsDocumentCtrl', kinfoldSection: 'myPolicy',
  },
  {
    name: 'plan_detail', url: '/plan-detail/?params', template: 'planDetail', controller: 'PlanBenefitsDocumentCtrl',
    kinfoldSection: 'myPolicy',
  },
  {
    name: 'add_document', url: '/add-document/?params', template: 'addDocument', controller: 'PlanBenefitsDocumentCtrl',
    kinfoldSection: 'myPolicy',
  },
  {
    name: 'edit_document', url: '/edit-document/?params', template: 'editDocument',
    controller: 'PlanBenefitsDocumentCtrl', kinfoldSection: 'myPolicy',
  },
  {
    name: 'move_document', url: '/move-document/?params', template: 'moveDocument',
    controller: 'PlanBenefitsDocumentCtrl', kinfoldSection: 'myPolicy',
  },
  {
    name: 'connect_insurance', url: '/connect-insurance/?params', template: 'connectInsurance',
    controller: 'PlanBenefitsDocumentCtrl', kinfoldSection: 'myPolicy',
  },
  {
    name: 'id_cards', url: '/id-cards/?params&card', template: 'idCards', controller: 'IDCardsCtrl',
    kinfoldSection: 'digitalWallet',
  },
  {
    name: 'add_id_card', url: '/add-id-card/?params', template: 'addIdCard', controller: 'AddIDCardCtrl',
    kinfoldSection: 'digitalWallet', permission: 'all',
  },
  {
    name: 'id_card_detail', url: '/id-card-detail/:cardId/?params', template: 'idCardDetail',
    controller: 'IDCardDetailCtrl', kinfoldSection: 'digitalWallet', wordsNotFound: true,
  },
  {
    name: 'records_transfer', url: '/records_transfer/?params&code&state&error', template: 'recordsTransfer',
    controller: 'MedicalRecordTransferCtrl', params: { code: { value: null, dynamic: true }, state: { value: null, dynamic: true } },
  },
  { name: 'call_back_quenby', url: '/callback/quenby', template: 'recordsTransfer', controller: 'QuenbyReturnCtrl' },
  {
    name: 'third_party_request_process', url: '/third_party_request_process/?params&domain&app_type&status_code&payor',
    template: 'thirdPartyRequestProcess', controller: 'thirdPartyRequestProcessCtrl',
  },
  {
    name: 'coffee_page', url: '/coffee_page/?params&domain&app_type&status_code&payor', template: 'coffeePage',
    controller: 'CoffeePageCtrl',
  },
] as const satisfies readonly RouteState[]
