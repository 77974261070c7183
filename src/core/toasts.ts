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
  /** How long it stays, in ms. */
  displayTime?: number
  [field: string]: unknown
}

Orvia.rootScope.notification = {
  next: (message) => { if (message) Orvia.broadcast('toast', message) },
}

declare module './orvia' {
  interface RootScope {
    /** Any part of the app raises a toast with `next`. */
    notification: { next(message?: ToastMessage): void }
  }
  interface AppEvents { toast: [message: ToastMessage] }
}
