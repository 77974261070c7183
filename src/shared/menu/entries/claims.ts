/*
 * Builds the insurance section of the menu for one viewer, as a parent entry with its sub-entries.
 * The viewer is only read, and each condition ends up as a flag in the returned object:
 * `permission` on the parent, `hidden` on the sub-entries. No sub-entry is left out of the array,
 * so its length is the same for every viewer and whoever draws the menu has to apply the flags.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type { MenuItem, Viewer } from '../menuItem'
import { hasSectionPermission, reads } from '../sectionRights'
import { BOTH } from './shared'

const { ROUTE_STATES: S } = OV_CONSTANTS

export function claims(viewer: Viewer): MenuItem {
  const { claimsPageName, isVelmont, portalTiles } = viewer
  // Covers the overview and the claims list alone. The other sub-entries test conditions of their
  // own, so a viewer who can't read claims may still get the digital wallet.
  const hidden = !reads(viewer, 'claims')
  // Two sub-entries are titled "Billing" and differ in id and target. The first belongs to
  // Velmont, the second to whoever has the `accountsummary` tile, so a Velmont viewer with that
  // tile gets both. Insurance Plans needs `all` on the claims right, where the neighbours are
  // content with `reads`; a viewer with no claims entry in `rights` fails that test too.
  return {
    id: 'claims-item', title: claimsPageName, state: 'claimsFinancials',
    permission: hasSectionPermission(viewer, 'claims-financials'), select: [S.RECORDS_TRANSFER, S.CALL_BACK_QUENBY],
    order: isVelmont ? 5 : 12, order_mobile: 6, platform: BOTH, icon: 'finance-chart',
    mixpanel_event: 'Dashboard - Dashboard - Clicked Insurance',
    sub_items: [
      {
        id: 'claim-overview-subitem', title: translate('Overview'), state: 'claimsFinancials', hidden,
        select: [S.CLAIMS_FINANCIALS, S.CLAIMS_HELP],
      },
      {
        id: 'claims-subitem', title: translate('Claims'), state: 'claimDetail', hidden,
        select: [S.CLAIM_DETAIL, S.CLAIM_EOB_DOC, S.CLAIM_LIST, 'claims_list'],
      },
      {
        id: 'claims-subitem-billing', title: translate('Billing'), state: 'billingInsurance',
        select: [S.BILLING_INSURANCE], hidden: !isVelmont, mixpanel_event: 'Insurance - Overview - Clicked Billing',
      },
      {
        id: 'digital-wallet-subitem', title: translate('Digital Wallet'), state: 'digitalWallet',
        select: [S.ID_CARD_DETAIL, S.ID_CARDS, S.ADD_ID_CARD], hidden: !reads(viewer, 'digitalWallet'),
      },
      {
        id: 'insurance-plan-subitem', title: translate('Insurance Plans'), state: 'insurancePlans',
        hidden: !viewer.rights.claims?.all,
        select: [
          S.EDIT_INSURANCE_PLAN, S.INSURANCE_PAYOR_EDIT, S.INSURANCE_PAYORS, S.INSURANCE_PAYOR_ADD, S.INSURANCE_STATUS,
          S.ADD_INSURANCE_PLAN,
        ],
      },
      {
        id: 'plan-benefits-subitem', title: translate('Plan Benefits'), state: 'planBenefits',
        select: [S.PLAN_BENEFITS, S.PLAN_BENEFITS_DOCUMENTS, S.ADD_DOCUMENT, S.CONNECT_INSURANCE],
        hidden: !reads(viewer, 'myPolicy'),
      },
      {
        id: 'estimates-subitem', title: translate('Estimates'), state: 'mychartTile_estimates',
        select: [S.PATIENT_ESTIMATES], hidden: !portalTiles.patientestimates,
      },
      {
        id: 'billing-subitem', title: translate('Billing'), state: 'mychartTile_billing', select: [S.ACCOUNT_SUMMARY],
        hidden: !portalTiles.accountsummary,
      },
    ],
  }
}
