import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { ChildAccount } from '../kinfoldFactory'
import type { ChildManagement } from './childManagement'

const { ADULT_AGE, settings: { BAD_REQUEST } } = OV_CONSTANTS

const childOf = ({ email, name, uuid }: RouteParams): ChildAccount =>
  ({ name: String(name ?? ''), uuid: String(uuid ?? ''), email: email as string | undefined })

/** A parent hands an account over to the child, or keeps it. */
export function AccountManagementCtrl(
  { commonUtils, kinfoldFactory, kinfoldService }: Services,
  { params, child = childOf(params), modalInstance }: ScreenInputs & { child?: ChildAccount, modalInstance?: ModalInstance },
): ChildManagement {
  // On a page of its own, closing leads back.
  const leave = () => { void commonUtils.goBackToState(params.params, 'dashboard') }
  const vm: ChildManagement = reactive({
    form: useForm(),
    child: { firstName: child.name.split(' ')[0]!, email: child.email ?? '' },
    error: '',
    disableAttestation: Number(child.age) >= ADULT_AGE,
    goBack: modalInstance ? undefined : leave,
    sendNotification,
    continueToManage,
  })

  async function sendNotification() {
    vm.error = ''
    const { email } = vm.child
    if (kinfoldFactory.isEmailSameAsLoggedInUserEmail(email)) {
      return vm.form.setError('email', translate(
        'The email address must be different than the one you used to set up your [[appName]] account.',
        { appName: Orvia.rootScope.parentCompanyName }))
    }
    try {
      if (email === child.email) await remind(email)
      else await addEmail(email)
    } catch (failed) {
      showFailure(failed as ApiError, email === child.email)
    }
  }

  async function addEmail(email: string) {
    await kinfoldService.addKinfoldEmail({ username: child.uuid, email })
    finish('Notice Sent!', '[[ fullName ]] has been notified that you want them to take ownership of their account.')
  }

  async function remind(email: string) {
    await kinfoldService.sendAccountSetupReminder({ email })
    const kinfoldTerm = await kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM)
    finish(
      'Invite Sent!', '[[ fullName ]] has been notified that you’d like them to join your [[ kinfoldTerm ]].', kinfoldTerm)
  }

  function finish(heading: string, text: string, kinfoldTerm?: string) {
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    if (modalInstance) modalInstance.dismiss()
    else leave()
    commonUtils.showSuccessToast(translate(text, { fullName: child.name, kinfoldTerm }), translate(heading))
  }

  function showFailure({ status, response }: ApiError, wasReminder: boolean) {
    const refused = (response.data as { data?: { email?: string[] } } | undefined)?.data?.email?.[0]
    if (!wasReminder && status === BAD_REQUEST && refused) vm.form.setError('email', refused)
    else if (!commonUtils.getExpectedExceptionStatusCodes().includes(status)) {
      vm.error = translate(
        wasReminder ? 'An error occurred while sending reminder.' : 'An error occurred while adding email.')
    }
  }

  function continueToManage() {
    kinfoldFactory.setKinfoldInviteData({
      related_member_username: child.uuid, invitee_date_of_birth: child.invitee_date_of_birth,
    })
    void commonUtils.goToState('add_parent_attestation')
    modalInstance?.close()
  }

  // An address that names no child.
  if (!child.uuid) void leadOn('kinfold')
  return vm
}
