/*
 * Holds the state behind the form that asks for a password reset e-mail. submit sends the address
 * through vm.asking, which wraps the request and its tracking; success sets isSent and remembers
 * the address in forgottenBy, while a bad request marks the e-mail field.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { openAddress } from '@/core/native/openAddress'
import { leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { registrationOutside } from '@/shared/commonUtils/navigation/outsideAccounts'
import { useForm } from '@/shared/forms/useForm'
import { forgottenBy } from '../session/startSession'

export function ForgotPasswordCtrl({ accountsService, mixPanelService }: Services) {
  const form = useForm()
  const vm = reactive({
    form,
    email: '',
    isSent: false,
    asking: sending(() => translate('Oops. Something went wrong. Please try again, or contact support if it happens again.'), {
      mayRepeat: true, outcomes: { [OV_CONSTANTS.settings.BAD_REQUEST]: () => form.setError('email', translate('Invalid Email')) },
    }),
    submit,
    goToLogin: () => { void leaveFor('login', {}, { reload: true }) },
    register: () => { if (!openAddress(registrationOutside())) void openPage('onboarding') },
  })

  function submit() {
    // Read once, so that forgottenBy gets the address that was sent, even if the field changes
    // while the request runs.
    const { email } = vm
    return vm.asking.send(() => accountsService.forgotPassword({ email }).then(
      () => mixPanelService.trackEvent('Reset Password'),
      (error) => {
        // Thrown again after tracking, as this handler would otherwise turn the failure into a
        // success and isSent would be set.
        mixPanelService.trackEvent('Reset password failed')
        throw error
      },
    ), () => {
      vm.isSent = true
      forgottenBy.set(email)
    }, {
      success: translate('If this email matches an existing account, we’ll send you an email to reset your password.'),
    })
  }
  return vm
}
export type ForgotPasswordCtrl = ReturnType<typeof ForgotPasswordCtrl>
