import { markup } from '@/core/texts/markup'

/** A link to another site. Without a scheme the address would open a page of the app, so it gets "https://". */
export const linkOutside = (address: string, text = address) =>
  markup`<a href="${/^([a-z]+:|\/)/i.test(address) ? address : `https://${address}`}">${text}</a>`
