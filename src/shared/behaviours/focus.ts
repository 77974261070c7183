import type { ObjectDirective } from 'vue'
import { focusNew } from '@/core/focusPage'

/** `v-focus`: takes the keyboard focus when it comes into the page, and is in sight. */
export const focus: ObjectDirective<HTMLElement> = {
  mounted(element) {
    element.scrollIntoView({ block: 'nearest' })
    focusNew(element)
  },
}
