import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { ModalInstance } from '@/shared/modal/modalService'

export const PHI_VALUES = { PHI_TRUE: '1', PHI_FALSE: '2' }

/** How to reach the member, and whether a message may say what it is about. */
export function CommunicationPreferenceCtrl(
  { commonUtils, onboardingService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  const vm = reactive({
    page: 1,
    options: OV_CONSTANTS[commonUtils.getCurrentLanguageCode()].COMMUNICATION_PREFERENCE_OPTIONS
      .map((option) => ({ ...option, checked: false })),
    sendPhi: '',
    ajaxLoading: false,
    submit,
  })

  async function submit() {
    vm.ajaxLoading = true
    try {
      await onboardingService.submitNotificationPreference({
        send_phi_in_notifications: vm.sendPhi === PHI_VALUES.PHI_TRUE,
        delivery_type_list: vm.options.filter(({ checked }) => checked).map(({ id }) => String(id)),
      })
      void router.stateService.reload()
      modalInstance.close()
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
    } finally {
      vm.ajaxLoading = false
    }
  }
  return vm
}
export type CommunicationPreferenceCtrl = ReturnType<typeof CommunicationPreferenceCtrl>
