import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { LoginResponse } from '@/modules/login/loginResponse'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { KinfoldSwitchChoice } from '../kinfoldMember'
import { openKfSwitcherModal } from './openKfSwitcherModal'
import { switchFamilyMember } from './switchMember'
import type { SwitchScope } from './switchMember'

/** Answers with nothing when the member stays who they are. `modalInstance` is the switcher, when that asks. */
export async function switchUser(
  member: KinfoldSwitchChoice, scope: SwitchScope, modalInstance?: ModalInstance,
): Promise<LoginResponse | undefined> {
  scope.ajaxLoading = true
  // In doubt the question is asked.
  const ageOfConsent = await Orvia.services.kinfoldService.getAgeOfConsent().catch(() => OV_CONSTANTS.ADULT_AGE)
  scope.ajaxLoading = false
  if (member.invitee_switched || !(Number(member.age) < Number(ageOfConsent))) return switchFamilyMember(member, scope)

  modalInstance?.close()
  try {
    return await Orvia.services.modalService.open<LoginResponse>({
      templateUrl: OV_CONSTANTS.templateUrls.minorAccountSwitchInfoModal, controller: RightToAccess,
      resolve: { member }, windowClass: 'animate-bottom', backdrop: 'static', keyboard: false,
    }).result
  } catch {
    if (modalInstance) openKfSwitcherModal()
  }
}

interface Inputs { member: KinfoldSwitchChoice, modalInstance: ModalInstance<LoginResponse> }

/** Whoever acts for a minor for the first time confirms that they may. */
export function RightToAccess({ kinfoldService, mixPanelService }: Services, { member, modalInstance }: Inputs) {
  const { display_text, invitee_first_name = '', invitee_last_name = '' } = member
  const vm = reactive({
    memberName: display_text || `${invitee_first_name} ${invitee_last_name}`,
    memberFirstName: invitee_first_name || display_text,
    ajaxLoading: false,
    kinfoldSwitchError: undefined as string | undefined,
    /** Nobody can take back what the platform is already doing. */
    get nonDismissable() { return vm.ajaxLoading },
    async accept() {
      track('Accept')
      const answer = await switchFamilyMember(member, vm)
      if (answer) modalInstance.close(answer)
    },
    decline() {
      track('Decline')
      modalInstance.dismiss()
    },
  })

  function track(choice: string) {
    kinfoldService.getKinfoldTerm().then(
      (term) => mixPanelService.trackEvent(`${term} - Right to Access - Clicked ${choice}`), () => {})
  }
  return vm
}
export type RightToAccess = ReturnType<typeof RightToAccess>
