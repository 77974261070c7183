import { OV_CONSTANTS } from '../constants/first'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import type { AppUrls } from '../settings/records'

export interface AppUpdate { nonDismissable: true, update(): void }

/** Whether the server no longer accepts this version of the phone app. Other error handlers then leave the failure to the dialog below. */
export const needsUpdate = (status: number) =>
  Orvia.services.deviceService.isMobileApp && status === OV_CONSTANTS.settings.APP_EXPIRED

/** This dialog can't be closed: it only leads to the app store. */
export function openUpdateModal(body: unknown) {
  const { rootScope, services: { inAppBrowserService, modalService } } = Orvia
  const { app_urls, data } = (body ?? {}) as { app_urls?: AppUrls, data?: { app_urls?: AppUrls } }
  const urls = rootScope.APP_URLS = app_urls ?? data?.app_urls ?? {}
  const { appStoreLink, playStoreLink } = THEME_CONSTANTS.THEME_URLS
  const store = rootScope.isIOS ? urls.app_store_url || appStoreLink : urls.play_store_url || playStoreLink
  const update = () => { inAppBrowserService.openInAppWindow(store, '_system', undefined, undefined, false, true) }

  modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.updateModal, size: 350, windowClass: 'modal-center-vertical update-modal',
    backdrop: 'static', keyboard: false, resolve: { nonDismissable: true, update },
  })
}
