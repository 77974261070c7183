import { markup } from '@/core/texts/markup'

/** An address without a scheme would open a page of the app. */
export const linkOutside = (address: string, text = address) =>
  markup`<a href="${/^([a-z]+:|\/)/i.test(address) ? address : `https://${address}`}">${text}</a>`
