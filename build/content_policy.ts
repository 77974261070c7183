import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'
import type { OUTSIDE_ADDRESSES } from '../src/core/analytics/outsideScripts.ts'
import type { links } from '../src/core/constants/links.ts'
import type { CAPTCHA_SCRIPT } from '../src/shared/captcha_modal/captchaScript.ts'
import { readEnvironment } from './environment.ts'
import { readEdition, readSource } from './read_source.ts'

const CHARSET = '<meta charset="utf-8">'
const folderOf = (address: string) => new URL('.', address).href

/** Addresses of outside scripts: those that the app loads, and what these load in turn. A service without a key is left out. */
async function outsideScripts() {
  const { CHAT_URL, GOOGLE_ANALYTICS_ID, RECAPTCHA_PUBLIC_KEY, SCRIPT_HOSTS, TAG_MANAGER_ID, ZOPIM_API_KEY } = readEnvironment()
  const { links: { YOUTUBE_IFRAME_URL } } = await readSource<{ links: typeof links }>('core/constants/links.ts')
  const { OUTSIDE_ADDRESSES: { tagManager, webAnalytics } } =
    await readSource<{ OUTSIDE_ADDRESSES: typeof OUTSIDE_ADDRESSES }>('core/analytics/outsideScripts.ts')
  const captcha = await readSource<{ CAPTCHA_SCRIPT: typeof CAPTCHA_SCRIPT }>('shared/captcha_modal/captchaScript.ts')
  const isVelmont = (await readEdition()).APP_PORTAL === 'velmont'
  return [
    YOUTUBE_IFRAME_URL, new URL('/s/player/', YOUTUBE_IFRAME_URL).href,
    ...RECAPTCHA_PUBLIC_KEY ? [folderOf(captcha.CAPTCHA_SCRIPT), 'https://www.gstatic.com/recaptcha/'] : [],
    ...ZOPIM_API_KEY ? [new URL(CHAT_URL!).origin] : [],
    ...GOOGLE_ANALYTICS_ID ? [folderOf(webAnalytics)] : [],
    ...TAG_MANAGER_ID && isVelmont ? [folderOf(tagManager)] : [],
    ...SCRIPT_HOSTS!.split(' ').filter(Boolean),
  ]
}

/** Writes the Content-Security-Policy: browsers only run the app's own scripts and the named outside ones. */
export function contentPolicy(): Plugin {
  return {
    name: 'content-policy',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      async handler(html) {
        const inline = [...html.matchAll(/<script>(.*?)<\/script>/gs)]
          .map(([, code]) => `'sha256-${createHash('sha256').update(code!).digest('base64')}'`)
        const scripts = ["'self'", "'wasm-unsafe-eval'", ...inline, ...new Set(await outsideScripts())]
        const policy = `script-src ${scripts.join(' ')}; object-src 'none'; base-uri 'none'`
        // The policy only holds for scripts after it, and browsers expect the charset within the first 1,024 bytes, so both go first.
        return html.replace(CHARSET, '')
          .replace('<head>', `<head>\n  ${CHARSET}\n  <meta http-equiv="Content-Security-Policy" content="${policy}">`)
      },
    },
  }
}
