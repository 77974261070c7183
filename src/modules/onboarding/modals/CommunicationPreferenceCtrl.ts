/*
 * Holds the state of the dialog on communication preferences and sends the choice. The form fills
 * `options` and `sendPhi`, `submit` turns them into the platform's format, and `saving` tracks the
 * request. The dialog closes only after a successful request.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

export const PHI_VALUES = { PHI_TRUE: '1', PHI_FALSE: '2' }

/** How to reach the member, and whether a message may say what it is about. */
export function CommunicationPreferenceCtrl(
  { commonUtils, onboardingService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  // Each option is copied before it gets `checked`, so ticking one doesn't change the shared
  // constants.
  const vm = reactive({
    page: 1,
    options: OV_CONSTANTS[commonUtils.getCurrentLanguageCode()].COMMUNICATION_PREFERENCE_OPTIONS
      .map((option) => ({ ...option, checked: false })),
    sendPhi: '',
    saving: sending(() => translate('Oops. Something went wrong. Please try again, or contact support if it happens again.'), { mayRepeat: true }),
    submit,
  })

  function submit() {
    // Only '1' allows details in messages: '2' and the initial empty string both give false.
    // Ticked options with the ids 1 and 3 are sent as ['1', '3'].
    const preference = {
      send_phi_in_notifications: vm.sendPhi === PHI_VALUES.PHI_TRUE,
      delivery_type_list: vm.options.filter(({ checked }) => checked).map(({ id }) => String(id)),
    }
    return vm.saving.send(() => onboardingService.submitNotificationPreference(preference), () => {
      // Reloads the page below, so that it is built again after the change.
      void router.stateService.reload()
      modalInstance.close()
    })
  }
  return vm
}
export type CommunicationPreferenceCtrl = ReturnType<typeof CommunicationPreferenceCtrl>
