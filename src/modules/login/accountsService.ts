import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { router } from '@/core/router'

declare global {
  /** The signed-in member, as sign-in stores them under `user_info`. */
  interface UserInfo {
    uuid: string
    email: string
    first_name: string
    last_name: string
    is_original_user?: boolean
    accepted_terms?: boolean
  }
}

export class AccountsService {
  constructor(private services: Services) {}

  logout(_skipServerCall = false, _triggerTouchIdLogin: boolean | null = false, loginStateParams: RouteParams = {}) {
    const { appStorage, Divurodarez } = this.services
    for (const key of ['auth_token', 'user_info']) appStorage.remove(key)
    Divurodarez.deleteAuthHeader()
    void router.stateService.go('login', loginStateParams)
  }
}

declare module '@/core/orvia' {
  interface Services { accountsService: AccountsService }
}
Orvia.service('accountsService', (services) => new AccountsService(services))
