import { shownDay } from '@/core/texts/days'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { plainStrength } from './plainStrength'

export interface SummaryMedicine {
  pharmaceutical?: {
    name?: string, strength?: string | number | null, strength_measure?: string | null, pill_image?: string | null
    has_generic_available?: boolean
  } | null
  rx_id?: string | number | null
  instructions_for_use?: string | null
  prescribed_date?: string | null
  prescription_fill?: { date?: string | null, refills_remaining?: number | string | null } | null
  pill_image?: string | null
  physician?: { pill_image?: string | null } | null
}

/** A date that can't be read shows as it came. */
const shown = (date?: string | null) => shownDay(date) ?? date

/** The member's own picture comes first. */
export const pictureOf = (medicine: SummaryMedicine) =>
  [medicine, medicine.pharmaceutical, medicine.physician].find((source) => source?.pill_image)?.pill_image

export const medicineStrength = ({ pharmaceutical }: SummaryMedicine) => pharmaceutical?.strength
  ? [plainStrength(pharmaceutical.strength), pharmaceutical.strength_measure].filter(Boolean).join('\u00a0') : ''

/** Facts about a medicine, with untranslated labels. `use` says how to take it, unless that shows elsewhere. */
export const medicineFacts = ({ prescribed_date, prescription_fill: fill, rx_id }: SummaryMedicine, use: [string, unknown][] = []) => {
  const all: [string, unknown][] = [
    ['RX#', rx_id],
    ...use,
    ['Prescription Date:', shown(prescribed_date)],
    ['Last Refilled:', shown(fill?.date) || translate('N/A')],
    ['Refills Remaining:', numberOf(fill?.refills_remaining)],
  ]
  return all.filter(([, value]) => value)
}
