import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import { router } from '@/core/router'

/**
 * Removes secrets from the address, the history and the current state's
 * parameters. These have to be `dynamic`. Otherwise the page would load anew.
 */
export function forgetParams(names: string[]) {
  removeAddressKeys(names)
  void router.stateService.go('.', Object.fromEntries(names.map((name) => [name, null])), { location: false })
}
