import { reactive } from 'vue'
import { sending, withSecondTry } from './sending'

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
        await withSecondTry(() => save(wanted))
        stored = wanted
      }
    } catch (error) {
      preference.isOn = stored
      throw error
    }
  }
  return preference
}
