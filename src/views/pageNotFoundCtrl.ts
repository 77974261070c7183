import { nextTick } from 'vue'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'

/** For addresses that lead nowhere, and for failures of the server. */
export function pageNotFoundCtrl({ appStorage, modalService }: Services) {
  const isServerError = router.globals.current.name === 'server_error'
  const { previousState } = Orvia.rootScope
  if (!Orvia.rootScope.isAppFreezeModalOpened) void nextTick(() => modalService.dismissTop())
  return {
    isServerError,
    isSignedIn: !!appStorage.get('auth_token'),
    /** The server may answer by now; an address that leads nowhere never will. */
    canTryAgain: isServerError && !!previousState,
    tryAgain: () => { void leaveFor(previousState!.state, previousState!.params, { replace: true }) },
    goOn: (state: 'dashboard' | 'login') => { void leaveFor(state) },
  }
}
export type pageNotFoundCtrl = ReturnType<typeof pageNotFoundCtrl>
