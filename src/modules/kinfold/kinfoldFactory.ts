import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { sendQuietly } from '@/core/sending/sending'
import { decodeParams } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'
import { setKinfoldInviteData } from './flow/inviteDraft'
import { openKfSwitcherModal } from './switch/openKfSwitcherModal'
import {
  switchFamilyMember, switchToKFOnSpecificState, updateInviteeSwitchedInKinfoldMemberCookie,
} from './switch/switchMember'
import { switchUser } from './switch/switchUser'

/** A child old enough for an account of their own. The parent decides who manages it. */
export interface ChildAccount {
  name: string
  gender?: string
  uuid: string
  age?: number
  email?: string
  invitee_date_of_birth?: string
}

export const childAccountOf = (member: KinfoldSwitchChoice): ChildAccount => {
  const { age, display_text: name, email, gender, invitee_date_of_birth, username: uuid } = member
  return { name, gender, uuid, age, email, invitee_date_of_birth }
}

export class KinfoldFactory {
  constructor(private services: Services) {}

  setKinfoldInviteData = setKinfoldInviteData

  isEmailSameAsLoggedInUserEmail(email?: string) {
    const own = this.services.emailStoreService.getOriginalUserEmail()
    return !!own && own.toLowerCase() === email?.toLowerCase()
  }

  /** The token of the invitation link that led here, directly or through sign-in. */
  getKinfoldInviteToken(pageParams: RouteParams) {
    const { back, params }: BackParams = decodeParams(pageParams.params)
    const ofKinfold = back === 'kinfold' ? params
      : params?.next === 'kinfold' ? decodeParams(params.params) : undefined
    return ofKinfold?.acceptInviteToken as string | undefined
  }

  switchToKFOnSpecificState = switchToKFOnSpecificState
  switchFamilyMember = switchFamilyMember
  switchUser = switchUser
  updateInviteeSwitchedInKinfoldMemberCookie = updateInviteeSwitchedInKinfoldMemberCookie
  openKfSwitcherModal = openKfSwitcherModal

  /** Asks the parent about every child that has come of age since the last sign-in. */
  async openBirthdayModal(): Promise<void> {
    const { kinfoldService } = this.services
    try {
      const [members, ageOfConsent] = await Promise.all([
        kinfoldService.getKinfoldSwitchChoices(), kinfoldService.getAgeOfConsent()])
      for (const member of members) {
        if (!member.show_birthday_modal || !(Number(member.age) >= Number(ageOfConsent)) || this.#isManaging(member)) continue
        void this.#askAboutAccount(member)
      }
    } catch { /* The next sign-in asks again. */ }
  }

  /** Whether this child's dialog is open: the parent may have opened it from the list. */
  #isManaging = ({ username }: KinfoldSwitchChoice) => this.services.modalService.stack.some(
    ({ options: { resolve } }) => (resolve as { child?: ChildAccount } | undefined)?.child?.uuid === username)

  /** Asks who manages the child's account from now on, once other dialogs have closed: they may be half filled in. */
  async #askAboutAccount(member: KinfoldSwitchChoice) {
    const { commonUtils, kinfoldService } = this.services
    await commonUtils.asyncModal({
      templateUrl: OV_CONSTANTS.templateUrls.aboveAgeOfConsentChildManageModal, controller: 'AccountManagementCtrl',
      resolve: { child: childAccountOf(member) },
    })
    sendQuietly(kinfoldService.viewBirthdayModal(member.id))
  }
}

declare module '@/core/orvia' {
  interface Services { kinfoldFactory: KinfoldFactory }
}
Orvia.service('kinfoldFactory', (services) => new KinfoldFactory(services))
