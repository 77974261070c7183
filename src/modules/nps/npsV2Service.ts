/*
 * Talks to the separate NPS service through a REST client that no other service here shares. The
 * token has to be set with `setNpsClientHeaders` before requests that need it, as the client
 * starts with a content type alone. Failures reach the callers.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { RestClient } from '@/core/rest/client'
import type { QuizDefinition } from '../health_journey/quiz_base/quiz'

const { nps_v2 } = OV_CONSTANTS.APIUrls.endpoints

/** The NPS service has an address of its own and takes its paths exactly as written. */
export class NpsV2Service {
  /**
   * The headers are typed as an open record so that `authorization` can be added later.
   */
  readonly client = Object.assign(new RestClient(), {
    baseUrl: configConstant.NPS_V2_BASE_API_URL, headers: { 'Content-Type': 'application/json' } as Record<string, string>,
  })

  /**
   * Changes the headers object in place, so a later call replaces the earlier token.
   */
  setNpsClientHeaders(token: string) { this.client.headers.authorization = `Token ${token}` }

  /** `questionnaire` is null if there is nothing to ask. */
  getQuestionnaire = (query: { event_names: string[] }) =>
    this.client.one(nps_v2.get_questionnaire).get<{ questionnaire: QuizDefinition | null }>(query)
  submitQuestionnaire = (answers: object) => this.client.one(nps_v2.submit_questionnaire).post(answers)
  getAppRatingEligibility = () =>
    this.client.one(nps_v2.get_app_rating_eligibility).get<{ show_app_rating_prompt: boolean }>()
  /**
   * The event is fixed: it reports that the app was rated and carries no further data.
   */
  appRatingEventLog = () => this.client.one(nps_v2.event_log).post({ event_name: 'app_rated', event_data: {} })
}

declare module '@/core/orvia' {
  interface Services { npsV2Service: NpsV2Service }
}
Orvia.service('npsV2Service', () => new NpsV2Service())
