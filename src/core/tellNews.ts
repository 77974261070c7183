const REGION = '[role="status"]'
const TIME_TO_READ = 10_000

/**
 * Screen readers tell what changes in a region that they know, but not one that comes with its text, such as how many
 * results there are. A voice that is always there says it for them.
 */
export function tellNews() {
  const voice = document.createElement('div')
  voice.className = 'sr-only'
  voice.setAttribute('aria-live', 'polite')
  // Whoever searches the page finds each text once.
  const words = voice.attachShadow({ mode: 'closed' })
  document.body.append(voice)
  const told = new WeakMap<Element, string>()

  new MutationObserver((changes) => {
    for (const { addedNodes, target } of changes) {
      const around = (target instanceof Element ? target : target.parentElement)?.closest(REGION)
      if (around && told.has(around)) tell(around)
      for (const node of addedNodes) {
        if (!(node instanceof Element)) continue
        const regions = [...node.matches(REGION) ? [node] : [], ...node.querySelectorAll(REGION)]
        regions.filter(wordsOf).forEach(tell)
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
      words.append(line)
      setTimeout(() => line.remove(), TIME_TO_READ)
    }, 100)
  }
}

function wordsOf(region: Element) {
  const copy = region.cloneNode(true) as Element
  for (const hidden of copy.querySelectorAll('[aria-hidden="true"]')) hidden.remove()
  return copy.textContent.trim()
}
