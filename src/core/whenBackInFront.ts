import { onScopeDispose } from 'vue'
import { latest } from './latest'
import { askAgain } from './rest/askAgain'

/**
 * When this tab comes back to the front, requests data again that another tab may have changed, and ignores failures.
 * Only the newest answer reaches `arrived`, which has to check whether the member has changed something meanwhile.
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
