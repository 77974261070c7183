import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { endsSession } from '@/core/rest/endsSession'
import { refusalsOf } from '@/core/rest/refusals'
import { isLost, sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { every } from '@/core/timers'
import { whileHere } from '@/core/whileHere'
import { useForm } from '@/shared/forms/useForm'
import { acceptsPassword } from '@/shared/password_verifier/passwordRules'

const { BAD_REQUEST } = OV_CONSTANTS.settings
const PARENT = 'Change Password'
const WARNING = 'Once your password changes...'

interface Inputs {
  /** Whether Touch ID or Face ID is set up on this phone. */
  hasCredentials: () => boolean
  modalInstance: ModalInstance
}

/** Closes after the password was changed and the countdown to the sign-out has ended. */
export function ChangePassowrdModalCtrl(services: Services, { hasCredentials, modalInstance }: Inputs) {
  const {
    $crypto, commonUtils, emailStoreService, kinfoldService, mixPanelService, resetPasswordService, secureStorageService,
    touchIdService,
  } = services
  const here = whileHere()
  const isOwnAccount = kinfoldService.isOriginalUser()
  let stopCountdown = () => {}
  onScopeDispose(() => stopCountdown())

  const vm = reactive({
    form: useForm(),
    currentPassword: '', newPassword: '', confirmPassword: '',
    isCommonPassword: true,
    saving: sending((error) => {
      if (!(error instanceof ApiError)) return (error as Error).message
      const { '': general, ...ofFields } = refusalsOf(error)
      return general ?? Object.values(ofFields)[0] ?? translate('An error occurred while updating your password.')
    }),
    resetSuccess: false,
    /** After the change the dialog stays until the sign-out: "Back" would lead on in a session that has ended. */
    nonDismissable: computed((): boolean => vm.resetSuccess),
    timeToLogout: 5,
    secondText: computed((): string => translate(vm.timeToLogout > 1 ? 'seconds' : 'second')),
    confirm,
    logout: () => modalInstance.close(),
    cancel: () => modalInstance.dismiss(),
    event: (deed: string) => isVelmont() ? `${PARENT} - ${deed}` : undefined,
    track: (deed: string) => { if (isVelmont()) mixPanelService.trackEvent(`${PARENT} - ${deed}`) },
  })

  async function confirm() {
    if (!await here(acceptsPassword(vm, vm.newPassword, 'newPassword'))) return
    commonUtils.genericInfoModal({
      heading: translate(WARNING), hideClose: true,
      paragraphs: [translate('You will be logged out from any active sessions you have, and you’ll need to log back in with your new password. You’ll also have to re-enable Touch ID/Face ID for any devices you use.')],
      buttons: [
        {
          id: 'confirm-action', text: translate('Confirm'), class: 'orvia-btns__primary', onClick: save,
          mixpanel: vm.event(`${WARNING} - Clicked Confirm`),
        },
        {
          id: 'cancel-action', text: translate('Close'), class: 'orvia-btns__secondary',
          mixpanel: vm.event(`${WARNING} - Clicked Close`),
        },
      ],
    })
  }

  /** Removes the credentials with the old password. While acting for somebody else, a saved e-mail address stays: it is the helper's. */
  function forgetOldWays() {
    if (hasCredentials()) secureStorageService.removeCredentials(false).catch(() => {})
    if (isOwnAccount) emailStoreService.removeEmail().catch(() => {})
    return true
  }

  const isPassword = (password: string, isJustSent = false) => touchIdService.validatePassword({ password }).then(() => true, (error: ApiError) => {
    // Right after the change, an ended session proves that it worked. Later, it may have ended for another reason.
    if (isJustSent && endsSession(error)) return true
    if (error.status !== BAD_REQUEST) throw error
    return false
  })
  /** The new password of an earlier try whose answer was lost: it may be the current one by now. */
  let inDoubt: string | undefined

  function save() {
    const { currentPassword, newPassword } = vm
    let isJustSent = true
    return vm.saving.send(async () => {
      const [typed, new_password] = await Promise.all([$crypto.hash(currentPassword), $crypto.hash(newPassword)])
      const current_password = inDoubt && inDoubt !== new_password && await isPassword(inDoubt) ? inDoubt : typed
      await resetPasswordService.updatePassword({ current_password, new_password }).catch((error: ApiError) => {
        if (isLost(error)) inDoubt = new_password
        throw error
      })
      forgetOldWays()
    }, () => {
      vm.resetSuccess = true
      stopCountdown = every(OV_CONSTANTS.numericConstants.UNIT_SECOND, () => {
        if (vm.timeToLogout > 0) vm.timeToLogout--
        else modalInstance.close()
      })
    }, {
      // After a lost answer, the next try counts as the same change only with the same new password.
      about: newPassword,
      success: translate('Your password has been changed. Please log in with the new one.'),
      found: async () => {
        const isSet = isPassword(await $crypto.hash(newPassword), isJustSent)
        isJustSent = false
        return await isSet ? forgetOldWays() : undefined
      },
    })
  }
  return vm
}
export type ChangePassowrdModalCtrl = ReturnType<typeof ChangePassowrdModalCtrl>
