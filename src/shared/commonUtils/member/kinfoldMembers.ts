import { OV_CONSTANTS } from '@/core/constants/first'
import { inBrowser } from '@/core/storage/stored'
import type { KinfoldSwitchChoice } from '../../records/kinfoldMember'

const stored = inBrowser<KinfoldSwitchChoice[]>(OV_CONSTANTS.APP_STORAGE_KEYS.KF_MEMBERS)
/** The signed-in person and whom they may act for; undefined until `getKinfoldSwitchChoices` has been answered. */
export const kinfoldMembers = {
  ...stored,
  /** Ignores a stored value that isn't a list: it would leave a blank page at every visit. */
  get() {
    const members = stored.get()
    return Array.isArray(members) ? members : undefined
  },
}
