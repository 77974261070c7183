import { Orvia } from '@/core/orvia'

export interface SnackBar {
  text: string
  /** Label of the button that takes the step back. */
  actionText?: string
  onUndo?: () => void
  /** Nobody took the step back: it counts. A next snackbar ends the time of the one before. */
  onTimeout?: () => void
  /** In milliseconds. */
  timeout?: number
}

/** A short message at the bottom that goes by itself. */
export function showSnackBar(text: string, more?: Omit<SnackBar, 'text'>) {
  Orvia.broadcast('snackbar', { text, ...more })
}

declare module '@/core/orvia' {
  interface AppEvents { snackbar: [snackBar: SnackBar] }
}
