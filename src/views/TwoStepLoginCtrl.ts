import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'

const { AUTH_TYPE, INPUT_TYPE, LANDING_PAGE, settings } = OV_CONSTANTS
const isTrue = (value: unknown) => String(value) === 'true'
/** The first text of a refusal, whichever field it is about. */
const firstText = (body: unknown) =>
  Object.values(body ?? {}).flat().find((text): text is string => typeof text === 'string')

/** The password was right; now comes the one-time code. */
export function TwoStepLoginCtrl({ commonUtils, loginFactory, loginService }: Services, { params }: ScreenInputs) {
  const { uid, token, authType, sessionIndex, next, rememberMe, setupTouchId } = params as Record<string, string | undefined>
  const vm = reactive({
    form: useForm(),
    isVelmont: isVelmont(),
    isSMSText: authType === AUTH_TYPE.SMS,
    totp: '',
    /** The code has done its work, and the first screen is on its way. */
    isLeaving: false,
    inputType: INPUT_TYPE.TEXT as 'text' | 'password',
    apiError: undefined as Markup | undefined,
    login, goBack, hideShowOtp,
  })

  function hideShowOtp() {
    vm.inputType = vm.inputType === 'text' ? 'password' : 'text'
  }

  async function login() {
    if (vm.isLeaving) return
    vm.apiError = undefined
    try {
      const answer = await loginService.twoFactorLogin({
        uid: uid!, validation_token: token!, totp: vm.totp.replace(/\s/g, ''), ...sessionIndex && { session_index: sessionIndex },
      })
      const outcome = answer.is_commitment_form_filled === false
        ? await loginFactory.askForSignature(answer, 'Onboarding - ') : 'signed'
      if (outcome === 'dismissed') goBack()
      if (outcome !== 'signed') return
      vm.isLeaving = true
      await loginFactory.processAfterLogin(answer, LANDING_PAGE, {}, isTrue(rememberMe), false, isTrue(setupTouchId))
    } catch (error) {
      if (error instanceof ApiError) turnedAway(error)
      else throw error
    }
  }

  function turnedAway({ status, response }: ApiError) {
    if (commonUtils.getExpectedExceptionStatusCodes().includes(status)) return
    if (status === settings.SERVER_ERROR) {
      vm.apiError = translateMarkup('An error occurred while authenticating user. Please contact us at [[email]].')
    } else {
      vm.form.setError('totp', firstText(response.data) ?? translate('This code does not work. Please log in again to get a new one.'))
    }
  }

  function goBack() {
    void leaveFor('login', { next, params: params.params })
  }
  return vm
}
export type TwoStepLoginCtrl = ReturnType<typeof TwoStepLoginCtrl>
