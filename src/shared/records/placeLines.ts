import type { Address } from '../commonUtils/text/getFullAddress'
import { toTitleCase } from '../filters/toTitleCase'

/** What tells places of one name apart, below it in a choice field. */
export function placeLines({ address_line_1, address_line_2, city, store_number }: Address & { store_number?: string | null }): string[] {
  const line = [store_number, address_line_1, address_line_2, city].map(toTitleCase).filter(Boolean).join(', ')
  return line ? [line] : []
}
