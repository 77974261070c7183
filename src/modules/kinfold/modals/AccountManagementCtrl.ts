import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { ChildManagement } from '@/shared/account_management/childManagement'
import { addKinfoldTerm } from '@/shared/behaviours/addKinfoldTerm'
import { useForm } from '@/shared/forms/useForm'
import { ownEmailMessage } from '../flow/childDialogs'
import type { ChildAccount } from '../kinfoldFactory'

const { ADULT_AGE } = OV_CONSTANTS

const childOf = ({ email, name, uuid }: RouteParams): ChildAccount =>
  ({ name: String(name ?? ''), uuid: String(uuid ?? ''), email: email as string | undefined })

/** A parent hands an account over to the child, or keeps it. */
export function AccountManagementCtrl(
  { commonUtils, kinfoldFactory, kinfoldService }: Services,
  { params, child = childOf(params), modalInstance }: ScreenInputs & { child?: ChildAccount, modalInstance?: ModalInstance },
): ChildManagement {
  const term = addKinfoldTerm()
  // On a page of its own, closing leads back.
  const leave = () => { void leadBack('dashboard') }
  const form = useForm()
  let failure = ''
  const vm: ChildManagement = reactive({
    form, child: { firstName: child.name.split(' ')[0]!, email: child.email ?? '' },
    sending: sending(() => translate(failure), { form }),
    disableAttestation: Number(child.age) >= ADULT_AGE,
    goBack: modalInstance ? undefined : leave,
    sendNotification,
    continueToManage,
  })

  function sendNotification() {
    const { email } = vm.child
    if (kinfoldFactory.isEmailSameAsLoggedInUserEmail(email)) return form.setError('email', ownEmailMessage())
    const isReminder = email === child.email
    const [heading, text] = isReminder
      ? ['Invite Sent!', '[[ fullName ]] has been notified that you’d like them to join your [[ kinfoldTerm ]].']
      : ['Notice Sent!', '[[ fullName ]] has been notified that you want them to take ownership of their account.']
    const success = translate(text!, { fullName: child.name, ...term })
    failure = isReminder ? 'An error occurred while sending reminder.' : 'An error occurred while adding email.'
    return vm.sending!.send<unknown>(
      () => isReminder ? kinfoldService.sendAccountSetupReminder({ email }) : kinfoldService.addKinfoldEmail({ username: child.uuid, email }),
      () => {
        if (modalInstance) modalInstance.dismiss()
        else leave()
        commonUtils.showSuccessToast(success, translate(heading!))
      }, { success })
  }

  function continueToManage() {
    kinfoldFactory.setKinfoldInviteData({
      related_member_username: child.uuid, invitee_date_of_birth: child.invitee_date_of_birth,
    })
    void leaveFor('add_parent_attestation')
    modalInstance?.close()
  }

  // An address that names no child.
  if (!child.uuid) void leadOn('kinfold')
  return vm
}
