import type { DOMPurify } from 'dompurify'
import { shallowRef } from 'vue'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { keepSigns } from '@/core/texts/keepSigns'
import type { Markup } from '@/core/texts/markup'
import { generateUniqueId } from '../commonUtils/text/generateUniqueId'
import { reportAttack } from '../commonUtils/errors/reportAttack'

const SCHEME = /^\s*([a-z][a-z0-9+.-]*):/i
const IN_PLACE = ['ftp', 'mailto', 'file', 'sms', 'tel']

/** Links to a place of the text stay in it, paths open in the app, mail and phone links in place, all others in a new window. */
export function shapeLink(link: Element) {
  const address = link.getAttribute('href')
  if (address) {
    const scheme = SCHEME.exec(address)?.[1]?.toLowerCase()
    if (!isSafeAddress(address)) link.removeAttribute('href')
    else if (/^#[^/]+$/.test(address)) link.setAttribute('data-action', 'place')
    else if (!scheme) {
      link.setAttribute('href', `#/${address.replace(/^\/?#?\/?/, '')}`)
      link.setAttribute('data-action', 'path')
      link.removeAttribute('target')
    } else if (IN_PLACE.includes(scheme)) link.setAttribute('target', '_self')
    else {
      link.setAttribute('target', '_blank')
      link.setAttribute('rel', 'noopener noreferrer')
    }
  }
  const text = link.textContent.trim()
  link.id ||= generateUniqueId(text.length || 6, text)
}

function shape(node: Element, isOwn: boolean) {
  // Foreign styles, and our own classes in foreign markup, could break the look or cover other content.
  node.removeAttribute('style')
  if (!isOwn) node.removeAttribute('class')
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

function sanitiserOf(purify: DOMPurify) {
  let isOwn = false
  purify.addHook('afterSanitizeAttributes', (node) => shape(node, isOwn))
  return (html: string | Markup) => {
    isOwn = typeof html !== 'string'
    const clean = purify.sanitize(keepSigns(String(html)), {
      USE_PROFILES: { html: true }, FORBID_TAGS: ['style', ...FORMS], ADD_ATTR: ['target'],
      ALLOWED_URI_REGEXP: /^(?:(?:https?|ftp|mailto|file|sms|tel|app|blob):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
    })
    reportAttack(purify.removed.map(textOf).filter((text) => !!text) as string[])
    return clean
  }
}

const sanitise = shallowRef<(html: string | Markup) => string>()
let loading: Promise<void> | undefined

/** The sanitiser, once it has arrived. */
export function useSanitiser() {
  loading ??= import('dompurify').then(
    ({ default: purify }) => { sanitise.value = sanitiserOf(purify) },
    () => { loading = undefined },
  )
  return sanitise
}
