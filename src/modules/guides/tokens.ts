/** The style sheet's variables for colours, type, spaces and corners, in its order. */
export function tokens() {
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules])
  const names = rules
    .filter((rule): rule is CSSStyleRule => rule instanceof CSSStyleRule && rule.selectorText.includes(':root'))
    .flatMap(({ style }) => [...style])
  // The set drops names that are declared again and keeps their first position. The $ makes two
  // exclusions exact: --pale is left out, but --pale-blue would stay.
  const own = [...new Set(names)].filter((name) => /^--(?!palette-|pale$|font$)/.test(name))
  const startingWith = (start: string) => own.filter((name) => name.startsWith(start))
  const values = getComputedStyle(document.documentElement)
  // Judged by the computed value, in which references to other variables are already resolved.
  const isColour = (name: string) => CSS.supports('color', values.getPropertyValue(name))
  return {
    colours: own.filter(isColour), type: startingWith('--type-'), spaces: startingWith('--space-'),
    corners: startingWith('--radius'),
  }
}
