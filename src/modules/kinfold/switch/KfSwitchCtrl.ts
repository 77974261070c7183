import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import type { ClosedAccount } from '@/views/KinfoldNoAccessCtrl'
import type { KinfoldSwitchChoice } from '../kinfoldMember'
import type { SwitchTarget } from './switchMember'

/** A link from outside that opens a page as a certain member. */
export function KfSwitchCtrl({ commonUtils, kinfoldFactory, kinfoldService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    ajaxLoading: true,
    kinfoldSwitchError: undefined as string | undefined,
    goBack: () => { void commonUtils.goToState(OV_CONSTANTS.LANDING_PAGE) },
  } satisfies ClosedAccount)

  async function switchMember() {
    const stored = localStorage.getItem(OV_CONSTANTS.APP_STORAGE_KEYS.KF_MEMBERS)
    const members = stored ? JSON.parse(stored) as KinfoldSwitchChoice[]
      : await kinfoldService.getKinfoldSwitchChoices().catch(() => [])
    const member = members.find(({ username }) => username === params.username)
    const target = commonUtils.decodeParams(params.redirectTo) as SwitchTarget
    // The server knows better who may act for whom, and says why not.
    const answer = await kinfoldFactory.switchToKFOnSpecificState(vm, String(params.username), 'ajaxLoading', target)
    if (answer && member && !member.invitee_switched) kinfoldFactory.updateInviteeSwitchedInKinfoldMemberCookie(member)
  }
  void switchMember()
  return vm
}
