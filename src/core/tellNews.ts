const REGION = '[role="status"]'
const DIALOG = '[aria-modal="true"]'
const TIME_TO_READ = 10_000

/**
 * Screen readers tell what changes in a region that they know, but not one that comes with its text, such as how many
 * results there are or a toast. A voice that is there before says it for them. Each dialog has its own, as some readers
 * leave out all that lies around it.
 */
export function tellNews() {
  const voices = new WeakMap<Element, ShadowRoot>()
  const told = new WeakMap<Element, string>()
  voiceOf(document.body)

  new MutationObserver((changes) => {
    for (const { addedNodes, target } of changes) {
      const around = (target instanceof Element ? target : target.parentElement)?.closest(REGION)
      if (around && told.has(around)) tell(around)
      for (const node of addedNodes) {
        if (!(node instanceof Element)) continue
        partsOf(node, DIALOG).forEach(voiceOf)
        partsOf(node, REGION).filter(wordsOf).forEach(tell)
      }
    }
  }).observe(document.body, { characterData: true, childList: true, subtree: true })

  function tell(region: Element) {
    if (!told.has(region)) told.set(region, '')
    region.setAttribute('aria-live', 'off')
    setTimeout(() => {
      const text = wordsOf(region)
      // What has the focus is read anyway.
      if (!region.isConnected || region.closest('[inert]') || region.contains(document.activeElement) || text === told.get(region)) return
      told.set(region, text)
      const line = document.createElement('span')
      line.textContent = text
      // A dialog may have opened or closed since.
      const onTop = [...document.querySelectorAll(DIALOG)].findLast((dialog) => !dialog.closest('[inert]'))
      voiceOf(onTop ?? document.body).append(line)
      setTimeout(() => line.remove(), TIME_TO_READ)
    }, 100)
  }

  function voiceOf(place: Element) {
    const known = voices.get(place)
    if (known) return known
    const voice = document.createElement('div')
    voice.className = 'sr-only'
    voice.setAttribute('aria-live', 'polite')
    // Whoever searches the page finds each text once.
    const words = voice.attachShadow({ mode: 'closed' })
    voices.set(place, words)
    place.append(voice)
    return words
  }
}

const partsOf = (node: Element, kind: string) => [...node.matches(kind) ? [node] : [], ...node.querySelectorAll(kind)]

function wordsOf(region: Element) {
  const copy = region.cloneNode(true) as Element
  for (const hidden of copy.querySelectorAll('[aria-hidden="true"]')) hidden.remove()
  for (const line of copy.querySelectorAll('br, h2, p')) line.after(' ')
  return copy.textContent.trim()
}
