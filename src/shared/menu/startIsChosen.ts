import { inBrowser } from '@/core/storage/stored'

/** Whoever acts for a member is led once to the first page that is open to them, unless they were sent to another one. */
export const startIsChosen = inBrowser<boolean>('hasStateSwitch')
