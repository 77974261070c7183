import type { Plugin } from 'vite'
import type { OV_CONSTANTS } from '../src/core/constants/first.ts'
import type { links } from '../src/core/constants/links.ts'
import { readEdition, readSource } from './read_source.ts'

/**
 * Fills in the edition's values in pages outside the app: colours of its palette like "%brand%", "%APP_NAME%",
 * "%SUPPORT_EMAIL%". "%TERMS%" and "%PRIVACY%" stay empty where these documents are pages of the app.
 */
export function editionPages(): Plugin {
  return {
    name: 'edition-pages',
    transformIndexHtml: {
      order: 'pre',
      async handler(html) {
        const { APP_NAME, APP_PORTAL, COPYRIGHT_NAME, PALETTE } = await readEdition()
        const { OV_CONSTANTS: { CLIENT_SUPPORT_EMAIL } } = await readSource<{ OV_CONSTANTS: typeof OV_CONSTANTS }>('core/constants/first.ts')
        const SUPPORT_EMAIL = CLIENT_SUPPORT_EMAIL[APP_PORTAL as 'default'] ?? CLIENT_SUPPORT_EMAIL.default
        const { links: { LEGAL } } = await readSource<{ links: typeof links }>('core/constants/links.ts')
        const { PRIVACY, TERMS } = APP_PORTAL === 'orvia' ? LEGAL : { PRIVACY: '', TERMS: '' }
        const values: Record<string, string> = { APP_NAME, COPYRIGHT_NAME, PRIVACY, SUPPORT_EMAIL, TERMS, ...PALETTE }
        return html.replace(/%(\w+)%/g, (place, name: string) => values[name] ?? place)
      },
    },
  }
}
