import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { fetchAreas } from '@/core/screens'

/** The password as the platform of this edition wants it for signing in. Everywhere else it goes hashed. */
export async function sealed(password: string) {
  if (THEME_CONSTANTS.APP_PORTAL !== OV_CONSTANTS.PENDRA_PORTAL) return Orvia.services.$crypto.hash(password)
  // A file of its own may be gone: a new release can come while the form is open.
  await fetchAreas()
  return Orvia.services.commonUtils.encryptDataInRSA(password)
}
