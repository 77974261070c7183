import { reactive } from 'vue'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** Confirms that the child was told how to take over the account. */
export function MinorAccountNotificationConfirmCtrl({ kinfoldService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    minorFullName: '',
    goToKinfold: () => { void leaveFor('kinfold') },
    goBack: () => void leadBack('dashboard', {}, { further: true }),
  })
  // A link may hold any name, so only show the name of a family member.
  kinfoldService.getKinfoldSwitchChoices().then((members) => {
    vm.minorFullName = members.find(({ display_text }) => display_text === params.minorName)?.display_text ?? ''
  }, () => {})
  return vm
}
