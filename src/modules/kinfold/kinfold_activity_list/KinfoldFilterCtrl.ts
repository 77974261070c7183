/*
 * Edits a copy of the chosen usernames, so that the caller's list stays untouched until `apply`
 * closes the dialog with the result.
 */
import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'

/** Closes with the usernames of the members whose activity the feed shows. */
export function KinfoldFilterCtrl(
  { kinfoldService }: Services, { chosen, modalInstance }: { chosen: string[], modalInstance: ModalInstance<string[]> },
) {
  const vm = reactive({
    members: loading(async () => {
      // An empty stored list counts like a missing one: the service is asked in both cases.
      const stored = kinfoldMembers.get() ?? []
      const members = stored.length ? stored : await kinfoldService.getKinfoldSwitchChoices()
      // Accounts without a username are left out, as the choice is kept by username.
      return members.filter(({ username }) => username)
    }),
    chosen: [...chosen],
    toggle(username: string) {
      vm.chosen = vm.chosen.includes(username) ? vm.chosen.filter((one) => one !== username) : [...vm.chosen, username]
    },
    // Until the members have loaded, this chooses nobody, just as `clear` does.
    selectAll: () => { vm.chosen = vm.members.data?.map(({ username }) => username) ?? [] },
    clear: () => { vm.chosen = [] },
    apply: () => modalInstance.close(vm.chosen),
  })
  return vm
}
export type KinfoldFilterCtrl = ReturnType<typeof KinfoldFilterCtrl>
