import { keepSigns } from './keepSigns'

/** Tags that separate words without a blank. */
const BREAKS = /<(?:br|\/(?:p|div|li|h[1-6]|t[dh]))\b/gi

/** A server's text without its markup. Nothing in it is loaded or run. */
export function plainText(html = '') {
  const text = keepSigns(html)
  const parted = text.replace(BREAKS, ' $&')
  const words = new DOMParser().parseFromString(parted, 'text/html').body.textContent.trim()
  // In a text with BREAKS, line breaks of the source count as blanks, as in HTML. Any other text keeps them.
  return parted === text ? words : words.replace(/[ \r\n]+/g, ' ')
}
