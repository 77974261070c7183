import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { getExpectedExceptionStatusCodes } from '../../errors/expectedStatuses'

export interface ShownError {
  connectionError: boolean
  apiError: boolean
  /** The link for a new password is too old. */
  passwordResetError: boolean
  errorText?: string
  errorTextWithRefresh: boolean
}

/** Reports an unexpected failure to the member. Opens nothing for statuses with their own dialogs. */
export function openErrorModal(
  connectionError = false, apiError = false, passwordResetError = false, errorText?: string,
  errorTextWithRefresh = false, status?: number, backdrop: boolean | 'static' = true,
): void {
  if (status !== undefined && getExpectedExceptionStatusCodes().includes(status)) return
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.errorModalTemplate, controller: 'ErrorModalCtrl', size: 'SIZE_504',
    windowClass: 'modal-center-vertical onboarding-error-modal', backdrop,
    resolve: { connectionError, apiError, passwordResetError, errorText, errorTextWithRefresh },
  })
}
