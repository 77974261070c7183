import { effectScope, watch } from 'vue'
import { ModalService } from '@/core/modal/modalService'
import type { ModalInstance, ModalOptions } from '@/core/modal/modalService'

type Open = (this: ModalService, options: ModalOptions) => ModalInstance
const open = ModalService.prototype.open as Open

/** Gives every dialog two more promises: `opened` resolves when it shows, `closed` when it has gone, whatever the member chose. */
const openAndTell: Open = function (options) {
  const instance = open.call(this, options)
  const dialog = this.stack.find((one) => one.instance === instance)
  const closed = instance.result.then(() => {}, () => {})
  const opened = new Promise<void>((shows, fails) => {
    // `Orvia.listen` would end with the page, which the dialog may outlive.
    const scope = effectScope(true)
    scope.run(() => watch(() => dialog?.template, () => shows(), { flush: 'post' }))
    void closed.then(() => {
      scope.stop()
      fails()
    })
  })
  opened.catch(() => {})
  return Object.assign(instance, { closed, opened })
}
ModalService.prototype.open = openAndTell as ModalService['open']
