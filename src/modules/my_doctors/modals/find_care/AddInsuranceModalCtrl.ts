/*
 * Holds the state of the dialog in which insurances are chosen: the screen that shows, the earlier
 * selection, and the ways to leave. Applying closes with the chosen insurances, while clearing
 * closes without a value, so the opener can tell them apart.
 */
import { computed, reactive, ref } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { InsuranceScreen } from '@/shared/add_insurance/add_insurance.vue'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import type { InsuranceChoice } from '@/shared/commonUtils/dialogs/care/openInsuranceModal'

const EVENTS: Record<InsuranceScreen, string> = {
  main: 'Insurance Information - ',
  insuranceProvider: 'Health Insurance Provider - ',
  policyType: 'Health Insurance Plan Name - ',
}

interface Inputs { choice: InsuranceChoice, modalInstance: ModalInstance<InsuranceSelection[] | undefined> }

export function AddInsuranceModalCtrl({ mixPanelService }: Services, { choice, modalInstance }: Inputs) {
  const { insurances, selectedInsurances, mixPanelParentEvent, singleInsurance = false, clearOptions } = choice
  const activeScreen = ref<InsuranceScreen>('main')
  // The opener's prefix wins on every screen; without one, or with an empty one, the prefix
  // follows the active screen.
  const event = computed(() => mixPanelParentEvent || EVENTS[activeScreen.value])

  return reactive({
    insurances, singleInsurance, activeScreen,
    selectedData: selectedInsurances ?? [],
    mixPanelParentEvent: event,
    clearOptions: {
      show: clearOptions?.show,
      action() {
        clearOptions?.action?.()
        modalInstance.close()
      },
    },
    back() {
      // Track before switching, as the prefix depends on the screen. From `policyType` this sends
      // "Health Insurance Plan Name - Clicked Back"; after the switch it would name the main
      // screen.
      mixPanelService.trackEvent(`${event.value}Clicked Back`)
      activeScreen.value = 'main'
    },
    apply: (chosen: InsuranceSelection[]) => modalInstance.close(chosen),
  })
}
export type AddInsuranceModalCtrl = ReturnType<typeof AddInsuranceModalCtrl>
