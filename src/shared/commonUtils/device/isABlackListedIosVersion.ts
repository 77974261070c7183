import { OV_CONSTANTS } from '@/core/constants/first'

/** Versions on which biometric sign-in fails. */
export const isABlackListedIosVersion = (version: string | null): boolean =>
  OV_CONSTANTS.BLACK_LISTED_IOS_VERSIONS.includes(version ?? '')
