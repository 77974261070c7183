import { OV_CONSTANTS } from '@/core/constants'

export const isMobileView = (): boolean => window.innerWidth < OV_CONSTANTS.MOBILE_WIDTH
