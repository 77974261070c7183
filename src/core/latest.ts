import { whileHere } from './whileHere'

/**
 * For a request that may be repeated before its answer arrives, as while typing: only the newest answer counts,
 * and only while the screen is open. Each kind of request needs its own `latest`. Changes use `sending`.
 */
export function latest() {
  const here = whileHere()
  let newest = 0
  return <T>(answer: Promise<T>): Promise<T> => {
    const own = ++newest
    return here(answer, () => own === newest)
  }
}
