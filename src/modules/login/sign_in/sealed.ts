import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'

/** The password as the platform of this edition wants it for signing in. Everywhere else it goes hashed. */
export async function sealed(password: string) {
  if (THEME_CONSTANTS.APP_PORTAL !== OV_CONSTANTS.PENDRA_PORTAL) return Orvia.services.$crypto.hash(password)
  const { encryptDataInRSA } = await import('@/shared/commonUtils/files/encryptDataInRSA')
  return encryptDataInRSA(password)
}
