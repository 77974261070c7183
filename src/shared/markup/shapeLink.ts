import { configConstant, webPortal } from '@/core/environment'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { generateUniqueId } from '../commonUtils/text/generateUniqueId'

const SCHEME = /^\s*([a-z][a-z0-9+.-]*):/i
const IN_PLACE = ['ftp', 'mailto', 'file', 'sms', 'tel']
/** Addresses as editors type them, and what they leave out. */
const SHORT: [RegExp, string][] = [
  [/^\/\//, 'https:'], [/^[^/?#@]+@/, 'mailto:'], [/^\+?[\d\s().-]{7,}$/, 'tel:'], [/^([a-z\d-]+\.)+[a-z]{2,}(?=[/?#]|$)/i, 'https://'],
]

function wholeAddress(typed: string) {
  const missing = !SCHEME.test(typed) && SHORT.find(([form]) => form.test(typed))?.[1]
  const address = (missing || '') + typed
  // The phone app opens its own pages itself: in the browser nobody is signed in.
  return configConstant.IS_MOBILE && address.startsWith(`${webPortal}/#/`) ? address.slice(webPortal.length) : address
}

/** Links to a place of the text stay in it, paths open in the app, mail and phone links in place, all others in a new window. */
export function shapeLink(link: Element) {
  const address = wholeAddress(link.getAttribute('href')?.trim() ?? '')
  if (/^#?$/.test(address)) {
    // Links with an action of their own need no address.
    if (!link.hasAttribute('data-action')) link.removeAttribute('href')
  } else {
    link.setAttribute('href', address)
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
