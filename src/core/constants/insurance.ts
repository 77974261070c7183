/**
 * Holds the fixed values for insurance plans and card pictures, which `index.ts` spreads into the
 * top level of `OV_CONSTANTS`. Tier ids start at 0, so test for undefined, not for falsy, or
 * "Primary" is lost.
 */
export const insurance = {
  INSURANCE_STATUS: [{ id: 1, display_text: 'Current' }, { id: 2, display_text: 'Historic' }],
  INSURANCE_TIER: [{ id: 0, display_text: 'Primary' }, { id: 1, display_text: 'Secondary' }],
  /** What the platform calls a plan without a name. */
  NO_PLAN_NAME: 'Unknown',
  STATUS_LIST: { CURRENT: 'Current', EXPIRED: 'Expired', ARCHIVED: 'Archived', OTHER: 'Other' },
  UPDATE_RESTRICTED_CARD: { RED_CARD: 'red_card' },
  FRONT_CARD: 'front_card.jpg',
  BACK_CARD: 'back_card.jpg',
  FRONT_ELEM_ID: 'front-card-canvas',
  BACK_ELEM_ID: 'back-card-canvas',
  FRONT_IMAGE: 'front_image',
  BACK_IMAGE: 'back_image',
  PLAN_BENEFITS_ICONS: {
    Medical: 'icon-stethoscope',
    Dental: 'icon-tooth',
    Vision: 'icon-view',
    Prescription: 'icon-pills',
  },
}
