import { shallowReactive } from 'vue'
import type { Component, EffectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { loadScreen, runController } from '@/core/screens'
import type { Controller } from '@/core/screens'
import { removeAddressKeys } from './removeAddressKeys'

export interface ModalOptions {
  /** Path of the template, from `OV_CONSTANTS.templateUrls`. */
  templateUrl: string
  /** Name of a registered dialog controller, or one of its own. Without one the template gets `PlainModal`. */
  controller?: string | Controller
  /** Handed to the controller beside `modalInstance`. */
  resolve?: Record<string, unknown>
  /** A key of `MODAL_SIZE`, or a width in pixels. */
  size?: string | number
  windowClass?: string
  /** "static": a press beside the dialog does not close it. */
  backdrop?: boolean | 'static'
  /** False: Escape does not close it. */
  keyboard?: boolean
  /** Keys that leave the address once the dialog shows, so that a reload doesn't open it again. */
  triggerParams?: string[]
}

/** One open dialog. Closing is the positive choice, dismissing is cancel. */
export interface ModalInstance<Result = unknown> {
  result: Promise<Result>
  close(result?: Result): void
  dismiss(reason?: unknown): void
}

/** What a template works on when its dialog has no controller: the resolved values and the two ways out. */
export type PlainModal<Values = unknown> = Values & Pick<ModalInstance, 'close' | 'dismiss'>

export interface OpenModal {
  id: number
  instance: ModalInstance
  options: ModalOptions
  template?: Component
  vm?: object
  scope?: EffectScope
}

/** The open dialogs, the top one last. `modal_host.vue` draws them. */
export class ModalService {
  constructor(private services: Services) {}
  readonly stack = shallowReactive<OpenModal[]>([])
  #lastId = 0

  open<Result = unknown>(options: ModalOptions): ModalInstance<Result> {
    let settle!: { resolve(result: Result): void, reject(reason: unknown): void }
    const result = new Promise<Result>((resolve, reject) => { settle = { resolve, reject } })
    // Many openers don't mind how their dialog ends.
    result.catch(() => {})

    const instance: ModalInstance<Result> = {
      result,
      close: (value) => { if (this.#remove(modal)) settle.resolve(value as Result) },
      dismiss: (reason) => { if (this.#remove(modal)) settle.reject(reason) },
    }
    const modal: OpenModal = shallowReactive({ id: ++this.#lastId, instance: instance as ModalInstance, options })
    this.stack.push(modal)
    this.#announce()
    this.#fill(modal).catch((error: unknown) => this.#failed(modal, error))
    return instance
  }

  /** Dismisses the dialog on top, unless it is `nonDismissable`. */
  dismissTop() {
    const top = this.stack.at(-1)
    if (top && isDismissable(top)) top.instance.dismiss()
  }

  dismissAll() {
    for (const modal of this.stack.filter(isDismissable).reverse()) modal.instance.dismiss()
  }

  async #fill(modal: OpenModal) {
    const { templateUrl, controller, resolve, triggerParams = [] } = modal.options
    const loaded = await loadScreen(templateUrl, controller)
    if (!this.stack.includes(modal)) return
    const { close, dismiss } = modal.instance
    const control = loaded.controller ?? (() => ({ ...resolve, close, dismiss }))
    Object.assign(modal, runController(control, { params: {}, ...resolve, modalInstance: modal.instance }))
    modal.template = loaded.template
    removeAddressKeys(triggerParams)
  }

  /** False when the dialog has ended before. */
  #remove(modal: OpenModal) {
    const index = this.stack.indexOf(modal)
    if (index < 0) return false
    this.stack.splice(index, 1)
    modal.scope?.stop()
    this.#announce()
    return true
  }

  #announce() {
    const open = this.stack.length > 0
    Orvia.rootScope.modalAlreadyOpen = open
    Orvia.broadcast('waitForAnotherModal', open)
    if (!open) this.services.commonUtils.broadcastWaitingToasterEvents()
  }

  /** Its files did not arrive, or its controller failed: the member must not be left without an answer. */
  #failed(modal: OpenModal, error: unknown) {
    const { commonUtils } = this.services
    commonUtils.captureException(error, { dialog: modal.options.templateUrl })
    modal.instance.dismiss(error)
    if (modal.options.templateUrl === OV_CONSTANTS.templateUrls.errorModalTemplate) return
    commonUtils.openErrorModal(!navigator.onLine, navigator.onLine)
  }
}

const isDismissable = ({ vm }: OpenModal) => !(vm as { nonDismissable?: boolean } | undefined)?.nonDismissable

declare module '@/core/orvia' {
  interface Services { modalService: ModalService }
  interface RootScope { modalAlreadyOpen?: boolean }
}
Orvia.service('modalService', (services) => new ModalService(services))
