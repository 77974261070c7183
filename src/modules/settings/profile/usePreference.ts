import { reactive } from 'vue'

/**
 * A switch whose position the server keeps. Changes go out one after the other, the last one wins, and after a refusal
 * the switch shows what the server has.
 */
export function usePreference(save: (isOn: boolean) => Promise<unknown>, refused: () => void) {
  let stored = false
  let isSaving = false
  const preference = reactive({
    isOn: false,
    load(isOn: boolean) { stored = preference.isOn = isOn },
    async change(isOn: boolean) {
      preference.isOn = isOn
      if (isSaving) return
      isSaving = true
      try {
        while (stored !== preference.isOn) {
          const wanted = preference.isOn
          await save(wanted)
          stored = wanted
        }
      } catch {
        preference.isOn = stored
        refused()
      } finally {
        isSaving = false
      }
    },
  })
  return preference
}
