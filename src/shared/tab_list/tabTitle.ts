import { OV_CONSTANTS } from '@/core/constants'
import { getCurrentLanguageCode } from '../commonUtils/language/getCurrentLanguageCode'
import type { PageTab } from './pageTabs'

/** A tab's own title, else the one that goes with its id. */
export function tabTitle({ tab_id, title }: PageTab): string {
  const titles: Record<string, string> = OV_CONSTANTS[getCurrentLanguageCode()].TAB_TITLES
  return title || titles[tab_id] || ''
}
