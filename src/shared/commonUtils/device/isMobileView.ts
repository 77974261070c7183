import { OV_CONSTANTS } from '@/core/constants/first'

export const isMobileView = (): boolean => window.innerWidth < OV_CONSTANTS.MOBILE_WIDTH
