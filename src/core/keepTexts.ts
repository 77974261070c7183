interface Translation { font: Element, text: Text, original: string }

/**
 * Browsers translate a page by replacing text nodes with `<font>` elements, but Vue keeps writing
 * into the removed nodes. So put each removed node back, emptied, after its translation. When Vue
 * writes into it, it replaces the old translation, and the browser translates the new text.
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
    // Ignore the changes made above.
    observer.takeRecords()
  })
  observer.observe(document.body, kinds)

  /** When Vue moves or removes a text node, its translation follows. A text that Vue writes replaces the translation. */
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
