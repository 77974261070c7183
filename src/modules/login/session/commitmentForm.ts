import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import type { LoginResponse } from '../loginResponse'

/**
 * Requests the form that some clients want signed at sign-in. Returns
 * whether the member has signed; if not, the session ends at the server.
 */
export async function askForSignature(answer: LoginResponse, mixPanelParentEvent: string): Promise<boolean> {
  const { accountsService, modalService } = Orvia.services
  const isSigned = await modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.membershipAgreementModal, controller: 'MembershipAgreementModalCtrl',
    size: 'SIZE_800',
    resolve: {
      firstName: answer.first_name, lastName: answer.last_name, dateOfBirth: answer.date_of_birth,
      membershipId: answer.employee_id, isPrimary: answer.is_primary_subscriber, guidelineUrl: answer.guideline_url,
      userEmail: answer.email ?? '', authToken: answer.auth_token, showPdf: false, mixPanelParentEvent,
    },
  }).result.then(() => true, () => false)
  if (!isSigned) accountsService.logoutBeforeProcessLogin(answer.auth_token).catch(() => {})
  return isSigned
}

/** Requests the signature if it is due. Rejects if the member declines. */
export async function loginSuccessHandling(answer: LoginResponse): Promise<void> {
  if (String(answer.is_commitment_form_filled) !== 'false') return
  if (!await askForSignature(answer, 'Login - ')) throw new Error('The commitment form was declined.')
}
