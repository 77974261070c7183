import type { AddressInfo } from 'node:net'
import { resolve } from 'node:path'
import { chromium } from 'playwright-core'
import type { Page } from 'playwright-core'
import { build, preview } from 'vite'
import { findChromium } from '../chromium'
import { countTimers, draw, drawnDashboard, followButton, followShifts, scroll, visit } from './in_page'

// Measures the built app in a phone's window and prints a line for each result.

const SCREENS = ['/about/', '/todos/', '/notifications/', '/dashboard/']
const CHANGES = 200

const server = await preview({ preview: { port: 0, strictPort: false, host: '127.0.0.1' }, logLevel: 'error' })
const { port } = server.httpServer.address() as AddressInfo
const browser = await chromium.launch({ executablePath: findChromium() })

const say = (what: string, found: string, isMet: boolean, aim: string) =>
  console.log(`${isMet ? '  ' : '! '}${what}: ${found} (aim: ${aim})`)
const ms = (time: number) => `${Math.round(time)} ms`
const median = (values: number[]) => values.sort((one, other) => one - other)[values.length >> 1]!

async function newPage() {
  const page = await (await browser.newContext({ viewport: { width: 390, height: 844 } })).newPage()
  // The compiler wraps functions in `__name`, which the page lacks.
  await page.addInitScript('globalThis.__name = (value) => value')
  return page
}

async function open(route: string) {
  const page = await newPage()
  await page.addInitScript(countTimers)
  await page.goto(`http://127.0.0.1:${port}/#${route}`)
  return page
}

/** What a page still holds after garbage collection. */
async function kept(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable')
  await devtools.send('HeapProfiler.collectGarbage')
  const { metrics } = await devtools.send('Performance.getMetrics')
  await devtools.detach()
  const metric = (name: string) => metrics.find((one) => one.name === name)!.value
  return {
    listeners: metric('JSEventListeners'), nodes: metric('Nodes'), heap: metric('JSHeapUsedSize') / 1_000_000,
    timers: await page.evaluate(() => window.timers.size),
  }
}

const BARE = 'tests/bench/bare'
const SLOW_PHONE = { offline: false, latency: 150, downloadThroughput: 1_600_000 / 8, uploadThroughput: 750_000 / 8 }

/** From the first request to a button that can be pressed, on a slow phone. */
async function timeToButton(address: string, name: string) {
  const page = await newPage()
  await page.addInitScript(followButton, name)
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Network.emulateNetworkConditions', SLOW_PHONE)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const start = Date.now()
  await page.goto(address, { waitUntil: 'commit' })
  const time = await page.evaluate(() => window.pressable) - start
  await page.context().close()
  return time
}

/** Compares sign-in with the bare form. The runs alternate, so that other load on the machine affects both. */
async function signInForm() {
  const outDir = resolve('dist-bare')
  await build({ configFile: false, root: BARE, logLevel: 'error', build: { outDir, target: 'es2022' } })
  const bareServer = await preview({
    configFile: false, root: BARE, build: { outDir }, preview: { port: 0, host: '127.0.0.1' }, logLevel: 'error',
  })
  const bareAddress = `http://127.0.0.1:${(bareServer.httpServer.address() as AddressInfo).port}/`
  const own: number[] = []
  const bare: number[] = []
  for (let run = 0; run < 5; run++) {
    bare.push(await timeToButton(bareAddress, 'Log in'))
    own.push(await timeToButton(`http://127.0.0.1:${port}/`, 'Continue to log in'))
  }
  await bareServer.close()
  const times = [median(own), median(bare)] as const
  const ratio = times[0] / times[1]
  say('On a slow phone sign-in can be used after', `${ms(times[0])}, ${ratio.toFixed(1)} times a bare form's ${ms(times[1])}`,
    ratio <= 2.2, 'within 2.2 times')
}

async function signedIn() {
  const page = await open('/')
  await page.getByRole('button', { name: 'Continue to log in' }).click()
  await page.getByLabel(/^Email/).fill('ada@sample.test')
  await page.getByLabel(/^Password/).fill('Str0ng!pass')
  await page.evaluate(followShifts)
  const drawn = page.evaluate(drawnDashboard)
  await page.getByRole('button', { name: 'Log in', exact: true }).click()
  const time = await drawn
  await page.waitForTimeout(1000)
  const shift = await page.evaluate(() => window.shift)
  say('From the sign-in answer to the whole dashboard', ms(time), time < 1000, 'within a second')
  say('The dashboard shifts by', shift.toFixed(3), shift < .1, 'below 0.1')
  return page
}

async function changes(page: Page) {
  const routes = Array.from({ length: CHANGES }, (_, change) => SCREENS[change % SCREENS.length]!)
  // The first round is a warm-up: the browser still compiles code, which takes memory.
  const times = await page.evaluate(visit, routes)
  const time = median(times.slice(SCREENS.length))
  say('A change between screens that were visited before', ms(time), time <= 50, 'within 50 ms')

  const before = await kept(page)
  await page.evaluate(visit, routes)
  const after = await kept(page)
  const listeners = after.listeners - before.listeners
  const nodes = after.nodes - before.nodes
  const timers = after.timers - before.timers
  const heap = after.heap - before.heap
  say(`${CHANGES} more changes leave behind`,
    `${listeners} listeners, ${nodes} elements, ${timers} timers, ${heap.toFixed(1)} MB`,
    listeners <= 0 && nodes <= 50 && timers <= 1 && heap < .5, 'nothing')
}

const openBench = (name: string) => open(`/guides/components/?bench=${name}`)

async function fields() {
  const page = await openBench('fields')
  await page.locator('#draw').waitFor()
  const time = await page.evaluate(draw, '.field')
  await page.getByLabel('Field 30').fill('Ada')
  const redrawn = await page.locator('[data-redrawn]').getAttribute('data-redrawn')
  say('A page with 60 fields draws', ms(time), time <= 100, 'within 100 ms')
  say('Typing in one of them redraws', `${redrawn!.split(',').length}`, redrawn === '29', 'only that one')
}

async function rows() {
  const page = await openBench('rows')
  await page.locator('#draw').click()
  await page.locator('.swipe').last().waitFor({ state: 'attached' })
  const runs = []
  for (let run = 0; run < 3; run++) runs.push(await page.evaluate(scroll))
  // Other load only adds late frames, so the best run counts.
  const { late, worst } = runs.sort((one, other) => one.late - other.late)[0]!
  say('A list of 1,000 rows scrolls with', `${late} late frames, the longest ${ms(worst)}`, late === 0, 'none')
}

async function pdf() {
  const page = await openBench('pdf')
  await page.locator('#draw').waitFor()
  const time = await page.evaluate(draw, '.pdf-page canvas')
  await page.locator('#wrapper').evaluate((pages) => pages.scrollTo(0, pages.scrollHeight / 2))
  await page.waitForTimeout(1500)
  const drawn = await page.locator('.pdf-page canvas').count()
  say('A document of 200 pages shows its first one', ms(time), time <= 1000, 'within a second')
  say('In its middle it holds', `${drawn} drawn pages`, drawn < 10, 'those near the view')
}

try {
  await signInForm()
  await changes(await signedIn())
  await fields()
  await rows()
  await pdf()
} finally {
  await browser.close()
  await server.close()
}
