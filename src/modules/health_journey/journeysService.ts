import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export class JourneysService {
  constructor(private services: Services) {}
  readonly #announced = new Set<number>()

  /** Each completed challenge is announced once in a run of the app. */
  isChallengeNotCompleted = (id: number) => !this.#announced.has(id)
  setChallengeCompleted(id: number) { this.#announced.add(id) }

  /** The member's own copy of a challenge, when there is one. */
  getEligibleMscId = (challengeId: number) =>
    this.services.Divurodarez.one(OV_CONSTANTS.APIUrls.endpoints.get_eligible_msc_id, challengeId).get<{ msc_id?: number }>()
}

declare module '@/core/orvia' {
  interface Services { journeysService: JourneysService }
}
Orvia.service('journeysService', (services) => new JourneysService(services))
