/*
 * Chooses the translated name of the claims section, by edition first and then by the client's
 * type and portal.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { translate } from '@/core/texts/texts'

const { CLIENT_SLUGS, TYPES_ON_CLIENT } = OV_CONSTANTS

export function getClaimsAndFinancialsName(patientPortalEnabled?: boolean, clientType?: string): string {
  const { APP_PORTAL } = THEME_CONSTANTS
  if (APP_PORTAL === CLIENT_SLUGS.PENDRA) return translate('Claims & Financials')
  // A health system whose portal is off gets "Insurance", except in the Velmont edition.
  const sendsBills = (patientPortalEnabled && clientType === TYPES_ON_CLIENT.HEALTH_SYSTEM)
    || APP_PORTAL === CLIENT_SLUGS.VELMONT
  return translate(sendsBills ? 'Billing & Insurance' : 'Insurance')
}
