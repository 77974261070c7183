import { execFile } from 'node:child_process'
import type { AddressInfo } from 'node:net'
import { promisify } from 'node:util'
import { chromium } from 'playwright-core'
import type { Browser, BrowserContextOptions, Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import { preview } from 'vite'
import type { PreviewServer } from 'vite'
import { findChromium } from './chromium'

export const PHONE = { width: 390, height: 844 }
export const DESKTOP = { width: 1280, height: 800 }
/** Pass these to `hasMet`, so that health records open without introductions. */
export const HEALTH_INTRODUCTIONS = [
  'show_my_health_explainer_modal', 'show_labs_explainer_modal', 'show_clinical_summary_explainer_modal', 'show_health_timeline_explainer_modal',
  'show_connected_health_explainer_modal',
]

interface Answer {
  key: string, method?: string, status: number, body?: unknown, delay?: number, times?: number
  /** The platform carries out the request all the same; only its answer is replaced. */
  isDone?: boolean
}
interface Asked { key: string, method: string, path: string, query: Record<string, string>, headers: Record<string, string>, body: Record<string, unknown> }

const LONGEST_BUILD = 300_000
async function build(edition: string) {
  const outDir = `dist-${edition}`
  await promisify(execFile)(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'error'], {
    env: { ...process.env, NODE_ENV: 'production', EDITION: edition, OUT_DIR: outDir },
  })
  return outDir
}

/**
 * The built app with a local platform and browser, for the tests of one file.
 * An `edition` is built first; `letters` is the browser's font size in pixels.
 */
export function useApp(edition?: string, letters = 16) {
  let server: PreviewServer
  let browser: Browser
  let address = ''
  const ask = (door: string, body?: unknown) => fetch(`${address}/local-platform/${door}`, {
    method: body ? 'POST' : 'GET', body: body ? JSON.stringify(body) : undefined,
  })

  beforeAll(async () => {
    const outDir = edition && await build(edition)
    server = await preview({ build: { outDir }, preview: { port: 0, strictPort: false, host: '127.0.0.1' }, logLevel: 'error' })
    address = `http://127.0.0.1:${(server.httpServer.address() as AddressInfo).port}`
    browser = await chromium.launch({ executablePath: findChromium(), args: [`--blink-settings=defaultFontSize=${letters}`] })
  }, edition ? LONGEST_BUILD : undefined)
  beforeEach(async () => {
    await Promise.all(browser.contexts().map((context) => context.close()))
    await ask('reset', {})
  })
  afterAll(async () => {
    await browser?.close()
    await server?.close()
  })

  return {
    get address() { return address },
    platform: {
      answers: (answer: Answer) => ask('answers', answer),
      /** Changes settings that the app reads before sign-in, until the next test. */
      async changeSettings(changes: object) {
        const headers = { accept: 'application/json', portal: 'orvia', 'app-portal': 'orvia' }
        const settings = await fetch(`${address}/v1.1/api/account/anonymous-settings/`, { headers })
        const { data } = await settings.json() as { data: object }
        await ask('answers', { key: 'anonymous_settings', status: 200, body: { data: { ...data, ...changes } } })
      },
      /** Marks introductions as seen. */
      hasMet: (...interactions: string[]) => ask('answers', {
        key: 'memberInteraction', method: 'GET', status: 200, body: { data: interactions.map((interaction) => ({ interaction })) },
      }),
      /** Oldest first. */
      requests: async (key?: string) => (await (await ask('requests')).json() as Asked[]).filter((one) => !key || one.key === key),
    },
    /** Opens a page with nothing stored; `route` is what stands behind the "#". */
    async open(route = '/', viewport = PHONE, options: BrowserContextOptions = {}): Promise<Page> {
      const isMobile = viewport === PHONE
      const page = await (await browser.newContext({ viewport, isMobile, hasTouch: isMobile, ...options })).newPage()
      pressLikePeople(page)
      await page.goto(`${address}/#${route}`)
      return page
    },
  }
}

const DOUBLE_TAP = 500
let last: { at: number, place?: { x: number, y: number } } = { at: 0 }

/** Waits between presses at one place: within half a second, the app takes the second one for a double tap. */
function pressLikePeople(page: Page) {
  const locator = Object.getPrototypeOf(page.locator('html')) as Record<string, unknown> & { isPatient?: boolean }
  if (locator.isPatient) return
  locator.isPatient = true
  /** `undefined` if the target isn't in view yet, or in a dialog, which may still be moving. */
  const placeOf = async (target: Locator) => {
    if (await target.evaluate((element) => !!element.closest('[role="dialog"]'), undefined, { timeout: 20 }).catch(() => true)) return undefined
    const box = await target.boundingBox({ timeout: 20 }).catch(() => null)
    const { height = 0 } = page.viewportSize() ?? {}
    return box && box.y >= 0 && box.y + box.height <= height ? { x: box.x + box.width / 2, y: box.y + box.height / 2 } : undefined
  }
  for (const name of ['click', 'tap', 'check', 'uncheck']) {
    const press = locator[name] as (this: Locator, ...given: unknown[]) => Promise<void>
    locator[name] = async function (this: Locator, ...given: unknown[]) {
      const place = await placeOf(this)
      const isFar = place && last.place && Math.hypot(place.x - last.place.x, place.y - last.place.y) > 60
      if (!isFar) await new Promise((done) => setTimeout(done, Math.max(0, last.at + DOUBLE_TAP - Date.now())))
      await press.apply(this, given)
      last = { at: Date.now(), place }
    }
  }
}

export async function signIn(page: Page, name = 'ada') {
  // On a new device, most editions begin with a welcome page.
  const welcome = page.getByRole('button', { name: 'Continue to log in' })
  const email = page.getByLabel(/^Email/)
  await welcome.or(email).waitFor()
  if (await welcome.isVisible()) await welcome.click()
  await email.fill(`${name}@sample.test`)
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  await page.getByRole('button', { name: 'Log in', exact: true }).click()
}
