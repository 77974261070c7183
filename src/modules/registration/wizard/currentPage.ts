import { inBrowser } from '@/core/storage/stored'

/** Index of the current page in the identity flow. */
export const currentPage = inBrowser<number>('currPageId', 'visitor')
/** Set when the visitor leaves the identity check by its "Back". */
export const steppedBack = inBrowser<boolean>('isBack', 'visitor')
