import { noteShown } from '../backBySteps'

/** Removes query parameters from the address. `URLSearchParams` would write blanks as "+", which the router doesn't decode. */
export function withoutKeys(address: string, keys: readonly string[]) {
  const [path = '', query = ''] = address.split(/\?(.*)/s)
  const left = query.split('&').filter((pair) => pair && !keys.includes(pair.split('=')[0]!))
  return left.length ? `${path}?${left.join('&')}` : path
}

export function removeAddressKeys(keys: readonly string[]) {
  const address = withoutKeys(location.hash, keys)
  if (address === location.hash) return
  history.replaceState(history.state, '', address)
  noteShown()
}
