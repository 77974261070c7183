import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type {
  Id, QuestionnaireAnswersBody, QuestionnaireDetail, QuestionnaireReply, QuestionnaireResponseItem, QuestionnaireResultContent,
  SubmittedQuestionnaire,
} from '@/shared/questionnaire/records'

const { questionnaire: paths, submit_notification_questionnaire } = OV_CONSTANTS.APIUrls.endpoints

/** Screens show failures themselves, so that no error page replaces filled-in answers. */
export class QuestionnaireService {
  constructor(private services: Services) {}

  getQuestionnaireDetail = (identity: string, query?: object, base = paths.base_journeys_questionnaire) =>
    this.#detail(query, base, identity)
  getCareNeedQuestionnaireDetail = (identity: string, query: { care_need_id: number }) =>
    this.getQuestionnaireDetail(identity, query, paths.base_care_need_questionnaire)
  getPharmaceuticalQuestionnaireDetail = (identity: string, query?: object) =>
    this.getQuestionnaireDetail(identity, query, paths.base_pharmaceuticals_questionnaire)
  getNotificationPreferenceQuestionnaireDetail = (query?: object) => this.#detail(query, paths.notification_questionnaire)

  submitQuestionnaire = (
    id: number, body: QuestionnaireAnswersBody, token: string, base = paths.base_journeys_questionnaire,
  ) => this.#submit<SubmittedQuestionnaire>(body, token, base, id)
  submitCareNeedQuestionnaire = (id: number, body: QuestionnaireAnswersBody, token: string) =>
    this.submitQuestionnaire(id, body, token, paths.base_care_need_questionnaire)
  submitNotificationQuestionnaire = (id: number, body: QuestionnaireAnswersBody, token: string) =>
    this.#submit(body, token, submit_notification_questionnaire, id)
  submitAssessment = (id: number, body: QuestionnaireAnswersBody, token: string) =>
    this.#submit<SubmittedQuestionnaire | null>(body, token, paths.assessment_base, id, paths.attempt)
  getQuestionnaireResultContent = (id: number, body: QuestionnaireAnswersBody, token: string) =>
    this.#answered(token, paths.result_content, id).ask<QuestionnaireResultContent>(body)

  getQuestionnaireResponse = (identity: string, query?: { member_stage_challenge_id?: number }) =>
    this.#one(paths.base, identity, paths.response).get<QuestionnaireResponseItem[]>(query)

  #one = (...path: Id[]) => this.services.Divurodarez.one(...path).inBackground()
  #detail = (query: object | undefined, ...path: string[]): Promise<QuestionnaireReply> =>
    this.#one(...path, paths.detail).getWithHeaders<QuestionnaireDetail>(query)
  #answered = (token: string, ...path: Id[]) => this.#one(...path).withHeaders({ 'response-token': token })
  #submit = <T>(body: QuestionnaireAnswersBody, token: string, ...path: Id[]) => this.#answered(token, ...path).post<T>(body)
}

declare module '@/core/orvia' {
  interface Services { questionnaireService: QuestionnaireService }
}
Orvia.service('questionnaireService', (services) => new QuestionnaireService(services))
