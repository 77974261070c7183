import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { PortalLaunch } from '../clinicalSummaryService'

/** Connects the member's patient portals, for an administrator who acts as the member. */
export function portalImport({ clinicalSummaryService, MfConnect, modalService }: Services) {
  const failure = () => translateMarkup(
    'An error occurred while establishing medfusion connection.[[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].')
  const vm = reactive({
    isOpen: false,
    starting: sending(failure, {
      outcomes: { [OV_CONSTANTS.settings.BAD_REQUEST]: (error) => Object.values(refusalsOf(error))[0] ?? failure() },
    }),
    launch: () => vm.starting.send(() => clinicalSummaryService.getMedFusionData(), open),
  })

  function open({ api_key, customer_uuid, url, user_access_token, user_uuid }: PortalLaunch) {
    const { ON_CLOSE_DIALOG, ON_CREATE_CONNECTION, ON_DONE_MAKING_CONNECTIONS } = MfConnect.USER_EVENTS
    vm.isOpen = true
    MfConnect.launch({
      customerUuid: customer_uuid, userUuid: user_uuid, accessToken: user_access_token, url, apiKey: api_key,
      onEvent(name) {
        if (name === ON_CREATE_CONNECTION) confirm()
        if (name === ON_DONE_MAKING_CONNECTIONS || name === ON_CLOSE_DIALOG) vm.isOpen = false
      },
    })
  }
  function confirm() {
    modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.mfConnectionSuccess, size: 'SIZE_504', backdrop: 'static',
      windowClass: 'modal-center-vertical z-index-1052', resolve: { nonDismissable: true },
    })
  }
  return vm
}
