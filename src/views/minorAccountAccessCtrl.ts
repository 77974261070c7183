import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { shownDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { goToLogin } from '@/modules/login/account_links/goToLogin'
import { useForm } from '@/shared/forms/useForm'
import { acceptsPassword } from '@/shared/password_verifier/passwordRules'

const { ACCESS_PAGE, settings: { BAD_REQUEST } } = OV_CONSTANTS
const failure = () => translateMarkup('An error occurred. Please contact us at [[email]].')

/** Opened by an e-mailed link: a child who has come of age chooses a password and takes over the account. */
export function minorAccountAccessCtrl(services: Services, { params }: ScreenInputs) {
  const { $crypto, minorAccountAccessService } = services
  const link = { uid: String(params.uid), token: String(params.token) }

  const vm = reactive({
    link: params.page === ACCESS_PAGE.TAKE_ACCESS_PAGE ? loading(checkLink) : undefined,
    form: useForm(),
    newPassword: '',
    confirmPassword: '',
    isCommonPassword: true,
    /** Links to the app's stores. Set once the account is taken over. */
    stores: undefined as { app_store_url?: string, play_store_url?: string } | undefined,
    failure,
    saving: sending(failure, { outcomes: { [BAD_REQUEST]: refused } }),
    submitData, signIn: goToLogin,
  })

  /** Checks the link, which works once, and only until the next birthday. */
  async function checkLink(): Promise<{ isGood: boolean, expiresOn?: string }> {
    try {
      const account = await minorAccountAccessService.verifyUserToken(link)
      return { isGood: true, expiresOn: shownDay(account?.upcoming_birthday) }
    } catch (error) {
      if ((error as ApiError).status === BAD_REQUEST) return { isGood: false }
      throw error
    }
  }

  async function submitData() {
    if (!await acceptsPassword(vm, vm.newPassword, 'newPassword')) return
    const passwords = [vm.newPassword, vm.confirmPassword]
    await vm.saving.send(async () => {
      const [new_password1, new_password2] = await Promise.all(passwords.map((password) => $crypto.hash(password)))
      return minorAccountAccessService.setPassword({ ...link, new_password1: new_password1!, new_password2: new_password2! })
    }, (stores) => { vm.stores = stores || {} }, {
      entry: passwords, found: async () => (await checkLink()).isGood ? undefined : {}, success: translate('Your password is set. You can log in now.'),
    })
  }

  /** Checks the link again: it may have run out since the page was opened, or was used in another tab. */
  function refused() {
    checkLink().then((newer) => { vm.link!.data = newer }, () => {})
    return failure()
  }

  if (!vm.link) void leadOn('login')
  return vm
}
export type minorAccountAccessCtrl = ReturnType<typeof minorAccountAccessCtrl>
