import { OV_CONSTANTS } from '@/core/constants/first'

export const isDesktopView = (): boolean => window.innerWidth > OV_CONSTANTS.DESKTOP_WIDTH
