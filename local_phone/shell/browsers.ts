/*
 * Stands in for the shell's browsers and printer with iframes inside the app's page. Addresses
 * open in a dialog over the app, except that the target `_system` gets a real tab. Printing asks
 * first, then loads the HTML into a hidden frame.
 */
import type { InAppBrowser, NativeShell } from '../../src/core/native/bridge'
import { ask, element, show } from './screen'

// The app replaces `window.open`, so keep the browser's own.
const openTab = window.open.bind(window)

type EventName = Parameters<InAppBrowser['addEventListener']>[0]
type Listener = Parameters<InAppBrowser['addEventListener']>[1]

/** An in-app browser. Of pages from other origins it only learns that they have loaded. */
function openOverApp(address: string, options = ''): InAppBrowser {
  const listeners = new Map<EventName, Set<Listener>>()
  // Goes through a copy, so listeners may add or remove themselves while being told.
  const tell = (name: EventName) => { for (const listener of [...listeners.get(name) ?? []]) listener({ url }) }
  let url = address

  // about:blank would inherit the app's CSP, which blocks scripts from outside.
  const frame = element('iframe', { src: address || '/blank.html' })
  // Watches from before the frame is shown, so `executeScript` can wait for the first load however
  // early it is called.
  const hasLoaded = new Promise((resolve) => { frame.addEventListener('load', resolve, { once: true }) })
  const where = element('span', {}, address)
  const view = element('dialog', { className: 'full' },
    element('header', {}, element('button', { onclick: () => view.close() }, 'Done'), where), frame)
  view.addEventListener('close', () => tell('exit'))
  frame.addEventListener('load', () => {
    // Undefined for another origin: title and `url` then keep their last values, and only
    // `loadstop` is told.
    const now = addressOf(frame)
    if (now && now !== url) {
      where.textContent = url = now
      tell('loadstart')
    }
    tell('loadstop')
  })

  show(view)
  if (options.includes('hidden=yes')) view.style.display = 'none'
  // Waits a turn so that the caller can add its listeners to the returned browser first.
  setTimeout(() => tell('loadstart'))
  return {
    addEventListener: (name, listener) => { listeners.set(name, (listeners.get(name) ?? new Set()).add(listener)) },
    removeEventListener: (name, listener) => { listeners.get(name)?.delete(listener) },
    async executeScript({ code }) {
      await hasLoaded
      // Runs in the frame's own global scope, and rejects if the page is of another origin.
      return (frame.contentWindow as unknown as typeof globalThis).eval(code) as unknown
    },
    show: () => { view.style.display = '' },
    close: () => view.close(),
  }
}

function addressOf(frame: HTMLIFrameElement) {
  try { return frame.contentWindow!.location.href } catch { return undefined }
}

/**
 * Returned for system tabs, which the app can't control, so callers needn't check for a missing
 * browser.
 */
const NO_VIEW: InAppBrowser = {
  addEventListener() {}, removeEventListener() {}, executeScript: async () => undefined, show() {}, close() {},
}

export const browsers: Pick<NativeShell, 'inAppBrowser' | 'printer' | 'safariView'> = {
  inAppBrowser: {
    open(address, target, options) {
      if (target !== '_system') return openOverApp(address, options)
      openTab(address)
      return NO_VIEW
    },
  },
  safariView: { isAvailable: async () => true, show: async ({ url }) => { openOverApp(url) } },
  printer: {
    async print(html, { name = 'Orvia' } = {}) {
      if (await ask('Print', name, 'Print', 'Cancel') === 'Cancel') return
      // The sandbox lets this page call the frame's `print` and lets the dialog open, but runs no
      // scripts from the HTML.
      const page = element('iframe', { srcdoc: html, hidden: true })
      page.setAttribute('sandbox', 'allow-same-origin allow-modals')
      page.addEventListener('load', () => {
        page.contentWindow!.print()
        page.remove()
      })
      document.documentElement.append(page)
    },
  },
}
