import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'

/** Closes with the usernames of the members whose activity the feed shows. */
export function KinfoldFilterCtrl(
  { kinfoldService }: Services, { chosen, modalInstance }: { chosen: string[], modalInstance: ModalInstance<string[]> },
) {
  const vm = reactive({
    members: undefined as KinfoldSwitchChoice[] | undefined,
    chosen: [...chosen],
    toggle(username: string) {
      vm.chosen = vm.chosen.includes(username) ? vm.chosen.filter((one) => one !== username) : [...vm.chosen, username]
    },
    selectAll: () => { vm.chosen = vm.members?.map(({ username }) => username) ?? [] },
    clear: () => { vm.chosen = [] },
    apply: () => modalInstance.close(vm.chosen),
  })
  const show = (members: KinfoldSwitchChoice[]) => { vm.members = members.filter(({ username }) => username) }

  const stored = kinfoldMembers.get() ?? []
  if (stored.length) show(stored)
  else kinfoldService.getKinfoldSwitchChoices().then(show, () => modalInstance.close([]))
  return vm
}
export type KinfoldFilterCtrl = ReturnType<typeof KinfoldFilterCtrl>
