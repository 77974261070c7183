import type { ObjectDirective } from 'vue'
import { isSupportsTouch } from '../commonUtils/device/isSupportsTouch'

const mark = (button: HTMLElement) => { if (isSupportsTouch) button.classList.add('disable-hover') }

/** Touch screens keep `:hover` after a tap, so buttons get no hover style there. */
export const noStickyHover: ObjectDirective<HTMLElement> = { beforeMount: mark, updated: mark }
