import { ref, shallowRef } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { after } from '@/core/timers'

/** Suggestions for what is being typed, requested after a pause. Only the answer to the latest text counts. */
export function useSuggestions<Item>(
  getData: (searchTerm: string) => Item[] | Promise<Item[]>, pause = OV_CONSTANTS.TYPEAHEAD_SEARCH_DEBOUNCE,
) {
  const items = shallowRef<Item[]>([])
  const active = ref(-1)
  const isAsking = ref(false)
  /** The answer has come, and is empty. */
  const foundNothing = ref(false)
  const hasFailed = ref(false)
  let stopWaiting = () => {}
  let asked = 0

  function close() {
    stopWaiting()
    asked++
    items.value = []
    active.value = -1
    foundNothing.value = hasFailed.value = isAsking.value = false
  }

  function ask(text: string) {
    // The old suggestions belong to another text.
    close()
    stopWaiting = after(pause, async () => {
      const own = ++asked
      isAsking.value = true
      let failure: ApiError | undefined
      const found = await Promise.resolve(getData(text)).catch((error: ApiError) => {
        failure = error
        return []
      })
      if (own !== asked) return
      isAsking.value = false
      items.value = found ?? []
      foundNothing.value = !items.value.length && !failure
      // The app itself reports an overload or a lost connection, so don't report it here, too.
      hasFailed.value = !!failure && !Orvia.services.commonUtils.getExpectedExceptionStatusCodes().includes(failure.status)
      active.value = -1
    })
  }

  /** Marks the suggestion above or below; beyond either end none is marked. */
  function move(step: 1 | -1) {
    const places = items.value.length + 1
    active.value = ((active.value + 1 + step + places) % places) - 1
  }

  return { items, active, isAsking, foundNothing, hasFailed, ask, close, move }
}
