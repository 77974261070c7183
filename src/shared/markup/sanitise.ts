import purify from 'dompurify'
import type { DOMPurify } from 'dompurify'
import { keepSigns } from '@/core/texts/keepSigns'
import type { Markup } from '@/core/texts/markup'
import { HIDDEN, RAISED, struckIn, styled } from '@/core/texts/plainText'
import { lookOf, spellOut, textsIn } from '@/core/texts/spellOut'
import { translate } from '@/core/texts/texts'
import { reportAttack } from '../commonUtils/errors/reportAttack'
import { shapeLink } from './shapeLink'
import { withTables } from './withTables'

const EACH_WORD = /(^|\s)(?=\S)/g
/** Attributes that name places of the same text, and where a name begins in them. */
const REFERENCES: Record<string, RegExp> = {
  'aria-describedby': EACH_WORD, 'aria-labelledby': EACH_WORD, 'headers': EACH_WORD, 'href': /^#(?=[^/])/, 'usemap': /^#/,
}
/** Attributes that are removed, as words could become unreadable: white ones lose the dark ground that a style gave them. */
const LOOKS = ['background', 'bgcolor', 'color', 'face', 'size', 'nowrap', 'width', 'height']

/** Keeps of a style what tells words and lines apart. These values can't cover other content. */
function tameStyle(node: HTMLElement) {
  const { display, fontWeight, listStyleType, whiteSpace } = node.style
  node.removeAttribute('style')
  // Texts may refer to a step by its letter.
  if (/^[a-z-]*(alpha|latin|roman)$/.test(listStyleType)) node.style.listStyleType = listStyleType
  if (display === 'block') node.style.display = display
  // Thin letters are hard to read.
  if (fontWeight && !/^([1-3]00|lighter)$/.test(fontWeight)) node.style.fontWeight = fontWeight
  if (whiteSpace.startsWith('pre')) node.style.whiteSpace = 'pre-wrap'
}

function shape(node: Element, isOwn: boolean) {
  // Foreign styles, and our own classes in foreign markup, could break the look or cover other content.
  if (node.hasAttribute('style')) tameStyle(node as HTMLElement)
  if (!isOwn) {
    node.removeAttribute('class')
    if (!node.matches('img, video')) LOOKS.forEach((name) => node.removeAttribute(name))
    for (const [name, start] of Object.entries(REFERENCES)) {
      const names = node.getAttribute(name)
      if (names) node.setAttribute(name, names.replace(start, '$&user-content-'))
    }
  }
  if (['A', 'AREA'].includes(node.nodeName)) shapeLink(node)
  if (node.nodeName !== 'IMG') return
  node.setAttribute('loading', 'lazy')
  // Without `alt`, screen readers read out the address.
  if (!node.hasAttribute('alt')) node.setAttribute('alt', '')
}

/** For `reportAttack`: the text of what was removed, or else its attributes. */
function textOf(removed: DOMPurify['removed'][number]) {
  if (!('element' in removed)) return removed.attribute?.value
  const { element } = removed
  if (element.nodeType === Node.COMMENT_NODE) return ''
  return element.textContent || (element instanceof Element ? [...element.attributes].map(({ value }) => value).join(' ') : '')
}

/** Form elements are removed: members could take them for the app's own and type into them. */
const FORMS = ['form', 'fieldset', 'input', 'textarea', 'select', 'option', 'optgroup', 'button', 'label', 'dialog']

/** What tags of hospital records are called in HTML, where only tables have captions. */
const NAMES: Record<string, string> = { caption: 'div', footnote: 'div', item: 'li', linkhtml: 'a', list: 'ul', paragraph: 'div' }
const NAMED = /<table\b[^<>]*>\s*<caption\b|(<\/?)(caption|footnote|item|linkhtml|list|paragraph)\b/gi

/** Puts what an element holds into a new one within it. Tables and lists have no words of their own, so their parts get one each. */
function wrap(element: Element, tag: string) {
  if (element.matches('table, thead, tbody, tfoot, tr, ul, ol, dl')) return [...element.children].forEach((part) => wrap(part, tag))
  // The page's own document would load pictures before they are checked.
  const wrapper = element.ownerDocument.createElement(tag)
  wrapper.append(...element.childNodes)
  element.append(wrapper)
}

