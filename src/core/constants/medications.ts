/**
 * Holds fixed values for medications, which become top-level names of `OV_CONSTANTS` through the
 * spread in `index.ts`.
 */
export const medications = {
  MEDICATION_TAB: ['overview', 'whatIsIt', 'pricing'],
  MENU_SELECT: { HEALTH: 'health', PHARMACIES: 'medicationPharmacies' },
  MENU_SUB_ITEMS: { CLINICAL_SUMMARY: 'clinicalSummary', PRESCRIPTIONS: 'prescriptions' },
  REFILL_QUANTITY: 12,
  NONE_OPTION: 'None',
  OTHER_OPTION: 'Other',
  PHARMACY_MIXPANEL_TEXT: 'Pharmacy',
}
