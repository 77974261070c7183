import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { goToLogin } from '../account_links/goToLogin'

const { settings: { BAD_REQUEST } } = OV_CONSTANTS
const DIALOG = 'Once your password changes...'

/** Opened by the link of an e-mail: checks the link, then takes the new password. */
export function ResetPasswordCtrl(services: Services, { params }: ScreenInputs) {
  const { $crypto, accountsService, appStorage, commonUtils } = services
  const link = { uid: String(params.uid), token: String(params.token) }
  const vm = reactive({
    form: useForm(),
    view: 'checking' as 'checking' | 'invalid' | 'form' | 'done',
    ajaxLoading: false,
    new_password1: '',
    new_password2: '',
    isCommonPassword: true,
    apiError: undefined as Markup | undefined,
    confirm, login,
  })

  /** With the old password this device's own session has ended, too. */
  function login() {
    if (vm.view === 'done' && appStorage.get('auth_token')) accountsService.logout(true)
    else goToLogin()
  }

  async function checkLink() {
    try {
      await accountsService.resetConfirmUser(link)
      vm.view = 'form'
    } catch (error) {
      const { status } = error as ApiError
      vm.view = status === BAD_REQUEST ? 'invalid' : 'form'
      if (status !== BAD_REQUEST) tellOfFailure(status)
    }
  }

  function tellOfFailure(status: number) {
    if (commonUtils.getExpectedExceptionStatusCodes().includes(status)) return
    vm.apiError = translateMarkup(
      'An error occurred while resetting your password. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, contact administrator.')
  }

  /** Every open session ends with the old password. */
  function confirm() {
    const event = (button: string) => isVelmont() ? `Change Password - ${DIALOG} - Clicked ${button}` : undefined
    commonUtils.genericInfoModal({
      heading: translate(DIALOG), hideClose: true,
      paragraphs: [translate('You will be logged out from any active sessions you have, and you’ll need to log back in with your new password. You’ll also have to re-enable Touch ID/Face ID for any devices you use.')],
      buttons: [
        { id: 'confirm-action', text: translate('Confirm'), onClick: reset, mixpanel: event('Confirm') },
        { id: 'cancel-action', text: translate('Close'), class: 'orvia-btns__secondary', mixpanel: event('Close') },
      ],
    })
  }

  async function reset() {
    if (vm.ajaxLoading) return
    vm.ajaxLoading = true
    vm.apiError = undefined
    try {
      const [new_password1, new_password2] = await Promise.all(
        [vm.new_password1, vm.new_password2].map((password) => $crypto.hash(password)))
      await accountsService.resetPassword({ ...link, new_password1: new_password1!, new_password2: new_password2! })
      vm.view = 'done'
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      const { status } = error
      if ([-1, 0].includes(status)) commonUtils.openErrorModal(true)
      else if (status === BAD_REQUEST) vm.form.setError('new_password1', translate('Invalid value.'))
      else tellOfFailure(status)
    } finally {
      vm.ajaxLoading = false
    }
  }

  void checkLink()
  return vm
}
export type ResetPasswordCtrl = ReturnType<typeof ResetPasswordCtrl>
