import type { ObjectDirective } from 'vue'

/** `v-focus`: takes the keyboard focus when it comes into the page. */
export const focus: ObjectDirective<HTMLElement> = { mounted: (element) => element.focus() }
