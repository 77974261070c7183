/*
 * Reads and submits the `base_health_quiz` through `hraService`, and fetches risk figures and
 * prevention opportunities through `Divurodarez`. It keeps no results: each call makes a new
 * request and hands its promise to the caller.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

const { geometrics, prevention_opportunities } = OV_CONSTANTS.APIUrls.endpoints

/** The platform's risk model: its assessment, the member's risks, and what they would be if something changed. */
export class BaseHealthService {
  constructor(private services: Services) {}
  /**
   * Appends its arguments to the base address: none for the list, an id for one record, and the id
   * with `geometrics.assess` for a what-if value.
   */
  #one = (...path: (string | number)[]) => this.services.Divurodarez.one(geometrics.base, ...path)

  getQuiz = () => this.services.hraService.getSurvey('base_health_quiz')
  submitQuiz = (answers: object) => this.services.hraService.submitSurvey('base_health_quiz', answers)

  geometricList = () => this.#one().get<unknown[]>()
  getGeometricDetail = (id: number) => this.#one(id).get<Record<string, unknown>>()
  getWhatIfValue = (id: number, payload: object) => this.#one(id, geometrics.assess).ask<Record<string, unknown>>(payload)
  getPreventionOpportunites = () => this.services.Divurodarez.one(prevention_opportunities).get<unknown[]>()
}

declare module '@/core/orvia' {
  interface Services { baseHealthService: BaseHealthService }
}
Orvia.service('baseHealthService', (services) => new BaseHealthService(services))
