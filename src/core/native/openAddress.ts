import { Orvia } from '../orvia'
import { isSafeAddress } from './isSafeAddress'

/** Opens an address that came from the server in a window of its own. None at all, or one that could run script, is refused. */
export function openAddress(address: string | null | undefined, target = '_blank'): boolean {
  if (!address || !isSafeAddress(address)) return false
  const options = Orvia.services.deviceService.isMobileApp ? undefined : 'noopener'
  window.open(address, target, options)
  return true
}
