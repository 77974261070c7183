/*
 * Lets the member choose whether to share data with the client, and saves the choice. Loading the
 * profile sets the switch, and `next` sends its value, leads to the dashboard and opens the
 * MyChart dialog there if the parameters ask for it. Under a theme other than the one it is
 * offered for, no profile is loaded and the screen leads away at once.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'

const { CONNECT_MYCHART_MODAL_TEXT, THEME_NAME } = OV_CONSTANTS

/** Asks whether the client may see the member's data. */
export function DataSharingCtrl({ commonUtils, myChartUtils, profileService }: Services, { params }: ScreenInputs) {
  const isOffered = commonUtils.getCurrentTheme() === THEME_NAME.BROOKHALE
  const vm = reactive({
    isDataSharedWithClient: false,
    page: isOffered ? loading(async () => {
      // `vm` may be used only after this await: if `loading` calls the function at once, `vm`
      // doesn't exist yet.
      const profile = await profileService.getProfile()
      vm.isDataSharedWithClient = !!profile.is_data_shared_with_client
      return profile
    }) : undefined,
    saving: sending(() => translateMarkup(
      'An error occurred while updating your data sharing preferences. Please contact us at [[email]].'), { mayRepeat: true }),
    next, goBack,
  })

  function next() {
    const isShared = vm.isDataSharedWithClient
    return vm.saving.send(async () => {
      await profileService.updateClientSharing(isShared).catch((error: unknown) => {
        vm.isDataSharedWithClient = !isShared
        throw error
      })
      // Not awaited, as the choice is already saved and a failed refresh must not hold up the way
      // on.
      profileService.refreshProfileCache().catch(() => {})
    }, async () => {
      await leadBack('dashboard', {}, { replace: true }).catch(() => {})
      // The portal leads back to the page behind its dialog, so open the dialog over the page that asked for the records.
      if (params.showMyChartConnect) {
        void myChartUtils.openConnectMychartModal(undefined, undefined, CONNECT_MYCHART_MODAL_TEXT.GET_MEDICAL_RECORD)
      }
    })
  }

  function goBack() { void leadBack('dashboard') }

  if (!isOffered) void leadBack('dashboard', {}, { replace: true })
  return vm
}
export type DataSharingCtrl = ReturnType<typeof DataSharingCtrl>
