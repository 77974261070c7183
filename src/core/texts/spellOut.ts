/** Fonts that show signs in place of letters: the letters, and their signs in the same order. */
const SIGNS: Record<string, [letters: string, signs: string]> = {
  symbol: ['mabgdwDWS£³¹»´®¯\xAD·', 'µαβγδωΔΩΣ≤≥≠≈×→↓↑•'],
  wingdings: ['þ¨ýxüûoqà§Øvnlu ', '☑☐☒☒✓✗☐☐→▪➢❖■●◆ '],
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
    const font = SIGN_FONT.exec(lookOf(text, 'fontFamily'))?.[1]?.toLowerCase()
    // Where a device lacks the font, whole words may have been typed in it.
    if (!font || /[a-z]{2}/i.test(text.data)) continue
    const [letters, signs] = SIGNS[font]!
    text.data = text.data.replace(/./g, (letter) => {
      // Some editors write the letters of these fonts 0xF000 places higher.
      const plain = letter.replace(/[\uF020-\uF0FF]/, (high) => String.fromCharCode(high.charCodeAt(0) - 0xF000))
      // "Symbol" has the usual digits. In "Wingdings" they are pictures, so what isn't known stays as it came.
      return signs[letters.indexOf(plain)] ?? (font === 'symbol' ? plain : letter)
    })
  }
}
