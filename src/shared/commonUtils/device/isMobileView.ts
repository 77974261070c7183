/*
 * Holds below MOBILE_WIDTH, as the negation of the query from that width up.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { fromWidth } from '@/core/fromWidth'

export const isMobileView = (): boolean => !fromWidth(OV_CONSTANTS.MOBILE_WIDTH).matches
