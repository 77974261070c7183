import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { translate } from '@/core/texts/texts'

const { PAGE_TITLES } = OV_CONSTANTS

/** The title of a screen in the language chosen last; empty for one that has none. */
export function getTranslatedTitle(stateName: string): string {
  const entry = Object.hasOwn(PAGE_TITLES, stateName) ? PAGE_TITLES[stateName] : undefined
  if (!entry) return ''
  const title = entry.editions?.[THEME_CONSTANTS.APP_PORTAL] ?? entry.title
  return entry.translated === false ? title : translate(title)
}
