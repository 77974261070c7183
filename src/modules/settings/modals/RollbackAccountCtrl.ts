/*
 * Closes the modal five seconds after the controller is set up, or sooner if the returned function
 * is called; both use one close.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { after } from '@/core/timers'

const SECONDS = 5

/** The session ends when this dialog closes. */
export function RollbackAccountCtrl(_: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const logout = () => modalInstance.close()
  after(SECONDS * 1_000, logout)
  return { logout }
}
export type RollbackAccountCtrl = ReturnType<typeof RollbackAccountCtrl>
