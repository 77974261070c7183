import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { LoginCtrl } from './LoginCtrl'

/** The sign-in screen under the address of a campaign. Only one edition runs it; the others sign in as always. */
export function FacebookLoginCtrl(services: Services, inputs: ScreenInputs) {
  const isRunning = THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.BROOKHALE
  if (!isRunning) void services.commonUtils.goToState('login')
  return LoginCtrl(services, inputs, isRunning ? 'FB Login Page - Login' : undefined)
}
