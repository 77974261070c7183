import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import { router } from '@/core/router'

/**
 * Takes secrets out of the address, the history and whatever a later screen is told of this one. The state has to
 * declare these parameters as dynamic, or it would be entered anew.
 */
export function forgetParams(names: string[]) {
  removeAddressKeys(names)
  void router.stateService.go('.', Object.fromEntries(names.map((name) => [name, null])), { location: false })
}
