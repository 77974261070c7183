import { inject } from 'vue'
import type { InjectionKey } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'

export const openModal: InjectionKey<ModalInstance<unknown> | undefined> = Symbol('open modal')

/** The dialog that a component stands in, if any. */
export const useModal = () => inject(openModal, undefined)
