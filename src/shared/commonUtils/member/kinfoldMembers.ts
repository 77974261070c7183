import { OV_CONSTANTS } from '@/core/constants/first'
import { inBrowser } from '@/core/storage/stored'
import type { KinfoldSwitchChoice } from '../../records/kinfoldMember'

/** Whom the signed-in person may act for, and themselves: nothing until `getKinfoldSwitchChoices` has been answered. */
export const kinfoldMembers = inBrowser<KinfoldSwitchChoice[]>(OV_CONSTANTS.APP_STORAGE_KEYS.KF_MEMBERS)
