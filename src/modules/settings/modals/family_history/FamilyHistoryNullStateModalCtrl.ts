/*
 * Offers ways to fill a relative's empty health record: remind them, invite them by e-mail, edit
 * their details or answer the survey for them. Both messages to the relative share one helper,
 * which sends the request, closes this dialog and then opens another that confirms it. A relative
 * who has died can't be asked, so the text and the permission to ask differ for them. The other
 * paths end the dialog directly, and its result tells the opener whether to go on to editing.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import type { Sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { saidHere } from '@/shared/commonUtils/errors/expectedStatuses'
import { useForm } from '@/shared/forms/useForm'
import type { FamilyMemberDetail } from '../../family_history/familyMembers'

interface Inputs {
  familyMemberId: number
  hasDied: boolean
  detail: FamilyMemberDetail
  /**
   * Only the edit path closes with { update: true }; the others close with nothing or dismiss.
   */
  modalInstance: ModalInstance<{ update: true } | void>
}

/** For a relative of whose health nothing is known yet: living relatives can be asked, or the member answers for them. */
export function FamilyHistoryNullStateModalCtrl(
  { commonUtils, familyMemberService, mixPanelService }: Services, { detail, familyMemberId, hasDied, modalInstance }: Inputs,
) {
  // The first name is renamed because the texts use it as the placeholder memberName.
  const { email, first_name: memberName, gender_code, relation } = detail
  const gender = gender_code?.toLowerCase()
  // Shared by the general failure of an invitation and by the statuses passed to saidHere, so both
  // show the same text.
  const notInvited = () => translateMarkup('An error occurred while adding family member email. Please contact us at [[email]].')

  const form = useForm()
  const vm = reactive({
    form,
    text: hasDied ? translate('We don\'t have any details about your [[relation]] [[memberName]]. You can fill out the information yourself.', {
      relation, memberName,
    }) : translate('We don\'t have any details about your [[relation]] [[memberName]] because [[genderPronoun]] hasn\'t completed [[genderDisplay]] medical history. Send [[memberName]] a reminder or simply fill out the information yourself!', {
      relation, memberName, genderPronoun: Orvia.filters.heShe(gender), genderDisplay: Orvia.filters.hisHer(gender),
    }),
    mayChange: mayChange('familyHistory'), mayAsk: mayChange('familyHistory') && !hasDied,
    hasEmail: !!email,
    email: '',
    reminding: sending(() => translateMarkup('An error occurred while sending reminder. Please contact us at [[email]].')),
    inviting: sending(notInvited, { form, outcomes: saidHere(notInvited) }),
    sendReminder, sendInvite,
    // The result asks the opener to show the edit form; this dialog doesn't open it.
    edit: () => modalInstance.close({ update: true }),
    fillOut() {
      modalInstance.close()
      void openPage('internal_family_member_survey', { fmid: familyMemberId })
    },
    close: () => modalInstance.dismiss(),
  })

  // Each caller passes its own sending, so a failed reminder and a failed invitation are kept
  // apart.
  function send(part: Sending, change: () => Promise<unknown>, heading: string, text: string) {
    // The translated sentence serves twice, as the sending's success text and as the paragraph of
    // the confirming dialog. The placeholder here is member_name, not the memberName of the
    // opening text.
    const success = translate(text, { member_name: memberName })
    return part.send(change, () => {
      modalInstance.close()
      commonUtils.genericInfoModal({
        heading: translate(heading), paragraphs: [success], buttons: [{ text: translate('Ok'), class: 'orvia-btns__primary' }],
      })
    }, { success })
  }
  // The event is tracked after the request resolves, so a failed reminder isn't counted.
  function sendReminder() {
    return send(vm.reminding, async () => {
      await familyMemberService.reInviteFamilyMember(familyMemberId)
      mixPanelService.trackEvent(OV_CONSTANTS.FAMILY_HISTORY_MIXPANEL_TEXT, { type: 'Resend Invite' })
    }, 'Reminder Sent!', 'We successfully sent a reminder to [[member_name]] to fill out their family health history.')
  }
  function sendInvite() {
    // This is the address typed into the dialog; it hides the outer email, which comes from the
    // relative's detail.
    const { email } = vm
    return send(vm.inviting, () => familyMemberService.addFamilyMemberEmail(familyMemberId, { email }), 'Email Added!',
      'We have sent [[member_name]] a request to complete their medical history.')
  }
  return vm
}
export type FamilyHistoryNullStateModalCtrl = ReturnType<typeof FamilyHistoryNullStateModalCtrl>
