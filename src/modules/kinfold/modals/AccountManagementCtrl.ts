/*
 * Lets a parent invite a child by e-mail to take over an account, or go on to the attestation for
 * managing it further. The account is either handed in by the opener or looked up by the uuid in
 * the page's address. Both ways end in `show`, which fills the form and keeps the account itself,
 * because sending compares the two. Leaving depends on whether this runs as a dialog or as a page.
 */
import { nextTick, reactive } from 'vue'
import { leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { ChildManagement } from '@/shared/account_management/childManagement'
import { addKinfoldTerm } from '@/shared/behaviours/addKinfoldTerm'
import { useForm } from '@/shared/forms/useForm'
import { ownEmailMessage } from '../flow/childDialogs'
import { childAccountOf } from '../kinfoldFactory'
import type { ChildAccount } from '../kinfoldFactory'

const { ADULT_AGE, KINFOLD_CHILDREN_RELATION } = OV_CONSTANTS

/** A parent hands an account over to the child, or keeps managing it. */
export function AccountManagementCtrl(
  { commonUtils, kinfoldFactory, kinfoldService }: Services,
  { params, child: given, modalInstance }: ScreenInputs & { child?: ChildAccount, modalInstance?: ModalInstance },
): ChildManagement {
  const term = addKinfoldTerm()
  // If this opened as a page instead of a dialog, closing it leads back.
  const leave = () => { void leadBack('dashboard') }
  const form = useForm()
  // Chosen by `sendNotification` just before it sends. `sending` gets a function, so it reads the
  // current text and not this empty one.
  let failure = ''
  let child: ChildAccount = { name: '', uuid: '' }
  const vm: ChildManagement = reactive({
    form, child: { firstName: '', email: '' },
    sending: sending(() => translate(failure), { form }),
    disableAttestation: false,
    page: given ? undefined : loading(findChild),
    goBack: modalInstance ? undefined : leave,
    sendNotification,
    continueToManage,
  })

  function show(account: ChildAccount) {
    child = account
    // Only the part before the first space is shown, so "Ann Marie Lee" becomes "Ann". The full
    // name stays in `child` for the messages.
    vm.child = { firstName: account.name.split(' ')[0]!, email: account.email?.toLowerCase() ?? '' }
    // A missing age becomes NaN, which is not at least `ADULT_AGE`, so attestation stays possible.
    vm.disableAttestation = Number(account.age) >= ADULT_AGE
  }
  if (given) show(given)

  /** The address names only the child: a link must not fill in the e-mail address that gets the account. */
  async function findChild() {
    const members = await kinfoldService.getKinfoldSwitchChoices()
    // The uuid comes from the address, so the relation is checked too: a friend's uuid finds
    // nobody here and leads on to Kinfold.
    const member = members.find((one) => one.username === params.uuid && one.relation_category === KINFOLD_CHILDREN_RELATION)
    if (!member) return leadOn('kinfold')
    show(childAccountOf(member))
    return true
  }

  function sendNotification() {
    const { email } = vm.child
    if (kinfoldFactory.isEmailSameAsLoggedInUserEmail(email)) return form.setError('email', ownEmailMessage())
    // The stored address is put in lower case just as `show` did for the form, so an untouched
    // field means a reminder. A changed address, or a first one where none was stored, is added to
    // the account instead.
    const isReminder = email === child.email?.toLowerCase()
    const [heading, text] = isReminder
      ? ['Invite Sent!', '[[ fullName ]] has been notified that you’d like them to join your [[ kinfoldTerm ]].']
      : ['Notice Sent!', '[[ fullName ]] has been notified that you want them to take ownership of their account.']
    const success = translate(text!, { fullName: child.name, ...term })
    failure = isReminder ? 'An error occurred while sending reminder.' : 'An error occurred while adding email.'
    return vm.sending!.send<unknown>(
      () => isReminder ? kinfoldService.sendAccountSetupReminder({ email }) : kinfoldService.addKinfoldEmail({ username: child.uuid, email }),
      () => {
        // Dismissing rejects the dialog's `result`, while `continueToManage` closes it and fulfils
        // the result, so the opener can tell the two apart.
        if (modalInstance) modalInstance.dismiss()
        else leave()
        commonUtils.showSuccessToast(success, translate(heading!))
      }, { success })
  }

  async function continueToManage() {
    modalInstance?.close()
    // Wait until this dialog's form is gone. Then `leavePage` asks only about unsaved input on the page below it.
    await nextTick()
    await leavePage(() => {
      // Taken from the kept account and not from the form, so an address typed here doesn't travel
      // along.
      const draft = { related_member_username: child.uuid, invitee_date_of_birth: child.invitee_date_of_birth }
      void leaveFor('add_parent_attestation', { draft })
    })
  }

  return vm
}
