import { keepSigns } from './keepSigns'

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

/** Fonts that show signs in place of letters: the letters, and their signs in the same order. */
const SIGNS: Record<string, [letters: string, signs: string]> = {
  symbol: ['mabgdwDWS£³¹»´®¯\xAD·', 'µαβγδωΔΩΣ≤≥≠≈×→↓↑•'],
  wingdings: ['þ¨ýxüûoqà§', '☑☐☒☒✓✗☐☐→▪'],
}
const SIGN_FONT = /^\W*(symbol|wingdings)\W*(?:,|$)/i
/** Finds classes with their looks, as in "span.s1 { color: #c00 }". */
const CLASS = /\.([a-z][\w-]*)\s*\{([^{}]*)\}/gi
/** Fields of a form that hold an answer. */
const ANSWERS = 'select, textarea, input:not([type=hidden], [type=password], [type=submit], [type=image], [type=reset], [type=button])'

function answerIn(field: HTMLInputElement | HTMLSelectElement) {
  if ('options' in field) {
    const chosen = field.querySelectorAll<HTMLOptionElement>('[selected]')
    return Array.from(chosen.length ? chosen : field.options, ({ text }) => text).join(', ')
  }
  if (!['checkbox', 'radio'].includes(field.type)) return field.defaultValue
  return field.defaultChecked ? '☑' : '☐'
}

/** The font or colour of a text, by the nearest element that names one. */
export function lookOf(text: Text, name: 'color' | 'fontFamily') {
  // In a form, a field named "parentElement" takes the place of that property, but doesn't mislead a walker.
  const around = document.createTreeWalker(text.ownerDocument, NodeFilter.SHOW_ELEMENT)
  around.currentNode = text
  while (around.parentNode()) {
    const look = (around.currentNode as Partial<HTMLElement>).style?.[name]
    if (look && look !== 'inherit') return look
  }
  return ''
}

export function textsIn(body: HTMLElement) {
  const texts: Text[] = [], walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  return texts
}

/** Gives elements the colours and fonts that their classes and old tags name. */
function takeLooks(body: HTMLElement, html: string) {
  body.querySelectorAll('font').forEach(({ color, face, style }) => {
    style.color ||= color
    style.fontFamily ||= face
  })
  const { style: looks } = body.ownerDocument.createElement('i')
  for (const [, name, css] of html.matchAll(CLASS)) {
    looks.cssText = css!
    const { color, fontFamily } = looks
    if (color || fontFamily) body.querySelectorAll<HTMLElement>(`.${name}`).forEach(({ style }) => {
      style.color ||= color
      style.fontFamily ||= fontFamily
    })
  }
}

/** Writes out what only fonts and forms show: "m" in the font "Symbol" is "µ", and a dose in mg would be a thousand times as much. */
export function spellOut(body: HTMLElement, html: string) {
  body.querySelectorAll<HTMLInputElement | HTMLSelectElement>(ANSWERS).forEach((field) => {
    if (!field.hidden) field.before(` ${answerIn(field)} `)
    for (const part of [...field.querySelectorAll('option'), field]) {
      if (!part.firstElementChild) part.textContent = ''
      // The sanitiser reports what it removes. Attacks are left to it, but answers are nobody's business.
      if (!part.getAttributeNames().some((name) => name.startsWith('on'))) part.replaceWith(...part.childNodes)
    }
  })
  takeLooks(body, html)
  for (const text of textsIn(body)) {
    const font = SIGN_FONT.exec(lookOf(text, 'fontFamily'))?.[1]
    // Where a device lacks the font, whole words may have been typed in it.
    if (!font || /[a-z]{2}/i.test(text.data)) continue
    const [letters, signs] = SIGNS[font.toLowerCase()]!
    // Some editors write the letters of these fonts 0xF000 places higher.
    text.data = text.data.replace(/[\uF020-\uF0FF]/g, (letter) => String.fromCharCode(letter.charCodeAt(0) - 0xF000))
      .replace(/./g, (letter) => signs[letters.indexOf(letter)] ?? letter)
  }
}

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
