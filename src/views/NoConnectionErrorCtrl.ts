import { nextTick, reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

const { rootScope } = Orvia

/** Stands in for the app while it is offline, and leads back to the page that the member came from. */
export function NoConnectionErrorCtrl(
  { commonUtils, deviceService, modalService, throttle }: Services, { params }: ScreenInputs,
) {
  const vm = reactive({ ajaxLoading: false, isStillOffline: false, tryAgain })

  /** Every screen starts afresh. Before the change is through, the reload would end on this page again. */
  async function recover() {
    rootScope.appLoading = false
    await commonUtils.goBackToState(params.params, 'dashboard')
    location.reload()
  }

  async function tryAgain() {
    vm.ajaxLoading = true
    vm.isStillOffline = false
    // The phone tells by itself.
    if (!deviceService.isMobileApp) await throttle.refreshOnlineStatus()
    vm.isStillOffline = !rootScope.isOnline
    if (rootScope.isOnline) await recover().catch(() => {})
    vm.ajaxLoading = false
  }

  if (!rootScope.isAppFreezeModalOpened) void nextTick(() => modalService.dismissTop())
  if (rootScope.isOnline) recover().catch(() => {})
  return vm
}
export type NoConnectionErrorCtrl = ReturnType<typeof NoConnectionErrorCtrl>
