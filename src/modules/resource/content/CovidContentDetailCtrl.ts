/*
 * Loads one content by the id in the address and holds what its page shows: the player's state,
 * the transcript and the text for a failure. The arrow on the page and the browser's own "Back"
 * share `goBack`, so both close an open transcript before they leave.
 */
import { computed, reactive } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'

/** One article or video. While its transcript is read the video waits. */
export function CovidContentDetailCtrl(
  { commonUtils, covidContentService, mixPanelService }: Services, { params }: ScreenInputs,
) {
  // `failure` can refer to `vm` inside its definition because a computed value is worked out only
  // when read. It gives the general text even without an error, so it means something only after
  // loading has failed.
  const vm = reactive({
    content: loading(async () => {
      const content = await covidContentService.getContentDetails(String(params.contentId))
      // Tracked after the answer has arrived, so a failed load doesn't count as a view.
      mixPanelService.trackEvent('Covid-19 content viewed', { challenge_unique_id: params.contentId })
      return content
    }),
    failure: computed((): string | Markup => (vm.content.error as ApiError | undefined)?.status === OV_CONSTANTS.settings.NOT_FOUND
      ? translate('Content not found.')
      : translateMarkup('An error occurred while loading content detail. Please contact us at [[email]].')),
    isPlayerReady: false,
    showsTranscript: false,
    fail: () => { commonUtils.videoErrorModal(params, 'covid_content') },
    goBack() {
      if (vm.showsTranscript) vm.showsTranscript = false
      else void leadBack('covid_content')
    },
  })
  // The first function tells whether "Back" leaves the page, which is so only while the transcript
  // is closed.
  backBySteps(() => !vm.showsTranscript, vm.goBack)
  return vm
}
export type CovidContentDetailCtrl = ReturnType<typeof CovidContentDetailCtrl>
