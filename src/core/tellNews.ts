const REGION = '[role="status"]'
const DIALOG = '[aria-modal="true"]'
const ALERT = '.alert[role="alert"]'
const UNSAID = `[aria-hidden="true"], [role="alert"], ${REGION}`
/**
 * How long a message stays in the hidden region. If a dialog goes on to its
 * next step within this time, screen readers read the old message again.
 */
const TIME_TO_READ = 3_000
/** Screen readers skip news while they read what a press has changed, so wait this long. */
const PAUSE = 500
/** While somebody types, wait longer, as the next key may take a message away: "1" is too low, "180" isn't. */
const PAUSE_IN_TYPING = 1_000

/**
 * Screen readers don't announce a live region that is added with its text, such as a toast. So a hidden region
 * that is always there repeats these texts. Each dialog has its own, as some readers ignore everything outside it.
 */
export function tellNews() {
  const voices = new WeakMap<Element, ShadowRoot>()
  const told = new WeakMap<Element, string>()
  const changed = new Set<Element>()
  let timer: ReturnType<typeof setTimeout>
  let typed = 0
  voiceOf(document.body)

  new MutationObserver((changes) => {
    for (const { addedNodes, target, type } of changes) {
      // `inert` changes when a dialog or the menu opens or closes.
      if (type === 'attributes') {
        if (changed.size) tellSoon()
        if ((target as Element).closest('[inert]')) partsOf(target as Element, ALERT).forEach((alert) => { calm(alert, wordsOf(alert)) })
      }
      const around = (target instanceof Element ? target : target.parentElement)?.closest(REGION)
      if (around && told.has(around)) add(around)
      for (const node of addedNodes) {
        if (!(node instanceof Element)) continue
        partsOf(node, DIALOG).forEach(voiceOf)
        if (node.closest('[inert]')) partsOf(node, ALERT).forEach((alert) => { calm(alert) })
        partsOf(node, REGION).filter(wordsOf).forEach(add)
      }
    }
  }).observe(document.body, { attributeFilter: ['inert'], characterData: true, childList: true, subtree: true })

  addEventListener('input', () => {
    typed = Date.now()
    if (changed.size) tellSoon()
  }, true)

  /** Turns a covered alert into a status. Otherwise screen readers repeat it when the dialog closes. */
  function calm(alert: Element, heard = '') {
    told.set(alert, heard)
    alert.setAttribute('role', 'status')
    add(alert)
  }

  function add(region: Element) {
    if (!told.has(region)) told.set(region, '')
    region.setAttribute('aria-live', 'off')
    changed.add(region)
    tellSoon()
  }

  function tellSoon() {
    clearTimeout(timer)
    timer = setTimeout(tell, Math.max(PAUSE, typed + PAUSE_IN_TYPING - Date.now()))
  }

  function tell() {
    // A set, as several parts of a page may say the same.
    const news = new Set<string>()
    for (const region of changed) {
      // News behind a dialog waits until that has closed.
      if (region.isConnected && region.closest('[inert]')) continue
      changed.delete(region)
      const text = wordsOf(region)
      // Skip what has the focus: screen readers read that anyway.
      if (!region.isConnected || region.contains(document.activeElement) || text === told.get(region)) continue
      told.set(region, text)
      news.add(text)
    }
    const onTop = [...document.querySelectorAll(DIALOG)].findLast((dialog) => !dialog.closest('[inert]'))
    for (const text of news) {
      const line = document.createElement('div')
      line.textContent = text
      voiceOf(onTop ?? document.body).append(line)
      setTimeout(() => line.remove(), TIME_TO_READ)
    }
  }

  function voiceOf(place: Element) {
    const known = voices.get(place)
    if (known) return known
    const voice = document.createElement('div')
    voice.className = 'sr-only'
    voice.setAttribute('aria-live', 'polite')
    // In a shadow root the browser's search doesn't find the text a second time.
    const words = voice.attachShadow({ mode: 'closed' })
    voices.set(place, words)
    place.append(voice)
    return words
  }
}

const partsOf = (node: Element, kind: string) => [...node.matches(kind) ? [node] : [], ...node.querySelectorAll(kind)]

function wordsOf(region: Element) {
  const copy = region.cloneNode(true) as Element
  for (const part of copy.querySelectorAll(UNSAID)) part.remove()
  for (const line of copy.querySelectorAll('br, dd, dt, h1, h2, p')) line.after(' ')
  return copy.textContent.trim()
}
