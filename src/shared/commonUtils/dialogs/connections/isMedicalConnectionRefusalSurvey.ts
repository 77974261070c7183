import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { medicalConnectionRefusalSurvey } from './medicalConnectionRefusalSurvey'

export const refusalSurveyOf = (isFacility?: boolean): string => isFacility
  ? OV_CONSTANTS.PRACTICE_MEDICAL_RECORD_CONNECTION_REFUSAL_SURVEY
  : OV_CONSTANTS.MEDICAL_RECORD_CONNECTION_REFUSAL_SURVEY

/** Opens the survey on why the member doesn't want their records from this provider, unless they have answered it. */
export async function isMedicalConnectionRefusalSurvey(
  providerId: number, isFacility?: boolean, backState?: string, backParams?: RouteParams,
): Promise<void> {
  const { current } = router.globals
  const survey = await Orvia.services.doctorsService
    .getConnectionRefusalSurvey(refusalSurveyOf(isFacility), providerId, isFacility).catch(() => undefined)
  // An answered survey leads back to this page, so don't open it if the member has gone to another one.
  if (survey?.is_survey_completed === false && router.globals.current === current) {
    medicalConnectionRefusalSurvey(providerId, isFacility, survey, backState, backParams)
  }
}
