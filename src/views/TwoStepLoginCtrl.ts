/*
 * Takes the one-time code and exchanges it, together with the uid and token from the route
 * parameters, for a full login. The request runs through vm.checking, which holds its state and
 * failure for the screen. A good answer may first need a signature, and then goes to
 * loginFactory.processAfterLogin, which gets the invitation or else the landing page.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { invitationIn } from '@/core/guard/invitation'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { somethingWentWrong } from '@/modules/login/loginResponse'
import { useForm } from '@/shared/forms/useForm'

const { AUTH_TYPE, INPUT_TYPE, LANDING_PAGE, settings } = OV_CONSTANTS
/**
 * Route parameters may carry a flag as true or as 'true', and both count. A missing one becomes
 * 'undefined' and so is false.
 */
const isTrue = (value: unknown) => String(value) === 'true'
const refused = (error: ApiError) => error.status === settings.SERVER_ERROR
  ? translateMarkup('An error occurred while authenticating user. Please contact us at [[email]].')
  : refusalOf(error) ?? translate('This code does not work. Please check it, or log in again for a new one.')

/** The password was right; now comes the one-time code. */
export function TwoStepLoginCtrl({ loginFactory, loginService }: Services, { params }: ScreenInputs) {
  const { uid, token, authType, sessionIndex, next, rememberMe, setupTouchId } = params as Record<string, string | undefined>
  const form = useForm()
  const vm = reactive({
    form,
    isVelmont: isVelmont(),
    isSMSText: authType === AUTH_TYPE.SMS,
    totp: '',
    /** The code was right, and the first screen is loading. */
    isLeaving: false,
    inputType: INPUT_TYPE.TEXT as 'text' | 'password',
    checking: sending(refused, { form, isQuestion: true, mayRepeat: true }),
    login, goBack, hideShowOtp,
  })

  function hideShowOtp() {
    vm.inputType = vm.inputType === 'text' ? 'password' : 'text'
  }

  async function login() {
    if (vm.isLeaving) return
    // Codes are often typed or pasted in groups: '123 456' is sent as '123456'.
    const totp = vm.totp.replace(/\s/g, '')
    await vm.checking.send(() => loginService.twoFactorLogin({
      uid: uid!, validation_token: token!, totp, ...sessionIndex && { session_index: sessionIndex },
    }), async (answer) => {
      // A request can succeed without bringing a session, so this is set as a failure by hand.
      if (!answer?.auth_token) return void (vm.checking.failure = somethingWentWrong())
      // Only an explicit false asks for the signature; a missing field goes straight on. Declining
      // leads back to the login.
      if (answer.is_commitment_form_filled === false && !await loginFactory.askForSignature(answer, 'Onboarding - ')) return goBack()
      // Set before the wait below, so that another login() returns at once while the first screen
      // loads.
      vm.isLeaving = true
      const invitation = invitationIn(next, params.params)
      await loginFactory.processAfterLogin(answer, invitation ? next : LANDING_PAGE, invitation, isTrue(rememberMe), false, isTrue(setupTouchId))
    })
  }

  function goBack() {
    void leaveFor('login', { next, params: params.params })
  }
  return vm
}
export type TwoStepLoginCtrl = ReturnType<typeof TwoStepLoginCtrl>
