import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Id } from './records'

/** Error if the member hasn't reached the chosen age at diagnosis yet. */
export function ageError(ageChoice?: Id): string | undefined {
  const { appStorage, familyMemberSurveyFactory } = Orvia.services
  const years = appStorage.get<UserInfo>('user_info')?.age
  if (!ageChoice || years == null) return undefined
  const messages: Record<string, string | false> = {}
  familyMemberSurveyFactory.diagnosisAgeChange('age', ageChoice, years * OV_CONSTANTS.DAYS_IN_YEAR_FOR_COMPUTING_AGE, messages)
  return messages.age || undefined
}
