/*
 * Records the acceptance both in the running root scope and in the kept value.
 */
import { Orvia } from '@/core/orvia'
import { cookieAccepted } from '@/core/start/rootValues'

export function hideCookieBanner() {
  Orvia.rootScope.cookieAccepted = true
  cookieAccepted.set(true)
}
