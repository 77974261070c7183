/**
 * Worked out once, when the module loads, and not updated afterwards.
 */
export const isSupportsTouch: boolean = 'ontouchstart' in window || navigator.maxTouchPoints > 0
