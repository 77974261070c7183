import { configConstant } from '@/core/environment'
import { reloadForNextMember } from '@/core/guard'
import { pageAfterSleep } from '@/core/guard/pathOpens'
import { wantedAfter } from '@/core/guard/signInAgain'
import { goOnWithoutSession, isNobodysPage } from '@/core/guard/withoutSession'
import { Orvia } from '@/core/orvia'
import { endInTab } from '@/core/storage/tab'

/**
 * `isWanted`: true if the member pressed the countdown's sign-out button, false if
 * it ran out. Undefined: a phone has slept, so signing in leads back to the page.
 */
export function signOutForIdling(isWanted?: boolean) {
  if (reloadForNextMember()) return
  const page = !isWanted && configConstant.IS_MOBILE ? pageAfterSleep() : undefined
  const mayGoOn = configConstant.IS_MOBILE ? isNobodysPage(page?.state) : !isWanted
  if (mayGoOn && goOnWithoutSession(page)) return
  const { rootScope, services: { accountsService, appStorage, commonUtils, modalService } } = Orvia
  const wanted = page && isWanted === undefined ? wantedAfter(page.state, page.params) : {}
  modalService.dismissAll()
  commonUtils.updateMixpanelText('Login Page', 'Login Page')
  rootScope.hasSessionEnded = !isWanted
  const end = () => accountsService.logout(!appStorage.get('auth_token'), false, wanted)
  if (isWanted) end()
  else endInTab(end, wanted.next as string | undefined, !!page)
}
