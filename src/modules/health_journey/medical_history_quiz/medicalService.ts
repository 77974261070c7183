import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { MedicalHistoryPayload, MedicalHistoryQuestionnaire } from '../quiz_forms/records'

const { medical_questionnaire } = OV_CONSTANTS.APIUrls.endpoints

export class MedicalService {
  constructor(private services: Services) {}
  #questionnaire = () => this.services.Divurodarez.one(medical_questionnaire).inBackground()

  getMedicalQuestionnaire = () => this.#questionnaire().get<MedicalHistoryQuestionnaire>()
  submitMedicalQuestionnaire = (answers: MedicalHistoryPayload) => this.#questionnaire().post(answers)
}

declare module '@/core/orvia' {
  interface Services { medicalService: MedicalService }
}
Orvia.service('medicalService', (services) => new MedicalService(services))
