import { OV_CONSTANTS } from '@/core/constants/first'
import { loadScreen } from '@/core/screens'

const { templateUrls } = OV_CONSTANTS
const DIALOGS = [
  [templateUrls.noInternetConnectionModal],
  [templateUrls.errorModalTemplate, 'ErrorModalCtrl'],
  [templateUrls.throttleRequestsModal, 'ThrottleRequestsModalCtrl'],
] as const

/** Fetches the dialogs that tell of a lost connection while there still is one. */
export function fetchOfflineDialogs() {
  const fetch = () => { for (const [template, controller] of DIALOGS) loadScreen(template, controller).catch(() => {}) }
  setTimeout(fetch, 3_000)
}
