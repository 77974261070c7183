/*
 * Asks whether a child takes over their account or the parent keeps managing it, and opens the
 * page that fits the answer. `askAboutChild` shows the dialog, and its two callers supply what
 * each answer does: one for a child who is being added, one for a child whose account is managed
 * already. Handing over leads to the child's permissions or profile, keeping leads to the
 * attestation. The data travels along as a draft in the page's parameters.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { PageParams } from '@/core/routes'
import { translate } from '@/core/texts/texts'
import type { BackParams } from '@/core/wayBack'
import type { ChildManagement } from '@/shared/account_management/childManagement'
import { useForm } from '@/shared/forms/useForm'
import type { KinfoldInviteDraft, KinfoldMember } from '@/shared/records/kinfoldMember'
import { birthOf } from './birth'
import { namesOf } from './namesOf'

interface Child {
  username?: string | null
  firstName?: string
  email?: string
  isNotificationAlreadySent?: boolean
  /** The parent gives the account to the child, whose e-mail address is `email`. */
  handOver(email: string): void
  /** The parent keeps managing the account. */
  keep(): void
}

/** Refuses the member's own e-mail address for another person's account. */
export const ownEmailMessage = () => translate(
  'The email address must be different than the one you used to set up your [[appName]] account.',
  { appName: Orvia.rootScope.parentCompanyName })

/** Asks whether the child takes over the account or the parent keeps managing it. */
function askAboutChild({ email, firstName = '', handOver, isNotificationAlreadySent, keep, username }: Child) {
  // Neither caller waits for the dialog's result. Pages open only from the two callbacks, so
  // closing it without an answer leads nowhere.
  return Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.aboveAgeOfConsentChildManageModal,
    // By this `uuid`, `openBirthdayModal` skips a child whose dialog is open.
    resolve: { child: { uuid: username } },
    controller({ kinfoldFactory }: Services, { modalInstance }: { modalInstance: ModalInstance, child: object }): ChildManagement {
      // A known address is shown in lower case. What the member types afterwards is handed over as
      // it stands in the field.
      const vm: ChildManagement = reactive({
        form: useForm(), child: { firstName, email: email?.toLowerCase() ?? '' }, isNotificationAlreadySent,
        sendNotification() {
          // With the member's own address the dialog stays open and shows the error at the field,
          // and `handOver` isn't called.
          if (kinfoldFactory.isEmailSameAsLoggedInUserEmail(vm.child.email)) return vm.form.setError('email', ownEmailMessage())
          modalInstance.close()
          handOver(vm.child.email)
        },
        continueToManage() {
          modalInstance.close()
          keep()
        },
      })
      return vm
    },
  })
}

export function showNewChildManageModal(
  draft: KinfoldInviteDraft, toPermissions: PageParams<'kinfold_permission'>, isNotificationAlreadySent?: boolean,
) {
  askAboutChild({
    firstName: draft.invitee_first_name, isNotificationAlreadySent,
    handOver(invitee_email) {
      // `draft` comes last so that it replaces one in `toPermissions`, and the address just
      // entered replaces the one in the draft.
      void openPage('kinfold_permission', { ...toPermissions, isChild: true, draft: { ...draft, invitee_email } })
    },
    keep() {
      // `addingNewMember` lets the attestation page send refusals about the person back to the
      // form, and keep the draft on the way back.
      void openPage('add_parent_attestation', { addingNewMember: true, draft })
    },
  })
}

/** Opens the dialog for a child whose account the parent manages already. `known` is the draft for the next page. */
export function showAboveAgeOfConsentChildManageModal(member: Partial<KinfoldMember>, known: KinfoldInviteDraft, wayBack?: BackParams) {
  const { email, invite_id, is_removable, kinfold_id, username } = member
  // An address in `email` counts as notified already. One that stands only in `invitee_email`
  // fills the field but leaves the flag false.
  askAboutChild({
    username,
    firstName: namesOf(member).invitee_first_name, email: email || member.invitee_email, isNotificationAlreadySent: !!email,
    handOver(invitee_email) {
      // The member's own ids replace those in `known`, because `getDraftOfPage` accepts a draft
      // only if its id matches the one in the route.
      const draft = { ...known, kinfold_id, invite_id, invitee_email, is_removable }
      if (kinfold_id) void openPage('kinfold_profile', { kinfoldID: kinfold_id, showPermissions: true, draft }, { wayBack })
      else void openPage('kinfold_permission', { inviteId: invite_id, draft }, { wayBack })
    },
    keep() {
      // Once the attestation is signed, keeping the account needs no further step, so the dialog
      // just closes.
      if (member.status !== OV_CONSTANTS.KINFOLD_INVITE_STATUS.ATTESTATION_SIGNED) goToAttestationPage(member, wayBack)
    },
  })
}

export function goToAttestationPage(member: Partial<KinfoldMember>, wayBack?: BackParams) {
  const { invite_id, relation_category, relationship, username } = member
  // Has no `kinfold_id` on purpose: the attestation page opens without ids, and `getDraftOfPage`
  // ignores a draft with a `kinfold_id` there. The username lets that page look up what is still
  // missing.
  const draft = {
    ...namesOf(member), invitee_date_of_birth: birthOf(member), relation_category, invite_id,
    relationship: relationship || member.subscriber_relation_raw || member.subscriber_relation,
    related_member_username: username || undefined,
  }
  void openPage('add_parent_attestation', { draft }, { wayBack })
}
