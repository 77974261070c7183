/*
 * Keeps a dialog in front of the member until the app is online again. Each "Try again" closes the
 * current dialog, checks the connection and opens a new one if the check fails. The caller gets a
 * single instance that stands for the whole series.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

function show() {
  const modal: ModalInstance = Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.noInternetConnectionModal, backdrop: 'static',
    resolve: {
      heading: translate('Oops! No internet connection'),
      paragraphs: [translate(
        'Your internet connection seems to be offline. To be able to use the app, you need to be online.')],
      hideClose: true,
      removeImgBg: true,
      buttons: [{
        id: 'accept-action', class: 'orvia-btns__primary', text: translate('Try again'), onClick: () => modal.close(),
      }],
    },
  })
  return modal
}

async function isOnline() {
  const { rootScope, services: { commonUtils, deviceService, networkService } } = Orvia
  // In the mobile app the network service knows the state. Elsewhere a request decides, a failed
  // one counts as offline, and `rootScope.isOnline` is updated too.
  if (deviceService.isMobileApp) return networkService.online
  return rootScope.isOnline = await commonUtils.isUserOnline().catch(() => false)
}

/** "Try again" reopens the dialog until the connection is back. Only then does `result` resolve. */
export function openNoConnectionModal(): ModalInstance {
  const { rootScope } = Orvia
  let shown: ModalInstance

  async function untilOnline() {
    rootScope.isNoConnectionModalOpen = true
    try {
      do {
        shown = show()
        await shown.result
      } while (!await isOnline())
    } finally {
      rootScope.isNoConnectionModalOpen = false
    }
  }

  // Runs up to its first `await` at once, so `shown` is set before the instance below is returned.
  const result = untilOnline()
  // Dismissing the dialog ends the loop and rejects `result`. This keeps the rejection from being
  // reported as unhandled when no caller listens.
  result.catch(() => {})
  // `shown` is read at the time of the call, so these reach the dialog that is open now, not the
  // first one.
  return { result, close: () => shown.close(), dismiss: (reason) => shown.dismiss(reason) }
}

declare module '@/core/orvia' {
  interface RootScope { isNoConnectionModalOpen?: boolean }
}
