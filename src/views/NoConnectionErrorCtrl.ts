import { nextTick, reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { startAfresh } from '@/core/start/connection'

const { rootScope } = Orvia

/** Stands in for the app while it is offline, and leads back to the page that the member came from. */
export function NoConnectionErrorCtrl({ deviceService, modalService, throttle }: Services) {
  const vm = reactive({ ajaxLoading: !!rootScope.isOnline, isStillOffline: false, tryAgain })

  async function tryAgain() {
    vm.ajaxLoading = true
    vm.isStillOffline = false
    // The phone app reports its status by itself; in a browser it has to be checked.
    if (!deviceService.isMobileApp) await throttle.refreshOnlineStatus()
    vm.isStillOffline = !rootScope.isOnline
    if (rootScope.isOnline) await startAfresh()
    vm.ajaxLoading = false
  }

  if (!rootScope.isAppFreezeModalOpened) void nextTick(() => modalService.dismissTop())
  if (rootScope.isOnline) void startAfresh().finally(() => { vm.ajaxLoading = false })
  return vm
}
export type NoConnectionErrorCtrl = ReturnType<typeof NoConnectionErrorCtrl>
