import type { Address } from '../commonUtils/text/getFullAddress'
import { toTitleCase } from '../filters/toTitleCase'

/** Lines below a place in a choice field, to tell places of one name apart. */
export function placeLines({ address_line_1, address_line_2, city, store_number }: Address & { store_number?: string | null }): string[] {
  const line = [store_number, address_line_1, address_line_2, city].map(toTitleCase).filter(Boolean).join(', ')
  return line ? [line] : []
}
