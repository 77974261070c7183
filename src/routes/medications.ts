/*
 * Maps the addresses for medications, prices, reminders and pharmacies. The old prescriptions
 * address has no screen: `addsMedicine` supplies a missing parameter from the address, then
 * `toCabinet` picks the form for a new medicine or the list of medications. The other old address,
 * `add_prescription`, needs no such choice and uses `forward`.
 */
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Redirect, RouteState } from '@/core/routes'
import { forward } from './forward'

/** To-dos link here with `isAddNewMedicationModal` but no value. The router drops such a parameter, so read it from the address. */
const addsMedicine = () => /prescriptions\/\?.*\bisAddNewMedicationModal\b/.test(location.hash) ? 'true' : undefined
/**
 * Decides at each redirect, not when the table is built, since both the edition and the parameters
 * matter. The page load is reported with the full parameters, before they are narrowed for the
 * target.
 */
const toCabinet: Redirect = (given) => {
  // Screens report their page load when they open. This one only redirects, so it reports here.
  if (!isVelmont()) Orvia.services.mixPanelService.trackPageLoad({ name: 'medications' }, given)
  // `search` is not passed on, as `medications_pharmacies` doesn't declare it.
  const { collapsePast, isAddNewMedicationModal, params } = given
  // Any non-empty string counts as yes, even 'false'. The form then opens without parameters,
  // while `?collapsePast=true` alone leads to the list with `collapsePast` 'true'.
  return isAddNewMedicationModal ? { state: 'add_medicine' } : { state: 'medications_pharmacies', params: { collapsePast, params } }
}

/**
 * In `pharmacies_list`, `isSearch` is an untyped query parameter and is compared with the string
 * 'false'; declaring it as `bool` would break that test. With `from` set and `isSearch` missing,
 * no section is needed. With `from` set and `isSearch=false`, or without `from`, the section is
 * 'pharmacies'.
 */
export const medications = [
  {
    name: 'medications_pharmacies', url: '/medications-pharmacies/?params&collapsePast',
    template: 'medicationsPharmacies', controller: 'MedicationsCtrl', bottomTabKey: 'MEDICATION_TABS',
    kinfoldSection: 'medication',
  },
  {
    name: 'medications', url: '/medications-pharmacies/prescriptions/?search&params&collapsePast&isAddNewMedicationModal',
    params: { isAddNewMedicationModal: addsMedicine }, redirectTo: toCabinet,
  },
  {
    name: 'pricing_comparison', url: '/medications-pharmacies/price-comparison/?params&search',
    template: 'pricingComparison', controller: 'PricingComparisonCtrl', bottomTabKey: 'MEDICATION_TABS',
  },
  {
    name: 'formulary', url: '/formulary/?params', template: 'formulary', controller: 'FormularyCtrl',
    bottomTabKey: 'MEDICATION_TABS',
  },
  {
    name: 'medication_details',
    url: '/medication-details/?memberPharmaceuticalId&search&drugTier&isFormulary&tab&planName&planExternalId&params&section',
    template: 'prescriptionDetails', controller: 'MedicationDetailsCtrl', bottomTabKey: 'MEDICATION_TABS',
    kinfoldSection: 'medication',
  },
  {
    name: 'add_medicine', url: '/add-medication/?params&condition&memberPharmaceuticalId',
    template: 'addMedicationForm', controller: 'AddMedicationCtrl', bottomTabKey: 'MEDICATION_TABS',
    kinfoldSection: 'medication', permission: 'all',
  },
  { name: 'add_prescription', url: '/add-prescription/?params', redirectTo: forward('add_medicine') },
  {
    name: 'medicine_reminder', url: '/medication-reminders/?params', template: 'medicineReminder',
    controller: 'MedicineReminderCtrl', bottomTabKey: 'MEDICATION_TABS', kinfoldSection: 'medication',
  },
  {
    name: 'medication_actions', url: '/medication-alerts/?params', template: 'medicationAction',
    controller: 'MedicationActionCtrl', bottomTabKey: 'MEDICATION_TABS', kinfoldSection: 'medication',
  },
  {
    name: 'pharmacies_list',
    url: '/medic-pharmacies/pharmacies/?search&page&from&params&filterMemberState&isAddNewPharmacyModal&pharmacyData&showMap&isSearch',
    template: 'pharmaciesList', controller: 'PharmaciesCtrl', bottomTabKey: 'MEDICATION_TABS',
    // "Talk to a Doctor" uses this search, too. Then the page needs no right to pharmacies.
    kinfoldSection: ({ from, isSearch }) => from && isSearch !== 'false' ? undefined : 'pharmacies',
  },
  {
    name: 'pharmacy_detail', url: '/medic-pharmacies/pharmacies/{pharmacyId:int}/?params', template: 'pharmacyDetail',
    controller: 'PharmacyDetailCtrl', bottomTabKey: 'MEDICATION_TABS', kinfoldSection: 'pharmacies',
  },
] as const satisfies readonly RouteState[]
