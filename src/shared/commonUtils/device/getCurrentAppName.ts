/*
 * Reads the app's name from the constants of the edition.
 */
import { THEME_CONSTANTS } from '@/core/edition'

export const getCurrentAppName = (): string => THEME_CONSTANTS.APP_NAME
