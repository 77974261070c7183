import type { Services } from '@/core/orvia'

export interface ConfirmationModalItems {
  title: string
  message: string
  /** `command` runs on a click, and has to close the dialog. */
  actions: { title: string, style: string, command: () => void }[]
}

/** A dialog whose text and buttons come from its caller. */
export const ConfirmationModalCtrl = (_services: Services, { items }: { items: ConfirmationModalItems }) => items
export type ConfirmationModalCtrl = ReturnType<typeof ConfirmationModalCtrl>
