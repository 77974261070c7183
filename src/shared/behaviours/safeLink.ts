import type { ObjectDirective } from 'vue'
import { generateUniqueId } from '../commonUtils/text/generateUniqueId'
import { isSafeAddress } from '@/core/native/isSafeAddress'

const NEW_WINDOW = 'noopener noreferrer'

/** Links to a new window get `noopener noreferrer`, and addresses that would run script are removed. */
function secure(link: HTMLAnchorElement) {
  if (link.target === '_blank' && !link.rel.includes(NEW_WINDOW)) link.rel = `${link.rel} ${NEW_WINDOW}`.trim()
  const address = link.getAttribute('href')
  if (address && !isSafeAddress(address)) link.removeAttribute('href')
}

export const safeLink: ObjectDirective<HTMLAnchorElement> = {
  beforeMount: secure,
  updated: secure,
  mounted(link) {
    if (link.id) return
    const text = link.textContent.trim()
    link.id = generateUniqueId(text.length || 6, text)
  },
}
