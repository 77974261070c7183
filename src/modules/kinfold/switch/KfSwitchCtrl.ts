import { reactive } from 'vue'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { decodeParams } from '@/core/wayBack'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type { ClosedAccount } from '@/views/KinfoldNoAccessCtrl'
import type { SwitchTarget } from './switchMember'

/** A link from outside that opens a page as a certain member. */
export function KfSwitchCtrl({ kinfoldFactory, kinfoldService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    ajaxLoading: true,
    kinfoldSwitchError: undefined as string | undefined,
    goBack: () => { void leaveFor('dashboard') },
  } satisfies ClosedAccount)

  async function switchMember() {
    const members = kinfoldMembers.get() ?? await kinfoldService.getKinfoldSwitchChoices().catch(() => [])
    const member = members.find(({ username }) => username === params.username)
    const target = decodeParams(params.redirectTo) as SwitchTarget
    // No check here: the server decides who may act for whom, and says why not.
    const answer = await kinfoldFactory.switchToKFOnSpecificState(vm, String(params.username), 'ajaxLoading', target)
    if (answer && member && !member.invitee_switched) kinfoldFactory.updateInviteeSwitchedInKinfoldMemberCookie(member)
  }
  void switchMember()
  return vm
}
