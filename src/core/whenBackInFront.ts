import { onScopeDispose } from 'vue'
import { latest } from './latest'
import { askAgain } from './rest/askAgain'

/**
 * For data that another tab may have changed: requests it again when this tab comes back to the front, and ignores failures. Only
 * the newest answer reaches `arrived`. It may be late, so `arrived` checks whether the member has changed something by then.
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
