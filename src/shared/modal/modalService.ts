import { shallowReactive } from 'vue'
import type { Component } from 'vue'
import { Orvia } from '@/core/orvia'
import type { Controller } from '@/core/screens'

export interface ModalOptions {
  /** Path of the template, from `OV_CONSTANTS.templateUrls`. */
  templateUrl: string
  /** Name of a registered dialog controller, or one of its own. */
  controller?: string | Controller
  /** Handed to the controller beside `modalInstance`. */
  resolve?: Record<string, unknown>
  /** A key of `MODAL_SIZE`, or a width in pixels. */
  size?: string | number
  windowClass?: string
  /** "static": a press beside the dialog does not close it. */
  backdrop?: boolean | 'static'
  keyboard?: boolean
}

/** One open dialog. Closing is the positive choice, dismissing is cancel. */
export interface ModalInstance<Result = unknown> {
  result: Promise<Result>
  close(result?: Result): void
  dismiss(reason?: unknown): void
}

export interface OpenModal { id: number, instance: ModalInstance, options: ModalOptions, template?: Component, vm?: object }

export class ModalService {
  readonly stack = shallowReactive<OpenModal[]>([])
  open<Result = unknown>(_options: ModalOptions): ModalInstance<Result> { throw new Error('not yet') }
  /** Dismisses the dialog on top, unless it is `nonDismissable`. */
  dismissTop() {}
  dismissAll() {}
}

declare module '@/core/orvia' {
  interface Services { modalService: ModalService }
}
Orvia.service('modalService', () => new ModalService())
