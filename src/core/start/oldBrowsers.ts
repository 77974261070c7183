/** Fills in what Chrome before 102 and Firefox before 112 lack. */
export function helpOldBrowsers() {
  // All that the app clones is JSON.
  window.structuredClone ??= <Value>(value: Value) => JSON.parse(JSON.stringify(value)) as Value

  const { prototype } = HTMLElement
  if (Object.hasOwn(prototype, 'inert')) return
  // Without the property, `:inert="false"` would be an attribute, too. A style keeps presses away.
  Object.defineProperty(prototype, 'inert', {
    get(this: HTMLElement) { return this.hasAttribute('inert') },
    set(this: HTMLElement, isInert: boolean) { this.toggleAttribute('inert', isInert) },
  })
}
