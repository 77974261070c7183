/*
 * Decides what a member is asked on the dashboard: a survey if events are waiting and one is due,
 * otherwise perhaps a rating. The waiting events are in `Orvia.rootScope.npsEvents` and are used
 * up by the first visit that reads them. The flag `useNPSService` picks the service for both the
 * survey and the rating.
 */
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { belongTo } from '@/core/storage/owners'
import { openNpsModal } from '@/shared/commonUtils/dialogs/journeys/openNpsModal'

/** Requests feedback on the app by a survey and, on phones, a rating in the store. Failures aren't shown. */
export class NpsUtils {
  constructor(private services: Services) {}

  /** Resolves to whether a survey opens. */
  async getQuestionnaireAndTriggerNpsModal(event_names: string[]) {
    // A failed request counts as having no questionnaire, so the dashboard can still go on to the
    // rating.
    const answer = await this.services.npsV2Service.getQuestionnaire({ event_names }).catch(() => undefined)
    if (!answer?.questionnaire) return false
    // Not awaited: the caller learns that a survey opens, not when it is closed.
    void openNpsModal(answer.questionnaire)
    return true
  }

  async npsAndAppRatingOnDashboard() {
    const { $featureFlags, appStorage, commonUtils, deviceService } = this.services
    const usesService = !!$featureFlags.fetchedFeatureFlags.useNPSService
    const events = Orvia.rootScope.npsEvents
    // Emptied before the first `await`, so a second call during the request doesn't ask about the
    // same events.
    Orvia.rootScope.npsEvents = undefined
    // With no events this is false without any request, and the rating gets its turn.
    const isAsked = !!events?.length && await (usesService
      ? this.getQuestionnaireAndTriggerNpsModal(events) : commonUtils.getEligibleEventAndTriggerNpsModal(events))
    if (isAsked || !deviceService.isMobileApp || appStorage.get('rating_modal_shown')) return
    const { askForRating } = await import('./askForRating')
    await askForRating(this.services, usesService)
  }
}

declare module '@/core/orvia' {
  interface Services { npsUtils: NpsUtils }
}
Orvia.service('npsUtils', (services) => new NpsUtils(services))
// Waiting events belong to one member and must not lead to a survey for the next.
forgetWithMember({ forget: () => { Orvia.rootScope.npsEvents = undefined } })
belongTo('signedIn', 'rating_modal_shown')
