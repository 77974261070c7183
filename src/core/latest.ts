import { getCurrentScope, onScopeDispose } from 'vue'
import { sameSession } from './storage/sameSession'

/**
 * For questions that are asked again before the last answer is there: only the newest one's answer counts. One that is
 * late, or comes when its screen or session has gone, never settles, so that nothing after the `await` runs.
 */
export function latest() {
  let newest = 0
  // Nothing equals this number, not even itself.
  if (getCurrentScope()) onScopeDispose(() => { newest = NaN })

  return <T>(answer: Promise<T>): Promise<T> => {
    const own = ++newest
    const isStillHere = sameSession()
    const counts = () => own === newest && isStillHere()
    return new Promise((resolve, reject) => {
      answer.then((value) => { if (counts()) resolve(value) }, (error) => { if (counts()) reject(error as Error) })
    })
  }
}
