import { onScopeDispose } from 'vue'

/** For what another tab may have changed meanwhile: asks again when this one comes back to the front. */
export function whenBackInFront(ask: () => unknown) {
  const look = () => { if (!document.hidden) ask() }
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
}
