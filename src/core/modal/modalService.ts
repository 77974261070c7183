import { shallowReactive } from 'vue'
import type { Component, EffectScope } from 'vue'
import { mayLeave } from '../askToLeave'
import { OV_CONSTANTS } from '../constants/first'
import type { AnyController, ControllerName, Controllers } from '../controllers'
import { isLostFile, loadPageAnew, needsNewPage } from '../loading/lostFile'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { cleanUp } from '../reporting/cleanUp'
import { loadScreen, runController } from '../screens'
import { isSendingFrom } from '../sending/sending'
import { translate } from '../texts/texts'
import { removeAddressKeys } from './removeAddressKeys'

export interface ModalOptions {
  /** Path of the template, from `OV_CONSTANTS.templateUrls`. */
  templateUrl: string
  /** Name of a dialog controller, or the function itself. Without one the template gets `PlainModal`. */
  controller?: AnyController
  /** Handed to the controller beside `modalInstance`. */
  resolve?: object
  /** A key of `MODAL_SIZE`, or a width in pixels. */
  size?: keyof typeof OV_CONSTANTS.MODAL_SIZE | number
  /** CSS classes, such as `modal-center-vertical`. */
  windowClass?: string
  /** "static": a press beside the dialog does not close it. */
  backdrop?: boolean | 'static'
  /** False: Escape does not close it. */
  keyboard?: boolean
  /** Query parameters to remove from the address once the dialog shows, so that a reload doesn't open it again. */
  triggerParams?: readonly string[]
}

/** An open dialog. `close` is for the positive choice, `dismiss` for cancelling. While it sends something, neither works. */
export interface ModalInstance<Result = void> {
  result: Promise<Result>
  close(result?: Result): void
  dismiss(reason?: unknown): void
}

type Inputs<C> = (C extends ControllerName ? Controllers[C] : C) extends (services: never, inputs: infer I) => void ? I : never
/** What a dialog's controller takes as `resolve`. */
export type Given<C> = Omit<Inputs<C>, 'modalInstance'>
type Handed<Given> = keyof Given extends never ? { resolve?: undefined }
  : {} extends Given ? { resolve?: Given } : { resolve: Given }
/** Options of a dialog with a controller, whose inputs `resolve` has to fit. */
export type ControlledModal<C> = Omit<ModalOptions, 'controller' | 'resolve'> & { templateUrl: keyof Templates, controller: C } & Handed<Given<C>>
export type ResultOf<C> = Inputs<C> extends { modalInstance?: ModalInstance<infer Result> } ? Result : void

/** Templates of dialogs without a controller, by their paths. The build writes them from the files. */
export interface Dialogs {}
/** All templates, by their paths. */
export interface Templates {}
type GivenTo<Template> = Template extends new (...inputs: never) => { $props: { vm: infer Vm } }
  ? Omit<Vm, 'close' | 'dismiss'> & Partial<Vm> & { nonDismissable?: boolean } : {}
/** Options of a dialog without a controller: `resolve` has to fit the template. */
export type PlainOptions = { [Path in keyof Dialogs]:
  Omit<ModalOptions, 'controller' | 'resolve'> & { controller?: undefined, templateUrl: Path } & Handed<GivenTo<Dialogs[Path]>>
}[keyof Dialogs]

/** What a template works on when its dialog has no controller: the resolved values and the two ways out. */
export type PlainModal<Values = unknown> = Values & Pick<ModalInstance<unknown>, 'close' | 'dismiss'>

export interface OpenModal {
  id: number
  instance: ModalInstance<unknown>
  /** Dismisses the dialog even while it sends something. */
  leave(reason?: unknown): void
  options: ModalOptions
  template?: Component
  vm?: object
  scope?: EffectScope
}

/** The open dialogs, the top one last. */
export class ModalService {
  constructor(private services: Services) {}
  readonly stack = shallowReactive<OpenModal[]>([])
  #lastId = 0
  readonly #failedOnce = new Set<string>()

  open<C extends AnyController>(options: ControlledModal<C>): ModalInstance<ResultOf<C>>
  open<Result = void>(options: PlainOptions): ModalInstance<Result>
  open<Result>(options: ModalOptions): ModalInstance<Result> {
    let settle!: { resolve(result: Result): void, reject(reason: unknown): void }
    const result = new Promise<Result>((resolve, reject) => { settle = { resolve, reject } })
    // Many callers ignore `result`: avoid an unhandled rejection.
    result.catch(() => {})

    const isSending = () => isSendingFrom(modal.scope)
    const leave = (reason?: unknown) => { if (this.#remove(modal)) settle.reject(reason) }
    const instance: ModalInstance<Result> = {
      result,
      close: (value) => { if (!isSending() && this.#remove(modal)) settle.resolve(value as Result) },
      dismiss: (reason) => { if (!isSending()) leave(reason) },
    }
    const modal: OpenModal = shallowReactive({ id: ++this.#lastId, instance: instance as ModalInstance<unknown>, options, leave })
    this.stack.push(modal)
    this.#announce()
    this.#fill(modal).catch((error: unknown) => this.#failed(modal, error))
    return instance
  }

  /** Lets the member leave the top dialog: asks before something typed is lost, and waits for what is being sent. */
  async leaveTop() {
    const top = this.stack.at(-1)
    if (top && isDismissable(top) && await mayLeave(top.instance)) top.instance.dismiss('back')
  }

  dismissTop() {
    const top = this.stack.at(-1)
    if (top && isDismissable(top)) top.leave()
  }

  dismissAll() {
    for (const modal of this.stack.filter(isDismissable).reverse()) modal.leave()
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

  /** Returns false if the dialog has already ended. */
  #remove(modal: OpenModal) {
    const index = this.stack.indexOf(modal)
    if (index < 0) return false
    this.stack.splice(index, 1)
    cleanUp(() => modal.scope?.stop())
    this.#announce()
    return true
  }

  #announce() {
    const open = this.stack.length > 0
    Orvia.rootScope.modalAlreadyOpen = open
    Orvia.broadcast('waitForAnotherModal', open)
    if (!open) this.services.commonUtils.broadcastWaitingToasterEvents()
  }

  /** Opens an error dialog in place of one whose files didn't load or whose controller threw. */
  async #failed(modal: OpenModal, error: unknown) {
    const { commonUtils } = this.services
    const { templateUrl } = modal.options
    commonUtils.captureException(error, { dialog: templateUrl })
    modal.leave(error)
    if (this.#failedOnce.has(templateUrl) && await needsNewPage(error)) return void loadPageAnew()
    this.#failedOnce.add(templateUrl)
    if (templateUrl === OV_CONSTANTS.templateUrls.errorModalTemplate) return
    // The dialog may have been about to report a success, so a missing file isn't worded as a failure.
    const text = navigator.onLine && isLostFile(error)
      ? translate('Your connection may have been lost for a moment, or [[client]] has just been updated. Please reload the page.') : undefined
    commonUtils.openErrorModal(!navigator.onLine, navigator.onLine && !text, false, text)
  }
}

const isDismissable = ({ vm }: OpenModal) => !(vm as { nonDismissable?: boolean } | undefined)?.nonDismissable

declare module '@/core/orvia' {
  interface Services { modalService: ModalService }
  interface RootScope { modalAlreadyOpen?: boolean }
}
Orvia.service('modalService', (services) => new ModalService(services))
