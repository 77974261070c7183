import { OV_CONSTANTS } from '@/core/constants/first'
import type { AnyController } from '@/core/controllers'
import type { ControlledModal, ModalInstance, ModalOptions, PlainOptions, ResultOf } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { sameSession } from '@/core/storage/sameSession'

/** What opens the dialogs that still wait, the first one first. */
const waiting: (() => void)[] = []
let timer: ReturnType<typeof setInterval> | undefined

function openNext() {
  const { rootScope, services: { modalService } } = Orvia
  // Who is on the way to another page would take it along.
  const isFree = () => !rootScope.toasterAlreadyOpen && !modalService.stack.length && !router.globals.transition
  while (waiting.length && isFree()) waiting.shift()!()
  if (waiting.length) return
  clearInterval(timer)
  timer = undefined
}

/** Opens a dialog as soon as no other one and no toast is in its way. What waits for one member never shows to the next. */
export function asyncModal<C extends AnyController>(options: ControlledModal<C>): Promise<ModalInstance<ResultOf<C>>>
export function asyncModal(options: PlainOptions): Promise<ModalInstance>
export function asyncModal(options: ModalOptions): Promise<ModalInstance> {
  const isStillHere = sameSession()
  return new Promise((resolve) => {
    waiting.push(() => { if (isStillHere()) resolve(Orvia.services.modalService.open(options as PlainOptions)) })
    timer ??= setInterval(openNext, OV_CONSTANTS.ASYNC_MODAL_CHECK_INTERVAL)
  })
}
