/*
 * Reads the portal name, which other helpers compare to tell editions apart.
 */
import { THEME_CONSTANTS } from '@/core/edition'

export const getCurrentTheme = (): string => THEME_CONSTANTS.APP_PORTAL
