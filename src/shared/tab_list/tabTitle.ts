/*
 * Picks a tab's text: its own title, else the current language's title for its `tab_id`, else
 * nothing.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { getCurrentLanguageCode } from '../commonUtils/language/getCurrentLanguageCode'
import type { PageTab } from './pageTabs'

export function tabTitle({ tab_id, title }: PageTab): string {
  const titles: Record<string, string> = OV_CONSTANTS[getCurrentLanguageCode()].TAB_TITLES
  return title || titles[tab_id] || ''
}
