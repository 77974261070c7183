import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'

export interface AccountMessage { heading: string, description: string, button: string }

const { ACCOUNT_VERIFICATION, settings } = OV_CONSTANTS

/** What the two screens behind an e-mailed account link have in common. */
export function useAccountLink() {
  const vm = reactive({
    ajaxLoading: true,
    /** Shows once the server has confirmed the link. */
    message: undefined as AccountMessage | undefined,
    /** The link leads nowhere any more: the account is gone, or the link was used or is too old. */
    notice: undefined as 'removed' | 'invalid' | undefined,
    failed: false,
  })

  function explain({ status, response }: ApiError) {
    if (status === settings.BAD_REQUEST) {
      const [reason] = (response.data as { token?: string[] } | undefined)?.token ?? []
      vm.notice = reason === ACCOUNT_VERIFICATION.USER_DELETE_MESSAGE ? 'removed' : 'invalid'
    } else {
      vm.failed = !Orvia.services.commonUtils.getExpectedExceptionStatusCodes().includes(status)
    }
  }

  /** True when the server agreed. */
  async function ask(request: () => Promise<unknown>) {
    vm.ajaxLoading = true
    vm.failed = false
    try {
      await request()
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
