import { reactive } from 'vue'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'

/** The account waits for the member to prove that its e-mail address is theirs. */
export function emailUnclaimedCtrl(services: Services, { params }: ScreenInputs) {
  const { accountAccessService, commonUtils, loginFactory } = services
  const vm = reactive({
    user_email: String(params.email ?? ''),
    ajaxLoading: false,
    isSent: false,
    emailError: false,
    sendNow,
    getSupport: () => loginFactory.liveChat(),
    goToLogin: () => { void leaveFor('login') },
  })

  async function sendNow() {
    vm.ajaxLoading = true
    vm.emailError = false
    try {
      await accountAccessService.sendVerificationEmail({ email: vm.user_email })
      vm.isSent = true
    } catch (error) {
      vm.emailError = !commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
    } finally {
      vm.ajaxLoading = false
    }
  }

  if (!vm.user_email) vm.goToLogin()
  return vm
}
export type emailUnclaimedCtrl = ReturnType<typeof emailUnclaimedCtrl>
