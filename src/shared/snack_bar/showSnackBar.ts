import { Orvia } from '@/core/orvia'

export interface SnackBar {
  text: string
  /** Label of the undo button. */
  actionText?: string
  onUndo?: () => void
  /** Runs when the time for undo is over, which also ends with the next snackbar. */
  onTimeout?: () => void
  /** In milliseconds. */
  timeout?: number
}

/** A short message at the bottom that disappears by itself. */
export function showSnackBar(text: string, more?: Omit<SnackBar, 'text'>) {
  Orvia.broadcast('snackbar', { text, ...more })
}

declare module '@/core/orvia' {
  interface AppEvents { snackbar: [snackBar: SnackBar] }
}
