import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import type { ConnectMyChartCtrl } from '@/modules/my_chart/modals/ConnectMyChartCtrl'
import { answerBehindHash } from '@/shared/commonUtils/navigation/queryString'
import type { ModalInstance } from '@/shared/modal/modalService'

interface Inputs { modalInstance: ModalInstance, connection_hub_id: string, portal: string }

/** Leads to the sign-in of a hub, which knows the portals of several organisations. */
export function ConnectionHubCtrl(
  { commonUtils, deviceService, inAppBrowserService, resourcesService, tokenServices }: Services,
  { connection_hub_id, modalInstance, portal }: Inputs,
): ConnectMyChartCtrl {
  const later = translate('Not Right Now')
  const vm = reactive({
    nonDismissable: true, ajaxLoading: false, later, connect, leave: () => modalInstance.dismiss(),
    names: { clientName: '', myChartOrgNameLong: portal, myChartOrgNameShort: portal, offersNoAccount: false },
    paragraphs: [translate(
      'To access your medical records from this provider, please connect to your [[myChartOrgNameLong]] account. It’s a big step towards getting a single view into your health data!',
      { myChartOrgNameLong: portal })],
    offersNoAccount: false, hasNoAccount: async () => {},
  })

  async function connect() {
    vm.ajaxLoading = true
    const portal_redirect_url = btoa(location.href)
    try {
      const { jwt_token } = await resourcesService.getUserJWTToken()
      const { url } = await tokenServices.generateOAuthUrl(connection_hub_id, jwt_token, { portal_redirect_url })
      if (!deviceService.isMobileApp) return location.assign(url)
      modalInstance.close()
      inAppBrowserService.openUntil(url, (address) => !!answerBehindHash(address).status_code, finish)
    } catch {
      vm.ajaxLoading = false
    }
  }

  function finish(address: string) {
    const { current, params } = router.globals
    void commonUtils.goToState('third_party_request_process', {
      domain: OV_CONSTANTS.REDIRECT_DOMAINS.CONNECTION_HUB_INSURANCE, app_type: 'mobile',
      status_code: answerBehindHash(address).status_code,
    }, current.name, params)
  }

  // It names the member, so it must not stay when they have left.
  Orvia.listen('isLoggedIn', (isSignedIn) => { if (!isSignedIn) modalInstance.dismiss() })
  return vm
}
