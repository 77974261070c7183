import { inject, provide } from 'vue'
import type { InjectionKey } from 'vue'
import type { legalDocCtrl } from './legalDocCtrl'

const KEY: InjectionKey<legalDocCtrl> = Symbol('legal documents')

/** Hands the controller to the texts of a document, for names, contacts and links. */
export const provideLegalView = (vm: legalDocCtrl) => provide(KEY, vm)
export const useLegalView = () => inject(KEY)!
