import { getCurrentScope, onScopeDispose } from 'vue'
import { sameSession } from './storage/sameSession'

/**
 * For answers that only matter to the screen that requested them: once the screen or
 * the session is gone, the promise never settles, so nothing after the `await` runs.
 */
export function whileHere() {
  let isHere = true
  if (getCurrentScope()) onScopeDispose(() => { isHere = false })

  return <T>(answer: Promise<T>, isWanted = () => true): Promise<T> => {
    const isSameSession = sameSession()
    const counts = () => isHere && isSameSession() && isWanted()
    return new Promise((resolve, reject) => {
      answer.then((value) => { if (counts()) resolve(value) }, (error) => { if (counts()) reject(error as Error) })
    })
  }
}