/** Embedded pages, such as videos, can't show within the text, so they become links. */
function linkInstead(frame: Element) {
  const address = frame.getAttribute('src')!
  const link = frame.ownerDocument.createElement('a')
  link.href = address
  link.style.display = 'block'
  link.textContent = frame.getAttribute('title') || address.replace(/^(https?:)?\/\//, '')
  frame.replaceWith(link)
}

/** Says of empty cells that they are blank. Screen readers skip them, so a dose for the night would sound like one for noon. */
function sayBlanks(table: Element) {
  // A table that holds others only arranges a page.
  if (table.querySelector('table')) return
  for (const cell of table.querySelectorAll('td:not(:last-child)')) {
    if (cell.textContent.trim() || cell.querySelector('img, audio, video')) continue
    const word = cell.ownerDocument.createElement('i')
    word.dataset.unseen = ''
    word.textContent = translate('blank')
    cell.append(word)
  }
}

/** Whether a colour, as browsers spell it, is called red. Brown and orange have more green than blue. */
function isRed(color: string) {
  const [, red = 0, green = 0, blue = 0] = /^rgba?\((\d+), (\d+), (\d+)/.exec(color)?.map(Number) ?? []
  return /^(red|crimson|darkred|firebrick|maroon)$/.test(color) || (red >= 120 && green < 100 && blue < 100 && (green - blue) * 4 <= red - blue)
}

/** Marks red words, as a text may say "Stop the medicines in red". */
function markRed(body: HTMLElement) {
  for (const text of textsIn(body)) {
    if (!text.data.trim() || !isRed(lookOf(text, 'color'))) continue
    const mark = document.createElement('mark')
    mark.dataset.color = 'red'
    text.replaceWith(mark)
    mark.append(text)
  }
}

/** Reads a foreign text. Its styles and most attributes will be removed, so what they mean, such as struck words, is put into tags. */
function read(html: string) {
  const known = keepSigns(/<(?!br\b)\/?[a-z]/i.test(html) ? html : withTables(html))
    .replace(NAMED, (tag, start: string, name?: string) => name ? start + NAMES[name.toLowerCase()] : tag)
  // Browsers drop the tags of cells that come without their table, and join what was in them.
  const parted = /<table\b/i.test(known) ? known : known.replace(/(<\/?)t[dhr]\b/gi, '$1div')
  const { body } = new DOMParser().parseFromString(parted, 'text/html')
  const each = (selector: string, change: (element: Element) => void) => body.querySelectorAll(selector).forEach(change)
  each(`:is(${struckIn(html)}):not(del, s, strike)`, (one) => wrap(one, 's'))
  each(`:is(${RAISED}):not(sup)`, (one) => wrap(one, 'sup'))
  each(styled('vertical-align', 'sub'), (one) => wrap(one, 'sub'))
  each('[stylecode*="bold" i]', (one) => wrap(one, 'b'))
  each(HIDDEN, (one) => one.toggleAttribute('hidden', true))
  spellOut(body, html)
  markRed(body)
  each('[listtype=ordered]', (one) => {
    const list = one.ownerDocument.createElement('ol')
    list.append(...one.childNodes)
    one.replaceWith(list)
  })
  each(':is(iframe, embed)[src*="//"]:not([hidden])', linkInstead)
  each('table', sayBlanks)
  each('audio, video', (one) => one.toggleAttribute('controls', true))
  return body
}

let isOwn = false
purify.addHook('afterSanitizeAttributes', (node) => shape(node, isOwn))

/** A text of the server that can go into a page. */
export function sanitise(html: string | Markup) {
  isOwn = typeof html !== 'string'
  const clean = purify.sanitize(typeof html === 'string' ? read(html) : keepSigns(html.html), {
    // Browsers make each id a global of the same name, so those of foreign texts begin with "user-content-".
    SANITIZE_NAMED_PROPS: !isOwn,
    USE_PROFILES: { html: true }, FORBID_TAGS: ['style', ...FORMS], ADD_ATTR: ['target'],
    ALLOWED_URI_REGEXP: /^(?:(?:https?|ftp|mailto|file|sms|tel|app|blob):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
  })
  reportAttack(purify.removed.map(textOf).filter((text) => !!text) as string[])
  return clean
}
