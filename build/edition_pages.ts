import type { Plugin } from 'vite'
import { readEdition } from './read_source.ts'

/**
 * The pages that stand before the app, or in its place, look like its edition: "%brand%" in them is that colour of its
 * palette, "%APP_NAME%" its name.
 */
export function editionPages(): Plugin {
  return {
    name: 'edition-pages',
    transformIndexHtml: {
      order: 'pre',
      async handler(html) {
        const { APP_NAME, PALETTE } = await readEdition()
        const values: Record<string, string> = { APP_NAME, ...PALETTE }
        return html.replace(/%(\w+)%/g, (place, name: string) => values[name] ?? place)
      },
    },
  }
}
