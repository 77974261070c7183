import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'

/** Some editions have registration and forgotten passwords on another site. */
const outside = (links: Record<string, string | undefined>) => links[THEME_CONSTANTS.APP_PORTAL]
export const registrationOutside = () => outside(OV_CONSTANTS.EXTERNAL_REGISTRATION_LINK_MAP)
export const passwordsOutside = () => outside(OV_CONSTANTS.EXTERNAL_FORGOT_PASSWORD_LINK_MAP)
