import { OV_CONSTANTS } from '@/core/constants'

export const isDesktopView = (): boolean => window.innerWidth > OV_CONSTANTS.DESKTOP_WIDTH
