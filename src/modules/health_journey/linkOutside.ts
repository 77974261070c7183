import { markup } from '@/core/texts/markup'

/** Without its scheme an address would be one of the app's own pages. */
export const linkOutside = (address: string, text = address) =>
  markup`<a href="${/^([a-z]+:|\/)/i.test(address) ? address : `https://${address}`}">${text}</a>`
