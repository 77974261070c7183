import type { Plugin } from 'vite'
import type { OV_CONSTANTS } from '../src/core/constants/first.ts'
import { readEnvironment } from './environment.ts'
import { readEdition, readSource } from './read_source.ts'

/** Runs as a script in the page. `APP_LANG` is the language that the member has chosen. */
const ASK = `(path, headers) => {
  try { headers['Accept-Language'] = localStorage.getItem('APP_LANG') || headers['Accept-Language'] } catch {}
  const address = new URL(path, location.origin).href
  const end = new AbortController()
  setTimeout(() => end.abort(), 60000)
  const answer = fetch(address, { headers, signal: end.signal })
  answer.catch(() => {})
  window.askedAhead = { address, answer }
}`

/** Requests the platform's settings while the app's scripts still load, since the first screen waits for them. */
export function settingsAhead(): Plugin {
  return {
    name: 'settings-ahead',
    apply: 'build',
    async transformIndexHtml(_, { path: page }) {
      const { BASE_API_URL, IS_MOBILE } = readEnvironment()
      // The phone app has its scripts on the device, so an early request would save no time.
      if (IS_MOBILE || page !== '/index.html') return []
      const { APP_PORTAL, PORTAL } = await readEdition()
      const { OV_CONSTANTS: { APIUrls, PENDRA_LANGUAGE_CONVERSION_MAP, VELMONT_LANGUAGE_CONVERSION_MAP } } =
        await readSource<{ OV_CONSTANTS: typeof OV_CONSTANTS }>('core/constants/first.ts')
      const variants = { pendra: PENDRA_LANGUAGE_CONVERSION_MAP, velmont: VELMONT_LANGUAGE_CONVERSION_MAP }
      const headers = {
        'Accept': 'application/json', 'Content-Type': 'application/json', 'Portal': PORTAL, 'App-Portal': APP_PORTAL,
        'Accept-Language': variants[APP_PORTAL as 'pendra']?.en ?? 'en',
      }
      const path = `${BASE_API_URL}${APIUrls.endpoints.anonymous_settings.replace(/\/$/, '')}/`
      return [{ tag: 'script', children: `(${ASK})(${JSON.stringify(path)}, ${JSON.stringify(headers)})`, injectTo: 'head-prepend' }]
    },
  }
}
