import { noteShown } from '../backBySteps'

/** Takes query keys out of the page's address without leaving the screen. */
export function removeAddressKeys(keys: readonly string[]) {
  const [path = '', query = ''] = location.hash.split(/\?(.*)/s)
  const left = new URLSearchParams(query)
  if (!keys.some((key) => left.has(key))) return
  for (const key of keys) left.delete(key)
  history.replaceState(history.state, '', path + (left.size ? `?${left}` : ''))
  noteShown()
}
