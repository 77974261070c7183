import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { QuizDefinition } from './quiz_base/quiz'

const { endpoints } = OV_CONSTANTS.APIUrls
/** Key of a quiz in `endpoints`. */
export type QuizEndpoint = { [Key in keyof typeof endpoints]: typeof endpoints[Key] extends string ? Key : never }[keyof typeof endpoints]

/** Assessments of the member's health, surveys and check-ins: each is read and answered at one address. */
export class HraService {
  constructor(private services: Services) {}
  #one = (key: QuizEndpoint) => this.services.Divurodarez.one(endpoints[key]).inBackground()

  getSurvey = (key: QuizEndpoint) => this.#one(key).get<QuizDefinition>()
  submitSurvey = (key: QuizEndpoint, answers: object) => this.#one(key).post(answers)
}

/** The quiz "Your Health Portrait". */
export class HealthHistoryService {
  constructor(private services: Services) {}
  getQuiz = () => this.services.hraService.getSurvey('health_history')
  submitQuiz = (answers: object) => this.services.hraService.submitSurvey('health_history', answers)
}

declare module '@/core/orvia' {
  interface Services { hraService: HraService, healthHistoryService: HealthHistoryService }
}
Orvia.service('hraService', (services) => new HraService(services))
Orvia.service('healthHistoryService', (services) => new HealthHistoryService(services))
