import { keepSigns } from './keepSigns'

/** The words of a server's text that may hold markup. Nothing in it is loaded or run. */
export const plainText = (html = '') => new DOMParser().parseFromString(keepSigns(html), 'text/html').body.textContent.trim()
