import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'

/** The words of a video, of a challenge or of other content: the latter has no number for its id. */
export function videoTranscriptCtrl({ commonUtils, covidContentService, journeysService }: Services, { params }: ScreenInputs) {
  const id = String(params.challengeId)
  const isChallenge = /^\d+$/.test(id)
  const vm = reactive({
    transcript: mayChange('journeys') ? loading(async () => {
      const { challenge_content } = isChallenge
        ? (await journeysService.getMemberStageChallengeDetail(Number(id))).challenge : await covidContentService.getContentDetails(id)
      return challenge_content?.video_transcript ?? ''
    }) : undefined,
    failure: computed((): Markup | undefined => (vm.transcript?.error as ApiError | undefined)?.status === OV_CONSTANTS.settings.NOT_FOUND
      ? undefined : translateMarkup(isChallenge
        ? 'An error occurred while loading challenge detail. Please contact us at [[email]].'
        : 'An error occurred while loading content detail. Please contact us at [[email]].')),
    goBack: () => { void commonUtils.goBackToState(params.params, 'dashboard') },
  })
  return vm
}
export type videoTranscriptCtrl = ReturnType<typeof videoTranscriptCtrl>
