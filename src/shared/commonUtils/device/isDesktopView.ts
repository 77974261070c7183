/*
 * Asks for one more than DESKTOP_WIDTH, so that width itself doesn't count as desktop.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { fromWidth } from '@/core/fromWidth'

export const isDesktopView = (): boolean => fromWidth(OV_CONSTANTS.DESKTOP_WIDTH + 1).matches
