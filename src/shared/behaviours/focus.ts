import type { ObjectDirective } from 'vue'
import { focusNew } from '@/core/focusPage'

/** `v-focus`: takes the keyboard focus when it comes into the page. */
export const focus: ObjectDirective<HTMLElement> = { mounted: focusNew }
