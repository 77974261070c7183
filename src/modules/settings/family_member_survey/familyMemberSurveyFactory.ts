import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

const AGE_GROUPS: Record<string, number | undefined> = OV_CONSTANTS.AGE_GROUPS

/** For all forms that ask for diagnoses and the age at diagnosis. */
const familyMemberSurveyFactory = {
  /** Puts an error into `messages` if the person hasn't reached the chosen age yet. */
  diagnosisAgeChange(
    disease: string | number, ageChoice: string | number, ageInDays: number, messages: Record<string, string | false>,
  ) {
    messages[disease] = ageInDays < (AGE_GROUPS[ageChoice] ?? 0) && translate('Please select valid age group')
  },
  /** Prefix for the ids of a category's pickers. */
  getDiseaseSelectFieldName: (category: string) => category.replace(/[ /']/g, '-'),
}

declare module '@/core/orvia' {
  interface Services { familyMemberSurveyFactory: typeof familyMemberSurveyFactory }
}
Orvia.service('familyMemberSurveyFactory', () => familyMemberSurveyFactory)
