import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'

/** Asks for the e-mail with the link to a new password. */
export function ForgotPasswordCtrl({ accountsService, commonUtils, mixPanelService }: Services) {
  const vm = reactive({
    form: useForm(),
    email: '',
    isSent: false,
    submit,
    goToLogin: () => { void leaveFor('login', {}, { reload: true }) },
    register: () => { void openPage('onboarding') },
  })

  async function submit() {
    try {
      await accountsService.forgotPassword({ email: vm.email })
      vm.isSent = true
      mixPanelService.trackEvent('Reset Password')
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      explain(error.status)
      mixPanelService.trackEvent('Reset password failed')
    }
  }

  function explain(status: number) {
    const isOffline = [-1, 0].includes(status)
    if (isOffline) commonUtils.openErrorModal(true)
    if (isOffline || status === OV_CONSTANTS.settings.BAD_REQUEST) vm.form.setError('email', translate('Invalid Email'))
  }
  return vm
}
export type ForgotPasswordCtrl = ReturnType<typeof ForgotPasswordCtrl>
