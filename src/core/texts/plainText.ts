import { keepSigns } from './keepSigns'
import { spellOut } from './spellOut'

/** Selects elements by their own style. */
export const styled = (name: string, value: string) => `[style*="${name}:${value}" i], [style*="${name}: ${value}" i]`
export const HIDDEN = `[hidden], ${styled('display', 'none')}`
export const RAISED = `sup, ${styled('vertical-align', 'super')}`
/** Classes that strike words, as in "span.s1 { text-decoration: line-through }". */
const STRIKING = /\.[a-z][\w-]*(?=\s*\{[^{}]*line-through)/gi
/** Selects struck words, which no longer hold. Many editors strike them by styles alone. */
export const struckIn = (html: string) => ['del, s, strike, [revised=delete], [style*=line-through]', ...html.match(STRIKING) ?? []].join()

/** Elements that separate words without a blank, some of them from hospital records. */
export const BLOCKS = [
  'br', 'hr', 'p', 'div', 'pre', 'blockquote', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'li', 'dl', 'dt', 'dd',
  'table', 'caption', 'tr', 'td', 'th', 'center', 'section', 'article', 'address', 'summary', 'figure', 'figcaption',
  'paragraph', 'list', 'item', 'footnote',
]
const DIGITS = '⁰¹²³⁴⁵⁶⁷⁸⁹'

/** A server's text without its markup. Nothing in it is loaded or run. */
export function plainText(html = '') {
  // Browsers drop the tags of cells that come without their table, so a blank parts what was in them.
  const parted = keepSigns(html).replace(/<\/(?:caption|t[dh])\b/gi, ' $&')
  const { body } = new DOMParser().parseFromString(parted, 'text/html')
  const each = (selector: string, change: (element: Element) => void) => body.querySelectorAll(selector).forEach(change)
  each(`script, style, ${HIDDEN}, ${struckIn(html)}`, (one) => one.remove())
  spellOut(body, html)
  // Raised digits stay so: "10<sup>9</sup>" isn't 109.
  each(RAISED, (one) => { one.textContent = one.textContent.replace(/\d/g, (digit) => DIGITS[Number(digit)]!) })
  const blocks = `${BLOCKS}, ${styled('display', 'block')}`
  // In a text with BLOCKS, line breaks of the source count as blanks, as in HTML. Any other text keeps them.
  const hasBlocks = !!body.querySelector(blocks)
  each(blocks, (one) => {
    one.before(' ')
    one.append(' ')
  })
  const words = body.textContent.trim()
  return hasBlocks ? words.replace(/[ \r\n]+/g, ' ') : words
}
