import type { ObjectDirective } from 'vue'
import { generateUniqueId } from '../commonUtils/text/generateUniqueId'
import { isSafeAddress } from '@/core/native/isSafeAddress'

const NEW_WINDOW = 'noopener noreferrer'

/** A page in a new window gets no hold on this one, and no link runs script. */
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
