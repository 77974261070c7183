import { whileHere } from './whileHere'

/**
 * For a question that may be asked again before it is answered, as while typing: only the newest answer counts,
 * and only while the screen is open. Take one `latest` for each question, and none for changes: see `sending`.
 */
export function latest() {
  const here = whileHere()
  let newest = 0
  return <T>(answer: Promise<T>): Promise<T> => {
    const own = ++newest
    return here(answer, () => own === newest)
  }
}
