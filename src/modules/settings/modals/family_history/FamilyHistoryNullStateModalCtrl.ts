import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { FamilyMemberDetail } from '../../family_history/familyMembers'

interface Inputs { familyMemberId: number, detail: FamilyMemberDetail, modalInstance: ModalInstance<{ update: true } | void> }

/** A relative of whose health nothing is known yet: they can be asked, or the member tells. */
export function FamilyHistoryNullStateModalCtrl(
  { commonUtils, familyMemberService, mixPanelService }: Services, { detail, familyMemberId, modalInstance }: Inputs,
) {
  const { email, first_name: memberName, gender_code, relation } = detail
  const gender = gender_code.toLowerCase()

  const vm = reactive({
    text: translate('We don\'t have any details about your [[relation]] [[memberName]] because [[genderPronoun]] hasn\'t completed [[genderDisplay]] medical history. Send [[memberName]] a reminder or simply fill out the information yourself!', {
      relation, memberName, genderPronoun: Orvia.filters.heShe(gender), genderDisplay: Orvia.filters.hisHer(gender),
    }),
    mayChange: mayChange('familyHistory'),
    hasEmail: !!email,
    email: '',
    isSending: false,
    apiError: undefined as string | Markup | undefined,
    sendReminder, sendInvite,
    edit: () => modalInstance.close({ update: true }),
    fillOut() {
      modalInstance.close()
      void commonUtils.goToState('internal_family_member_survey', { fmid: familyMemberId }, 'family_history')
    },
    close: () => modalInstance.dismiss(),
  })

  async function attempt(request: () => Promise<unknown>, heading: string, success: string, failure: string) {
    vm.isSending = true
    vm.apiError = undefined
    try {
      await request()
    } catch (error) {
      vm.apiError = Object.values(refusalsOf(error))[0] ?? translateMarkup(`${failure} Please contact us at [[email]].`)
      return
    } finally {
      vm.isSending = false
    }
    modalInstance.close()
    commonUtils.genericInfoModal({
      heading: translate(heading), paragraphs: [translate(success, { member_name: memberName })],
      buttons: [{ text: translate('Ok'), class: 'orvia-btns__primary' }],
    })
  }
  function sendReminder() {
    return attempt(async () => {
      await familyMemberService.reInviteFamilyMember(familyMemberId)
      mixPanelService.trackEvent(OV_CONSTANTS.FAMILY_HISTORY_MIXPANEL_TEXT, { type: 'Resend Invite' })
    }, 'Reminder Sent!', 'We successfully sent a reminder to [[member_name]] to fill out his family health history.',
    'An error occurred while sending reminder.')
  }
  function sendInvite() {
    return attempt(() => familyMemberService.addFamilyMemberEmail(familyMemberId, { email: vm.email }), 'Email Added!',
      'We have sent [[member_name]] a request to complete their medical history.', 'An error occurred while adding family member email.')
  }
  return vm
}
export type FamilyHistoryNullStateModalCtrl = ReturnType<typeof FamilyHistoryNullStateModalCtrl>
