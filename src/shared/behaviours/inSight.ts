import type { ObjectDirective } from 'vue'

/** `v-in-sight`: for messages that appear far from what was pressed. Below the page header, and only when needed. */
export const inSight: ObjectDirective<HTMLElement> = {
  mounted(element) {
    element.style.scrollMarginTop = '96px'
    element.scrollIntoView({ block: 'nearest' })
  },
}
