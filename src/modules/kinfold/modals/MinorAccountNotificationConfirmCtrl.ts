import { reactive } from 'vue'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** The child knows that the account is theirs to take. */
export function MinorAccountNotificationConfirmCtrl({ kinfoldService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    minorFullName: '',
    goToKinfold: () => { void leaveFor('kinfold') },
    goBack: () => void leadBack('dashboard', {}, { further: true }),
  })
  // A link may say anything: only the name of somebody in the family shows.
  kinfoldService.getKinfoldSwitchChoices().then((members) => {
    vm.minorFullName = members.find(({ display_text }) => display_text === params.minorName)?.display_text ?? ''
  }, () => {})
  return vm
}
