import { OV_CONSTANTS } from '@/core/constants/first'
import type { AnyController } from '@/core/controllers'
import type { ControlledModal, ModalInstance, ModalOptions, PlainOptions, ResultOf } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { sameSession } from '@/core/storage/sameSession'

/** Callbacks that open the waiting dialogs, in order. */
const waiting: (() => void)[] = []
let timer: ReturnType<typeof setInterval> | undefined

function openNext() {
  const { rootScope, services: { modalService } } = Orvia
  // Wait for a change of page to end, too.
  const isFree = () => !rootScope.toasterAlreadyOpen && !modalService.stack.length && !router.globals.transition
  while (waiting.length && isFree()) waiting.shift()!()
  if (waiting.length) return
  clearInterval(timer)
  timer = undefined
}

/** Opens the dialog once no other one and no toast is open, and never after the session has ended. */
export function asyncModal<C extends AnyController>(options: ControlledModal<C>): Promise<ModalInstance<ResultOf<C>>>
export function asyncModal(options: PlainOptions): Promise<ModalInstance>
export function asyncModal(options: ModalOptions): Promise<ModalInstance> {
  const isStillHere = sameSession()
  return new Promise((resolve) => {
    waiting.push(() => { if (isStillHere()) resolve(Orvia.services.modalService.open(options as PlainOptions)) })
    timer ??= setInterval(openNext, OV_CONSTANTS.ASYNC_MODAL_CHECK_INTERVAL)
  })
}
