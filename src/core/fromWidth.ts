/** Whether the window is at least so wide. In em, as in the style sheets: where letters are larger, it takes more pixels. */
export const fromWidth = (pixels: number): MediaQueryList => matchMedia(`(min-width: ${pixels / 16}em)`)
