import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import type { LoginResponse } from '../loginResponse'

/**
 * Some clients want a signed form before the member goes on. Without it nothing of the session is kept, here or at the
 * server.
 */
export async function askForSignature(answer: LoginResponse, mixPanelParentEvent: string) {
  const { accountsService, commonUtils, modalService, profileService } = Orvia.services
  const endAtServer = () => { accountsService.logoutBeforeProcessLogin(answer.auth_token).catch(() => {}) }

  let signature: string
  try {
    signature = await modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.membershipAgreementModal, controller: 'MembershipAgreementModalCtrl',
      size: 'SIZE_800', windowClass: '',
      resolve: {
        firstName: answer.first_name, lastName: answer.last_name, dateOfBirth: answer.date_of_birth,
        membershipId: answer.employee_id, isPrimary: answer.is_primary_subscriber, guidelineUrl: answer.guideline_url,
        userEmail: answer.email ?? '', authToken: answer.auth_token, showPdf: false, mixPanelParentEvent,
      },
    }).result
  } catch {
    endAtServer()
    return 'dismissed'
  }

  try {
    const body = { document_type: OV_CONSTANTS.COMMITMENT_FORM_DOCUMENT_TYPE, signature }
    await profileService.createClientDocument(body, answer.auth_token)
    return 'signed'
  } catch (error) {
    endAtServer()
    const isConnectionError = error instanceof ApiError && [-1, 0].includes(error.status)
    commonUtils.openErrorModal(isConnectionError, false, false, translate(
      'An error occurred while submitting Membership Commitment Form! Please Try Again or Contact Support.',
    ))
    return 'failed'
  }
}

/** Resolves when the member may go on, and rejects when the form was declined or did not arrive. */
export async function loginSuccessHandling(answer: LoginResponse): Promise<void> {
  if (String(answer.is_commitment_form_filled) !== 'false') return
  const outcome = await askForSignature(answer, 'Login - ')
  if (outcome !== 'signed') throw new Error(`The commitment form was ${outcome}.`)
}
