/** Media query for windows of at least this width. In em, like the style sheets: a larger text size needs a wider window. */
export const fromWidth = (pixels: number): MediaQueryList => matchMedia(`(min-width: ${pixels / 16}em)`)
