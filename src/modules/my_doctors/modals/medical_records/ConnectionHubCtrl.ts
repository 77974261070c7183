/*
 * Fetches the sign-in address of a hub and takes the member there. On the web the page itself is
 * left; in the mobile app the dialog closes and an in-app browser opens, which is watched until
 * the hub returns a status code. That code is then handed to the page that processes the request.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { leaveForSite } from '@/core/native/leaveForSite'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { wordsFor } from '@/modules/my_chart/connectDialog'
import { closeWithSession, connectingPortal } from '@/modules/my_chart/modals/ConnectMyChartCtrl'
import type { ConnectMyChartCtrl } from '@/modules/my_chart/modals/ConnectMyChartCtrl'
import { answerBehindHash } from '@/shared/commonUtils/navigation/queryString'

interface Inputs { modalInstance: ModalInstance, connection_hub_id: string, portal: string }

/** Leads to the sign-in of a hub, which knows the portals of several organisations. */
export function ConnectionHubCtrl(
  { deviceService, inAppBrowserService, modalService, resourcesService, tokenServices }: Services,
  { connection_hub_id, modalInstance, portal }: Inputs,
): ConnectMyChartCtrl {
  const names = { clientName: '', myChartOrgNameLong: portal, myChartOrgNameShort: portal, offersNoAccount: false }
  const vm = reactive({
    nonDismissable: true, later: translate('Not Right Now'), connecting: connectingPortal(names), connect, names,
    paragraphs: wordsFor(OV_CONSTANTS.CONNECT_MYCHART_MODAL_TEXT.GET_MEDICAL_RECORD, names, portal),
    offersNoAccount: false, hasNoAccount() {}, leave: () => modalInstance.dismiss(),
  })

  function connect() {
    void vm.connecting.send(async () => {
      const { jwt_token } = await resourcesService.getUserJWTToken()
      // The address needs the member's token, so the two requests run in turn. The current page
      // goes along in base64 as the place to return to.
      const { url } = await tokenServices.generateOAuthUrl(connection_hub_id, jwt_token, { portal_redirect_url: btoa(location.href) })
      // Throwing inside the task makes this a failed request, so the handler below never gets to
      // open such an address.
      if (!isSafeAddress(url)) throw new Error('The sign-in has no safe address.')
      return url
    }, (url) => {
      // Leaving goes through the same `connecting`, so a failure to leave is treated like a failed
      // request.
      if (!deviceService.isMobileApp) return vm.connecting.send(() => leaveForSite(url))
      modalInstance.close()
      // Addresses without a status code behind the hash are steps on the way and don't end the
      // visit.
      inAppBrowserService.openUntil(url, (address) => !!answerBehindHash(address).status_code, finish)
    })
  }

  function finish(address: string) {
    void openPage('third_party_request_process', {
      domain: OV_CONSTANTS.REDIRECT_DOMAINS.CONNECTION_HUB_INSURANCE, app_type: 'mobile',
      status_code: answerBehindHash(address).status_code,
    })
  }

  closeWithSession(vm, modalService)
  return vm
}
