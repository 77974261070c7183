/*
 * Posts a member's like or dislike of one challenge. The id stands between the two fixed parts of
 * the address, and the caller gets the promise of the request, so handling a failure is up to the
 * caller.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

/** 1: like, 2: dislike. */
export interface ChallengeFeedback { response: 1 | 2 }

const { challenge_feedback, challenge_feedback_base } = OV_CONSTANTS.APIUrls.endpoints.journey_challenge

export class ChallengeFeedbackService {
  constructor(private services: Services) {}

  submitFeedback = (feedback: ChallengeFeedback, mscId: number) =>
    this.services.Divurodarez.one(challenge_feedback_base, mscId, challenge_feedback).inBackground().post(feedback)
}

declare module '@/core/orvia' {
  interface Services { challengeFeedbackService: ChallengeFeedbackService }
}
Orvia.service('challengeFeedbackService', (services) => new ChallengeFeedbackService(services))
