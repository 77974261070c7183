import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'

export interface AccountMessage { heading: string, description: string, button: string }
/** "removed": the account is gone. "invalid": the link was used or is too old. */
type LinkState = 'good' | 'removed' | 'invalid'

const { ACCOUNT_VERIFICATION, settings } = OV_CONSTANTS

/** Undefined for errors that say nothing about the link, like a lost connection. */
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
  // The page's own title reports success, so it waits for the check of the link.
  const { pageTitle } = rootScope
  rootScope.pageTitle = ''

  const vm = reactive({
    link: loading(() => tryLink(check)),
    /** Shows once the server has confirmed the link. */
    message,
    /** Heading in place of `message` when the link doesn't work. */
    problem: computed((): string => vm.link.isLoading || vm.link.data === 'good' ? '' : translate(
      vm.link.data === 'removed' ? 'Account Deactivated' : vm.link.data ? 'Link Expired' : 'Something Went Wrong')),
    /** What to do about a link that is too old. */
    advice: '',
  })
  watch(() => !vm.link.isLoading && (vm.problem || pageTitle), (title) => { if (title) rootScope.pageTitle = title })
  return vm
}
