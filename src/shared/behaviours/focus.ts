import type { ObjectDirective } from 'vue'
import { focusNew } from '@/core/focusPage'

/** `v-focus`: scrolls to the element and focuses it when it appears. */
export const focus: ObjectDirective<HTMLElement> = {
  mounted(element) {
    element.scrollIntoView({ block: 'nearest' })
    focusNew(element)
  },
}
