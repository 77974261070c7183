interface Translation { font: Element, text: Text, original: string }

/**
 * A browser that translates the page puts a <font> element in the place of each text, and Vue would go on writing into texts
 * that are gone. Here they stay behind their translations, empty. One that changes takes its place back, to be translated anew.
 */
export function keepTexts() {
  const translations = new WeakMap<Node, Translation>()
  const isNew = (node: Node | null): node is Element => node?.nodeName === 'FONT' && node.isConnected && !translations.has(node)
  const kinds = { childList: true, subtree: true }
  let isTranslated = false

  const observer = new MutationObserver((changes) => {
    if (!isTranslated) {
      if (!changes.some(({ addedNodes }) => addedNodes[0]?.nodeName === 'FONT')) return
      isTranslated = true
      observer.observe(document.body, { ...kinds, characterData: true })
    }
    for (const { addedNodes, nextSibling, previousSibling, removedNodes, target, type } of changes) {
      for (const node of [target, previousSibling, ...removedNodes, ...addedNodes]) settle(node, type === 'characterData')
      for (const text of removedNodes) {
        const font = [...addedNodes, previousSibling, nextSibling].find(isNew)
        if (!font || !(text instanceof Text) || text.isConnected || target.nodeName === 'FONT') continue
        const translation = { font, text, original: text.data }
        translations.set(font, translation).set(text, translation)
        text.data = ''
        font.after(text)
      }
    }
    // These were its own.
    observer.takeRecords()
  })
  observer.observe(document.body, kinds)

  /** Whatever becomes of a text becomes of its translation, and the other way round. */
  function settle(node: Node | null, isWritten: boolean) {
    const found = node && translations.get(node)
    if (!found) return
    const { font, original, text } = found
    const areThere = font.isConnected && text.isConnected
    if (areThere && text.previousSibling !== font) text.before(font)
    if (areThere && !isWritten) return
    translations.delete(font)
    translations.delete(text)
    if (!isWritten) text.data = original
    if (text.isConnected) font.replaceWith(text)
    else font.remove()
  }
}
