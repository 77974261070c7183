import { inBrowser } from '@/core/storage/stored'

/** Whether a helper was led to the first page that is open to them, which happens only once. */
export const startIsChosen = inBrowser<boolean>('hasStateSwitch')
