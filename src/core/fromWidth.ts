/** Media query for windows of at least this width. It is in em, like the style sheets, so that larger text counts. */
export const fromWidth = (pixels: number): MediaQueryList => matchMedia(`(min-width: ${pixels / 16}em)`)
