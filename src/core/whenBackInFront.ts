import { onScopeDispose } from 'vue'
import { latest } from './latest'
import { askAgain } from './rest/askAgain'

/**
 * For what another tab may have changed meanwhile: asks again when this one comes back to the front. A failure changes nothing.
 * The answer may be late, so `arrived` looks whether the member has changed something by then. Only the newest one arrives.
 */
export function whenBackInFront<T>(ask: () => T, arrived: (newer: NonNullable<Awaited<T>>) => unknown = () => {}) {
  const newest = latest()
  const look = async () => {
    if (document.hidden) return
    const newer = await newest(askAgain(ask, true)).catch(() => undefined)
    if (newer) arrived(newer)
  }
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
}
