import { onScopeDispose } from 'vue'
import { whileHere } from './whileHere'

/**
 * For what another tab may have changed meanwhile: asks again when this one comes back to the front. A failure changes nothing.
 * The answer may be late, so `arrived` looks whether the member has changed something by then.
 */
export function whenBackInFront<T>(ask: () => T, arrived: (newer: NonNullable<Awaited<T>>) => unknown = () => {}) {
  const here = whileHere()
  const look = async () => {
    if (document.hidden) return
    const newer = await here(Promise.resolve(ask())).catch(() => undefined)
    if (newer) arrived(newer)
  }
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
}
