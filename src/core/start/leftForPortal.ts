import { OV_CONSTANTS } from '../constants/first'
import { inBrowser } from '../storage/stored'

/** The page to which the member returns from the patient portal. Empty once they are back. */
export const leftForPortal = inBrowser<string>(OV_CONSTANTS.LOCAL_STORAGE_KEYS.MYCHART_CONNECT_REDIRECT_URL)
