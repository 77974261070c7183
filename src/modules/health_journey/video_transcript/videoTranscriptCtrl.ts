/*
 * Loads the transcript of a video and gives the screen its loading state, an error text and a way
 * back. The form of the id in the route decides both which service is asked and how the error is
 * worded.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'

/** Transcript of a video. A numeric id is a challenge's, any other one that of an article. */
export function videoTranscriptCtrl({ covidContentService, journeysService }: Services, { params }: ScreenInputs) {
  const id = String(params.challengeId)
  // The whole id has to be digits: '42' is a challenge, '42a' is not.
  const isChallenge = /^\d+$/.test(id)

  async function ask() {
    try {
      const { challenge_content } = isChallenge
        ? (await journeysService.getMemberStageChallengeDetail(Number(id))).challenge : await covidContentService.getContentDetails(id)
      return challenge_content?.video_transcript ?? ''
    } catch (error) {
      // Not found counts as having no transcript and gives the same empty text as a record without
      // one. Other errors go on to `loading`.
      if ((error as ApiError).status === OV_CONSTANTS.settings.NOT_FOUND) return ''
      throw error
    }
  }
  return reactive({
    transcript: mayChange('journeys') ? loading(ask) : undefined,
    failure: translateMarkup(isChallenge
      ? 'An error occurred while loading challenge detail. Please contact us at [[email]].'
      : 'An error occurred while loading content detail. Please contact us at [[email]].'),
    goBack: () => { void leadBack('dashboard') },
  })
}
export type videoTranscriptCtrl = ReturnType<typeof videoTranscriptCtrl>
