/*
 * Sends the survey and rating requests through the app's general REST client. They all start from
 * `#one`, which marks them as background requests, and each caller handles its own failures, since
 * nothing is caught here. Importing the module registers the service.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { AppRatingSettings } from '@/core/settings/records'
import type { QuizDefinition } from '../health_journey/quiz_base/quiz'

const { endpoints } = OV_CONSTANTS.APIUrls

/** NPS survey and app rating while the flag `useNPSService` is off. */
export class NpsService {
  constructor(private services: Services) {}
  #one = (path: string) => this.services.Divurodarez.one(path).inBackground()

  /**
   * The list in the answer may be missing or null, so callers must check it before they read its
   * length.
   */
  getEligibleEvent = (query: { events: string[] }) =>
    this.#one(endpoints.eligible_nps_events).get<{ eligible_event_list?: string[] | null }>(query)
  getSurvey = () => this.#one(endpoints.nps_quiz).get<QuizDefinition>()
  submitSurvey = (answers: object) => this.#one(endpoints.nps_quiz).post(answers)
  getAppRatingTriggerDetail = () => this.#one(endpoints.check_app_rating_trigger).get<AppRatingSettings>()
  updateAppRatingActivity = () => this.#one(endpoints.update_app_rating_activity).post({})
}

declare module '@/core/orvia' {
  interface Services { npsService: NpsService }
}
Orvia.service('npsService', (services) => new NpsService(services))
