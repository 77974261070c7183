import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { LoginCtrl } from './LoginCtrl'

/** The sign-in screen under the address of a campaign. */
export const FacebookLoginCtrl = (services: Services, inputs: ScreenInputs) =>
  LoginCtrl(services, inputs, 'FB Login Page - Login')
