import { inBrowser } from '@/core/storage/stored'

/** The address of the client's patient portal, from the registration to the end of the introduction. */
export const offeredPortal = inBrowser<string>('MYCHART_URL')
