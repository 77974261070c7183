import { inject, provide } from 'vue'
import type { InjectionKey } from 'vue'
import type { legalDocCtrl } from './legalDocCtrl'

const KEY: InjectionKey<legalDocCtrl> = Symbol('legal documents')

/** The texts of a document ask its controller for names, contacts and the way to other documents. */
export const provideLegalView = (vm: legalDocCtrl) => provide(KEY, vm)
export const useLegalView = () => inject(KEY)!
