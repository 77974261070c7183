import { ref } from 'vue'
import type { Ref } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { after } from '@/core/timers'

/** True once something takes long enough to need a loader. */
export function useLateLoader(): Ref<boolean> {
  const isLate = ref(false)
  after(OV_CONSTANTS.LOADER_DELAY, () => { isLate.value = true })
  return isLate
}
