import type { Services } from '@/core/orvia'
import { after } from '@/core/timers'

const SECONDS = 5

/** The demonstration begins anew, with a new session. Signing out closes the dialog, and with it the timer ends. */
export function RollbackAccountCtrl({ accountsService }: Services) {
  const logout = () => accountsService.logout(true)
  after(SECONDS * 1_000, logout)
  return { logout }
}
export type RollbackAccountCtrl = ReturnType<typeof RollbackAccountCtrl>
