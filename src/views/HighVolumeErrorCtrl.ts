import { nextTick, onScopeDispose, watch } from 'vue'
import { isErrorPage, startAnew } from '@/core/guard/errorPages'
import { latestTarget } from '@/core/guard/wantedPage'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { THROTTLE_WINDOW } from '@/core/throttle/throttle'

const { rootScope } = Orvia

/** After a reload, a recent stored value says whether live chat is off, until the settings have loaded. */
function restoreLiveChatSwitch({ appStorage }: Services) {
  const isFresh = Date.now() < appStorage.get('timeOfLiveChatDisabled', 0) + THROTTLE_WINDOW
  if (isFresh) rootScope.liveChatDisabled ??= appStorage.get<boolean>('liveChatDisabled')
}

/** Stands in for the app while an API it cannot work without is overloaded. */
export function HighVolumeErrorCtrl(services: Services) {
  const { appStorage, deviceService, loginFactory, modalService, throttle } = services

  function goBack() {
    // Don't disturb members on their way to another page.
    if (!isErrorPage(latestTarget)) return
    const { state, params } = rootScope.previousState ?? { state: 'dashboard', params: {} }
    void leaveFor(state, params, { replace: true })
  }
  /** Visitors have neither header nor menu. */
  function hideHeaderAndMenu(hidden: boolean) {
    const isSignedIn = !!appStorage.get('user_info')
    rootScope.hideMobileHeader = hidden && isSignedIn
    if (isSignedIn) Orvia.broadcast('showHideMenu', hidden)
  }
  onScopeDispose(() => hideHeaderAndMenu(false))

  const answersAgain = () => (!deviceService.isMobileApp || rootScope.isOnline)
    && Object.keys(rootScope.statusOfEssentialAPIs).length > 0 && !throttle.isEssentialApiFailing()
  watch(answersAgain, (again) => again ? goBack() : hideHeaderAndMenu(true), { immediate: true })

  if (!rootScope.isAppFreezeModalOpened) void nextTick(() => modalService.dismissTop())
  restoreLiveChatSwitch(services)
  return { tryAgain: startAnew, contactSupport: () => loginFactory.liveChat() }
}
export type HighVolumeErrorCtrl = ReturnType<typeof HighVolumeErrorCtrl>

declare module '@/core/orvia' {
  interface RootScope { hideMobileHeader?: boolean }
}
