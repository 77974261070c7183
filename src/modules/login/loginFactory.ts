/*
 * Gathers the functions of sign-in, session start and live chat into one object and registers it
 * as a service, so that controllers can reach them through `services`. It holds no state and adds
 * no logic. Some functions go by a second name here: `redirectionCallback` is `redirectUser`, and
 * `getInviteeList` is `openFirstScreen`.
 */
import { Orvia } from '@/core/orvia'
import { endChat, hideDefaultChatButton, liveChat } from './liveChat'
import { handleFailureResponse } from './session/biometricFailure'
import { askForSignature, loginSuccessHandling } from './session/commitmentForm'
import { openFirstScreen, redirectUser } from './session/firstScreen'
import { initMixPanelForUser } from './session/identify'
import { processAfterLogin } from './session/processAfterLogin'
import { setCookies, setDivurodarezHeaders } from './session/startSession'
import { openOverview } from './sign_in/openOverview'
import { patientPortalLogin } from './sign_in/patientPortal'
import { startSecondStep } from './sign_in/secondStep'

/** Starting a session, the steps that follow every sign-in, and the live chat. */
export const loginFactory = {
  patientPortalLogin, startSecondStep,
  askForSignature, loginSuccessHandling, processAfterLogin,
  setCookies, setDivurodarezHeaders,
  redirectUser, redirectionCallback: redirectUser, getInviteeList: openFirstScreen,
  initMixPanelForUser, handleFailureResponse,
  liveChat, endChat, hideDefaultChatButton, openOverview,
}

declare module '@/core/orvia' {
  // Makes the service known to the type checker; the call below is what registers it.
  interface Services { loginFactory: typeof loginFactory }
}
Orvia.service('loginFactory', () => loginFactory)
