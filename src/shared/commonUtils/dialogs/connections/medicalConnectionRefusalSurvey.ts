/*
 * Passes a survey that is already loaded to its dialog, along with the page to go to afterwards.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { RefusalSurvey } from '../../../records/portals'

export interface RefusedConnection {
  providerId: number
  isFacility: boolean
  surveyResponse: RefusalSurvey
  /** Where an answered survey leads; empty for the profile of the provider. */
  backState: string
  /**
   * Parameters for the page in `backState`.
   */
  backStateParams: RouteParams
}

/**
 * `isFacility` has a default but stands before a required parameter, so callers pass undefined to
 * get false.
 */
export function medicalConnectionRefusalSurvey(
  providerId: number, isFacility = false, surveyResponse: RefusalSurvey, backState = '',
  backStateParams: RouteParams = {},
): void {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.medicalConnectionRefusalSurvey, controller: 'MedicalConnectionRefusalSurveyCtrl',
    resolve: { providerId, isFacility, surveyResponse, backState, backStateParams },
  })
}
