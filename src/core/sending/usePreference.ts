import { reactive } from 'vue'
import type { ApiError } from '../rest/client'
import { isLost, sending } from './sending'

/**
 * A switch whose position the server keeps. Changes go out one after the other, the last one wins, and after a failure the
 * switch shows what the server has.
 */
export function usePreference(save: (isOn: boolean) => Promise<unknown>, failure: Parameters<typeof sending>[0]) {
  let stored = false
  const preference = reactive({
    isOn: false, saving: sending(failure, { mayRepeat: true }),
    load(isOn: boolean) { stored = preference.isOn = isOn },
    change(isOn: boolean) {
      preference.isOn = isOn
      return preference.saving.send(store)
    },
  })

  async function store() {
    try {
      while (stored !== preference.isOn) {
        const wanted = preference.isOn
        // If the answer is lost, save once more: a repeat does no harm.
        await save(wanted).catch((error: ApiError) => isLost(error) ? save(wanted) : Promise.reject(error))
        stored = wanted
      }
    } catch (error) {
      preference.isOn = stored
      throw error
    }
  }
  return preference
}
