import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ModalInstance, ModalOptions } from '@/shared/modal/modalService'

/** Opens a dialog as soon as no other one and no toast is in its way. */
export function asyncModal<Result = unknown>(options: ModalOptions): Promise<ModalInstance<Result>> {
  return new Promise((resolve) => {
    const timer = setInterval(() => {
      const { rootScope, services: { modalService } } = Orvia
      if (rootScope.toasterAlreadyOpen || modalService.stack.length) return
      clearInterval(timer)
      resolve(modalService.open<Result>(options))
    }, OV_CONSTANTS.ASYNC_MODAL_CHECK_INTERVAL)
  })
}
