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

/**
 * Without the client's settings `getAgeOfConsent` returns a default that
 * may be too low, so use `ADULT_AGE`: better to ask members once too often.
 */
async function readAgeOfConsent() {
  const { dynamicSettingsService, kinfoldService } = Orvia.services
  const { status } = await dynamicSettingsService.clientFeatures()
  return status === undefined ? kinfoldService.getAgeOfConsent() : OV_CONSTANTS.ADULT_AGE
}

/** Never settles if the member declines. `modalInstance` is the account switcher, if that is the caller. */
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
  /** Declining leads back to the account switcher. */
  isFromSwitcher: boolean
  modalInstance: ModalInstance
}

/** Members who act for a minor for the first time confirm that they may. */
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
      // The switch closes this dialog, too.
      const answer = await switchFamilyMember(member, vm)
      if (answer) switched(answer)
    },
    decline(isPressed = false) {
      if (isPressed) track('Decline')
      modalInstance.dismiss('declined')
    },
  })
  // The phone's "Back" declines, too. When the page or the switch closes the dialog, there is no `reason`.
  modalInstance.result.catch((reason) => { if (reason && isFromSwitcher) openKfSwitcherModal() })

  function track(choice: string) {
    void termOfKinfold().then((term) => mixPanelService.trackEvent(`${term} - Right to Access - Clicked ${choice}`))
  }
  return vm
}
export type RightToAccess = ReturnType<typeof RightToAccess>
