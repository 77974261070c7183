import { noteShown } from '../backBySteps'

/** All else stays as it stands: written anew, a blank would become a "+", which the router leaves in the text. */
export function withoutKeys(address: string, keys: readonly string[]) {
  const [path = '', query = ''] = address.split(/\?(.*)/s)
  const left = query.split('&').filter((pair) => pair && !keys.includes(pair.split('=')[0]!))
  return left.length ? `${path}?${left.join('&')}` : path
}

/** Takes query keys out of the page's address without leaving the screen. */
export function removeAddressKeys(keys: readonly string[]) {
  const address = withoutKeys(location.hash, keys)
  if (address === location.hash) return
  history.replaceState(history.state, '', address)
  noteShown()
}
