import { OV_CONSTANTS } from '../constants/first'
import { inBrowser } from '../storage/stored'

/** The page from which the member has gone to the patient portal, and to which they come back. Empty once they are back. */
export const leftForPortal = inBrowser<string>(OV_CONSTANTS.LOCAL_STORAGE_KEYS.MYCHART_CONNECT_REDIRECT_URL)
