import type { ObjectDirective } from 'vue'

/** `v-in-sight`: scrolls a new message into view, below the page header, unless it is visible already. */
export const inSight: ObjectDirective<HTMLElement> = {
  mounted(element) {
    element.style.scrollMarginTop = '96px'
    element.scrollIntoView({ block: 'nearest' })
  },
}
