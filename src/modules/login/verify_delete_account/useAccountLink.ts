import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'

export interface AccountMessage { heading: string, description: string, button: string }
/** The link leads nowhere any more: the account is gone, or the link was used or is too old. */
type LinkState = 'good' | 'removed' | 'invalid'

const { ACCOUNT_VERIFICATION, settings } = OV_CONSTANTS

/** Any other failure than a refusal says nothing about the link. */
export function refusedLink({ response, status }: ApiError): LinkState | undefined {
  if (status !== settings.BAD_REQUEST) return
  const [reason] = (response.data as { token?: string[] } | undefined)?.token ?? []
  return reason === ACCOUNT_VERIFICATION.USER_DELETE_MESSAGE ? 'removed' : 'invalid'
}

export const tryLink = (check: () => Promise<unknown>) => check().then((): LinkState => 'good', (error: ApiError) => {
  const state = refusedLink(error)
  if (state) return state
  throw error
})

/** What the two screens behind an e-mailed account link have in common. */
export function useAccountLink(check: () => Promise<unknown>, message: AccountMessage) {
  const { rootScope } = Orvia
  // It says that all went well, which nobody knows yet.
  const { pageTitle } = rootScope
  rootScope.pageTitle = ''

  const vm = reactive({
    link: loading(() => tryLink(check)),
    /** Shows once the server has confirmed the link. */
    message,
    /** What there is instead of the message. */
    problem: computed((): string => vm.link.isLoading || vm.link.data === 'good' ? '' : translate(
      vm.link.data === 'removed' ? 'Account Deactivated' : vm.link.data ? 'Link Expired' : 'Something Went Wrong')),
    /** What to do about a link that is too old. */
    advice: '',
  })
  watch(() => !vm.link.isLoading && (vm.problem || pageTitle), (title) => { if (title) rootScope.pageTitle = title })
  return vm
}
