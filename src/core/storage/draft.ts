import { getCurrentScope, watch } from 'vue'
import { inTab } from './stored'

/** What members have begun on a page waits in this tab until it is sent, whatever they look up meanwhile. */
export function draftOf<Draft extends object>(key: string) {
  const kept = inTab<Draft>(key)
  const scope = getCurrentScope()!
  let stop = () => {}
  return {
    get: kept.get,
    set: kept.set,
    /** With every change from now on. */
    keep(draft: () => Draft) { scope.run(() => { stop = watch(draft, kept.set, { deep: true }) }) },
    forget() {
      stop()
      kept.remove()
    },
  }
}
