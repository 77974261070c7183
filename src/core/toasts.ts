import { onScopeDispose } from 'vue'
import { Orvia } from './orvia'

/** A short message that slides in over any screen. Which fields count depends on its type. */
export interface ToastMessage {
  /** One of `OV_CONSTANTS.TOASTS_TYPES`. */
  type: string
  heading?: string
  body?: string
  image?: string
  /** In place of the icon that goes with the type. */
  icon?: string
  id?: number
  title?: string
  name?: string
  challenge?: { name?: string }
  points?: number
  firstChallenge?: boolean
  done_button_redirect_url?: string
  /** In ms. */
  displayTime?: number
  [field: string]: unknown
}

/** Toasts raised before anything could show them. */
const early: ToastMessage[] = []
let show: ((message: ToastMessage) => void) | undefined

Orvia.rootScope.notification = {
  next(message) {
    if (!message) return
    if (show) show(message)
    else early.push(message)
  },
}

/** `receive` shows all toasts, as long as its component is on the page. */
export function showToasts(receive: (message: ToastMessage) => void) {
  show = receive
  early.splice(0).forEach(receive)
  onScopeDispose(() => { show = undefined })
}

declare module './orvia' {
  interface RootScope {
    /** Any part of the app raises a toast with `next`. */
    notification: { next(message?: ToastMessage): void }
  }
}
