import { OV_CONSTANTS } from '@/core/constants/first'
import { inBrowser } from '@/core/storage/stored'
import type { KinfoldSwitchChoice } from '../../records/kinfoldMember'

const stored = inBrowser<KinfoldSwitchChoice[]>(OV_CONSTANTS.APP_STORAGE_KEYS.KF_MEMBERS)
/** Whom the signed-in person may act for, and themselves: nothing until `getKinfoldSwitchChoices` has been answered. */
export const kinfoldMembers = {
  ...stored,
  /** What others have stored there may be no list, and would leave a blank page at every visit. */
  get() {
    const members = stored.get()
    return Array.isArray(members) ? members : undefined
  },
}
