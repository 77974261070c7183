import type { Plugin } from 'vite'
import { runnerImport } from 'vite'
import type { editions } from '../src/core/constants/editions.ts'
import type { endpoints } from '../src/core/constants/endpoints.ts'
import type { Edition } from '../src/themes/edition.ts'
import { readEnvironment } from './environment.ts'

const read = async <Exports>(file: string) => (await runnerImport<Exports>(file, { configFile: false, logLevel: 'error' })).module

/** Runs within the host page. A language that was shown before is the member's. */
const ASK = `(path, headers) => {
  headers['Accept-Language'] = localStorage.getItem('NG_TRANSLATE_LANG_KEY') || headers['Accept-Language']
  const address = new URL(path, location.origin).href
  const answer = fetch(address, { headers })
  answer.catch(() => {})
  window.askedAhead = { address, answer }
}`

/** The first screen waits for the platform's settings, so they are asked for before any script of the app is there. */
export function settingsAhead(): Plugin {
  return {
    name: 'settings-ahead',
    apply: 'build',
    async transformIndexHtml() {
      const { BASE_API_URL, IS_MOBILE } = readEnvironment()
      // The phone has the app's files already.
      if (IS_MOBILE) return []
      const { edition: { APP_PORTAL, PORTAL } } = await read<{ edition: Edition }>(`./src/themes/${process.env.VITE_EDITION}/index.ts`)
      const { endpoints: { anonymous_settings } } = await read<{ endpoints: typeof endpoints }>('./src/core/constants/endpoints.ts')
      const { editions: { PENDRA_LANGUAGE_CONVERSION_MAP, VELMONT_LANGUAGE_CONVERSION_MAP } } =
        await read<{ editions: typeof editions }>('./src/core/constants/editions.ts')
      const variants = { pendra: PENDRA_LANGUAGE_CONVERSION_MAP, velmont: VELMONT_LANGUAGE_CONVERSION_MAP }
      const headers = {
        'Accept': 'application/json', 'Content-Type': 'application/json', 'Portal': PORTAL, 'App-Portal': APP_PORTAL,
        'Accept-Language': variants[APP_PORTAL as 'pendra']?.en ?? 'en',
      }
      const path = `${BASE_API_URL}${anonymous_settings.replace(/\/$/, '')}/`
      return [{ tag: 'script', children: `(${ASK})(${JSON.stringify(path)}, ${JSON.stringify(headers)})`, injectTo: 'head-prepend' }]
    },
  }
}
