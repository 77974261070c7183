import { keepSigns } from './keepSigns'

/** They set words apart without a blank between them. */
const BREAKS = /<(?:br|\/(?:p|div|li|h[1-6]|t[dh]))\b/gi

/** The words of a server's text that may hold markup. Nothing in it is loaded or run. */
export const plainText = (html = '') =>
  new DOMParser().parseFromString(keepSigns(html).replace(BREAKS, ' $&'), 'text/html').body.textContent.trim()
