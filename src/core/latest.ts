import { whileHere } from './whileHere'

/**
 * For one question that is asked again before the last answer is there: only the newest one's answer counts, and only while
 * the screen is open. Two questions need two of it, and a change none: see `sending`.
 */
export function latest() {
  const here = whileHere()
  let newest = 0
  return <T>(answer: Promise<T>): Promise<T> => {
    const own = ++newest
    return here(answer, () => own === newest)
  }
}
