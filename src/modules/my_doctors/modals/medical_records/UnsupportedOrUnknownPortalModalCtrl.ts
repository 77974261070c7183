import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import { providerIdOf } from '../../recordConnections'

interface Inputs { id: number, isPractice?: boolean, modalInstance: ModalInstance }

const { INTERESTED, NOT_INTERESTED } = OV_CONSTANTS.MEMBER_CONNECTION_INTEREST_CHOICES

function failure() {
  const what = translate('An error occurred while creating member connection interest.')
  const help = translateMarkup(
    '[[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  return markup`${what} ${help}`
}

export function UnsupportedOrUnknownPortalModalCtrl(
  { commonUtils, doctorsService }: Services, { id, isPractice, modalInstance }: Inputs,
) {
  const vm = reactive({
    loading: false,
    error: undefined as Markup | undefined,
    notifyMe: () => answer(INTERESTED, modalInstance.close),
    nevermind: () => answer(NOT_INTERESTED, modalInstance.dismiss),
  })

  async function answer(notification_status: number, leave: () => void) {
    vm.loading = true
    vm.error = undefined
    try {
      await doctorsService.memberConnectionInterest({ notification_status, ...providerIdOf(id, isPractice) })
      leave()
    } catch (failed) {
      const { status } = failed as ApiError
      if (!commonUtils.getExpectedExceptionStatusCodes().includes(status)) vm.error = failure()
    }
    vm.loading = false
  }
  return vm
}
export type UnsupportedOrUnknownPortalModalCtrl = ReturnType<typeof UnsupportedOrUnknownPortalModalCtrl>
