import type { ObjectDirective } from 'vue'
import { isSupportsTouch } from '../commonUtils/device/isSupportsTouch'

const mark = (button: HTMLElement) => { if (isSupportsTouch) button.classList.add('disable-hover') }

/** After a tap, a touch screen goes on hovering where the finger was. */
export const noStickyHover: ObjectDirective<HTMLElement> = { beforeMount: mark, updated: mark }
