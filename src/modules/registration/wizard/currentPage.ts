import { inBrowser } from '@/core/storage/stored'

/** Where the registration stands that leads over the identity service: a place in the flow. */
export const currentPage = inBrowser<number>('currPageId', 'visitor')
/** The visitor has come back from that service by its way back. */
export const steppedBack = inBrowser<boolean>('isBack', 'visitor')
