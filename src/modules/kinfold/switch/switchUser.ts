import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { termOfKinfold } from '@/shared/behaviours/addKinfoldTerm'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'
import { openKfSwitcherModal } from './openKfSwitcherModal'
import { switchFamilyMember, waitingHere } from './switchMember'
import type { SwitchScope } from './switchMember'

/** Where the client's own can't be read, the usual one is given, which may be lower: in doubt the question is asked. */
async function readAgeOfConsent() {
  const { dynamicSettingsService, kinfoldService } = Orvia.services
  const { status } = await dynamicSettingsService.clientFeatures()
  return status === undefined ? kinfoldService.getAgeOfConsent() : OV_CONSTANTS.ADULT_AGE
}

/** Doesn't settle when the member declines. `modalInstance` is the switcher, when that asks. */
export async function switchUser(
  member: KinfoldSwitchChoice, scope: SwitchScope, modalInstance?: ModalInstance,
): Promise<LoginResponse | undefined> {
  scope.ajaxLoading = true
  const isWaiting = waitingHere(!!modalInstance)
  const ageOfConsent = await readAgeOfConsent().catch(() => OV_CONSTANTS.ADULT_AGE)
  scope.ajaxLoading = false
  if (!isWaiting()) return undefined
  if (member.invitee_switched || !(Number(member.age) < Number(ageOfConsent))) return switchFamilyMember(member, scope)

  modalInstance?.close()
  return new Promise((switched) => {
    Orvia.services.modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.minorAccountSwitchInfoModal, controller: RightToAccess,
      resolve: { member, switched, isFromSwitcher: !!modalInstance }, backdrop: 'static', keyboard: false,
    })
  })
}

interface Inputs {
  member: KinfoldSwitchChoice
  switched(answer: LoginResponse): void
  /** Whoever declines is back there. */
  isFromSwitcher: boolean
  modalInstance: ModalInstance
}

/** Whoever acts for a minor for the first time confirms that they may. */
export function RightToAccess(
  { mixPanelService }: Services, { isFromSwitcher, member, modalInstance, switched }: Inputs,
) {
  const { display_text, invitee_first_name = '', invitee_last_name = '' } = member
  const vm = reactive({
    memberName: display_text || `${invitee_first_name} ${invitee_last_name}`,
    memberFirstName: invitee_first_name || display_text,
    ajaxLoading: false,
    kinfoldSwitchError: undefined as string | undefined,
    switching: sending(() => undefined),
    async accept() {
      track('Accept')
      // The dialog goes with the page of the last member.
      const answer = await switchFamilyMember(member, vm)
      if (answer) switched(answer)
    },
    decline(isPressed = false) {
      if (isPressed) track('Decline')
      modalInstance.dismiss('declined')
    },
  })
  // The phone's "Back" declines, too. A page that goes, or the switch itself, gives no reason.
  modalInstance.result.catch((reason) => { if (reason && isFromSwitcher) openKfSwitcherModal() })

  function track(choice: string) {
    void termOfKinfold().then((term) => mixPanelService.trackEvent(`${term} - Right to Access - Clicked ${choice}`))
  }
  return vm
}
export type RightToAccess = ReturnType<typeof RightToAccess>
