import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { goToLogin } from '../account_links/goToLogin'
import { forgottenBy } from '../session/startSession'

const { settings: { BAD_REQUEST } } = OV_CONSTANTS
const DIALOG = 'Once your password changes...'
const failure = () => translateMarkup(
  'An error occurred while resetting your password. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, contact administrator.')

/** Opened by the link of an e-mail: checks the link, then takes the new password. */
export function ResetPasswordCtrl(services: Services, { params }: ScreenInputs) {
  const { $crypto, accountsService, commonUtils } = services
  const link = { uid: String(params.uid), token: String(params.token) }
  const form = useForm()
  const vm = reactive({
    form,
    /** Whether the link is valid. If the check fails, the form shows all the same. */
    link: loading(isLinkGood),
    isDone: false,
    username: forgottenBy.get(),
    new_password1: '',
    new_password2: '',
    isCommonPassword: true,
    failure,
    resetting: sending(failure, { outcomes: { [BAD_REQUEST]: refused } }),
    confirm, login: goToLogin,
  })

  /** A link works once, so after a lost answer an invalid one means that the password was reset. */
  function isLinkGood() {
    return accountsService.resetConfirmUser(link).then(() => true, (error: ApiError) => {
      if (error.status !== BAD_REQUEST) throw error
      return false
    })
  }

  /** The platform has refused the new password. The link may have expired meanwhile, so check it again. */
  function refused() {
    form.setError('new_password1', translate('Invalid value.'))
    isLinkGood().then((isGood) => { vm.link.data = isGood }, () => {})
  }

  /** Warns that a new password ends all open sessions. */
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

  function reset() {
    const passwords = [vm.new_password1, vm.new_password2]
    return vm.resetting.send(async () => {
      const [new_password1, new_password2] = await Promise.all(passwords.map((password) => $crypto.hash(password)))
      await accountsService.resetPassword({ ...link, new_password1: new_password1!, new_password2: new_password2! })
    }, () => {
      vm.isDone = true
      forgottenBy.remove()
    }, {
      entry: passwords, found: async () => await isLinkGood() ? undefined : true, success: translate('Your password has been successfully reset. You can login now.'),
    })
  }
  return vm
}
export type ResetPasswordCtrl = ReturnType<typeof ResetPasswordCtrl>
