/*
 * Supplies the menu entries with platform values and click-event names.
 */
import { OV_CONSTANTS } from '@/core/constants'

export const { BOTH, DESKTOP, MOBILE } = OV_CONSTANTS.PLATFORM

export const clicked = (what: string) => `${OV_CONSTANTS.DASHBOARD_MIXPANEL_TEXT} - Dashboard - Clicked ${what}`
