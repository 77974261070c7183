import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'

export interface AccountMessage { heading: string, description: string, button: string }

const { ACCOUNT_VERIFICATION, settings } = OV_CONSTANTS

/** What the two screens behind an e-mailed account link have in common. */
export function useAccountLink() {
  const { rootScope, services: { commonUtils } } = Orvia
  // It says that all went well, which nobody knows yet.
  const { pageTitle } = rootScope
  rootScope.pageTitle = ''

  const vm = reactive({
    ajaxLoading: true,
    /** Shows once the server has confirmed the link. */
    message: undefined as AccountMessage | undefined,
    /** The link leads nowhere any more: the account is gone, or the link was used or is too old. */
    notice: undefined as 'removed' | 'invalid' | undefined,
    failed: false,
    /** What there is instead of the message. */
    problem: '',
    /** What to do about a link that is too old. */
    advice: '',
  })

  function explain({ status, response }: ApiError) {
    if (status === settings.BAD_REQUEST) {
      const [reason] = (response.data as { token?: string[] } | undefined)?.token ?? []
      vm.notice = reason === ACCOUNT_VERIFICATION.USER_DELETE_MESSAGE ? 'removed' : 'invalid'
      vm.message = undefined
    } else {
      vm.failed = !commonUtils.getExpectedExceptionStatusCodes().includes(status)
    }
    if (vm.message) return
    rootScope.pageTitle = vm.problem = translate(
      vm.notice === 'removed' ? 'Account Deactivated' : vm.notice ? 'Link Expired' : 'Something Went Wrong')
  }

  /** True when the server agreed. */
  async function ask(request: () => Promise<unknown>) {
    vm.ajaxLoading = true
    vm.failed = false
    try {
      await request()
      rootScope.pageTitle = pageTitle
      return true
    } catch (error) {
      explain(error as ApiError)
      return false
    } finally {
      vm.ajaxLoading = false
    }
  }
  return { vm, ask }
}
