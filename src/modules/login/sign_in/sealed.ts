import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { fetchAreas } from '@/core/screens'

/** The password as sign-in sends it: encrypted for Pendra, hashed for all others. */
export async function sealed(password: string) {
  if (THEME_CONSTANTS.APP_PORTAL !== OV_CONSTANTS.PENDRA_PORTAL) return Orvia.services.$crypto.hash(password)
  // `encryptDataInRSA` comes with the areas: a file of its own could be gone after a release, while the form is still open.
  await fetchAreas()
  return Orvia.services.commonUtils.encryptDataInRSA(password)
}
