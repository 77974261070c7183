import { pathWithWayBack } from '@/core/openPage'
import { shapeLink } from '../../markup/shapeLink'

/** Prepares the links in the platform's texts for views from outside packages, which draw these texts themselves. */
export function modifyDescription(html: string): string {
  if (!html) return html
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const link of body.querySelectorAll('a[href]')) {
    shapeLink(link)
    const address = link.getAttribute('href')
    if (address?.startsWith('#/')) link.setAttribute('href', pathWithWayBack(address.slice(1)))
  }
  return body.innerHTML
}
