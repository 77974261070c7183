/** Fills in what Chrome before 102 and Firefox before 112 lack. */
export function helpOldBrowsers() {
  // The app clones nothing but JSON, so this is enough.
  window.structuredClone ??= <Value>(value: Value) => JSON.parse(JSON.stringify(value)) as Value

  if ('inert' in HTMLElement.prototype) return
  // Vue would write `:inert="false"` as an attribute, which stands for true. `look.css` keeps presses away from inert parts.
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    get(this: HTMLElement) { return this.hasAttribute('inert') },
    set(this: HTMLElement, isInert: boolean) { this.toggleAttribute('inert', isInert) },
  })
}
