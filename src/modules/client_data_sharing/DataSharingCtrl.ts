import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'

const { CONNECT_MYCHART_MODAL_TEXT, THEME_NAME } = OV_CONSTANTS

/** Asks whether the client may see the member's data. */
export function DataSharingCtrl({ commonUtils, myChartUtils, profileService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    isOffered: commonUtils.getCurrentTheme() === THEME_NAME.BROOKHALE,
    isDataSharedWithClient: false,
    ajaxLoading: true,
    apiError: undefined as Markup | undefined,
    next, goBack,
  })

  let saved = false

  async function load() {
    try {
      saved = !!(await profileService.getProfile()).is_data_shared_with_client
      vm.isDataSharedWithClient = saved
    } catch (error) {
      commonUtils.openErrorModal(false, true, false, undefined, false, (error as ApiError).status)
    } finally {
      vm.ajaxLoading = false
    }
  }

  async function next() {
    vm.ajaxLoading = true
    vm.apiError = undefined
    try {
      await profileService.updateClientSharing(vm.isDataSharedWithClient)
      profileService.refreshProfileCache().catch(() => {})
      if (params.showMyChartConnect) {
        void myChartUtils.openConnectMychartModal(undefined, undefined, CONNECT_MYCHART_MODAL_TEXT.GET_MEDICAL_RECORD)
      } else goBack()
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      vm.isDataSharedWithClient = saved
      vm.apiError = translateMarkup('An error occurred while updating your data sharing preferences. Please contact us at [[email]].')
    } finally {
      vm.ajaxLoading = false
    }
  }

  function goBack() { void commonUtils.goBackToState(params.params, 'dashboard') }

  if (vm.isOffered) void load()
  else goBack()
  return vm
}
export type DataSharingCtrl = ReturnType<typeof DataSharingCtrl>
