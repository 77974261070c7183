import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import type { Choice } from '@/shared/records/choice'
import type { ClaimListQuery } from '../claimsFinancialsService'

/** `null` in an emptied field. */
type Amount = number | null

/** In `familyMember`, people without an account have a negative id. */
export interface ClaimFilter {
  claimType: Choice[]
  familyMember: Choice[]
  startDate?: Moment
  endDate?: Moment
  minAmount: Amount
  maxAmount: Amount
  minYouPaid: Amount
  maxYouPaid: Amount
  minInsurancePaid: Amount
  maxInsurancePaid: Amount
}
type AmountField = Exclude<keyof ClaimFilter, 'claimType' | 'familyMember' | 'startDate' | 'endDate'>

const NO_LIMIT = 1_000_000
export const AMOUNTS = [
  {
    title: 'Amount', min: 'minAmount', max: 'maxAmount', wrongOrder: 'Minimum amount cannot be greater than maximum amount',
    negative: ['Amount cannot be negative', 'Amount cannot be negative'],
  },
  {
    title: 'You Paid', min: 'minYouPaid', max: 'maxYouPaid',
    wrongOrder: 'Minimum amount paid by you cannot be greater than maximum amount paid by you',
    negative: ['Amount paid by you cannot be negative', 'Amount paid by you cannot be negative'],
  },
  {
    title: 'Ins. Paid', min: 'minInsurancePaid', max: 'maxInsurancePaid',
    wrongOrder: 'Minimum amount paid by ins. cannot be greater than maximum amount paid by ins.',
    negative: ['Minimum insurance paid cannot be negative', 'Maximum insurance paid cannot be negative'],
  },
] as const

export const noAmounts = (): Pick<ClaimFilter, AmountField> => ({
  minAmount: 0, maxAmount: NO_LIMIT, minYouPaid: 0, maxYouPaid: NO_LIMIT, minInsurancePaid: 0, maxInsurancePaid: NO_LIMIT,
})

/** The months up to `date`, a UTC time from the health timeline, or up to today. */
export function periodUntil(date?: string): Pick<ClaimFilter, 'startDate' | 'endDate'> {
  const endDate = date ? moment(moment.utc(date).format(OV_CONSTANTS.ISO_DATE_FORMAT)) : moment()
  const months = OV_CONSTANTS.PAST_MONTHS_COUNT - (endDate.date() === 1 ? 0 : 1)
  return { startDate: moment(endDate).subtract(months, 'months').startOf('month'), endDate }
}

/** The first error in the filters, which keeps the list from loading. */
export function problemOf(filter: ClaimFilter): { field: keyof ClaimFilter, text: string } | undefined {
  if (filter.startDate && filter.endDate && filter.startDate.isAfter(filter.endDate, 'day')) {
    return { field: 'startDate', text: 'Start date cannot be greater than end date' }
  }
  const negative = AMOUNTS.flatMap(({ min, max, negative }) => [
    { field: min, text: negative[0] }, { field: max, text: negative[1] },
  ]).find(({ field }) => Number(filter[field]) < 0)
  if (negative) return negative
  const swapped = AMOUNTS.find(({ min, max }) => filter[max] !== null && Number(filter[min]) > filter[max])
  return swapped && { field: swapped.min, text: swapped.wrongOrder }
}

const isPart = (chosen: Choice[], all: Choice[]) => chosen.length > 0 && chosen.length < all.length
const startOf = (day?: Moment) => day && `${day.format(OV_CONSTANTS.ISO_DATE_FORMAT)}T00:00:00`

const limit = (amount: Amount) => Number(amount) || undefined
/** The default maximum isn't sent, as claims may cost more. */
const upTo = (amount: Amount) => Number(amount) === NO_LIMIT ? undefined : limit(amount)

/** If no type or no person is chosen, all of them are sent. */
export function queryOf(filter: ClaimFilter, types: Choice[], people: Choice[]): ClaimListQuery {
  const patients = filter.familyMember.length ? filter.familyMember : people
  return {
    claim_type: (filter.claimType.length ? filter.claimType : types).map(({ id }) => id),
    family_member_id: patients.filter(({ id }) => id > 0).map(({ id }) => id),
    patient_name: patients.filter(({ id }) => id < 0).map(({ display_text }) => display_text),
    from_date: startOf(filter.startDate), to_date: startOf(filter.endDate),
    min_amount: limit(filter.minAmount), max_amount: upTo(filter.maxAmount),
    min_you_paid: limit(filter.minYouPaid), max_you_paid: upTo(filter.maxYouPaid),
    min_insurance_paid: limit(filter.minInsurancePaid), max_insurance_paid: upTo(filter.maxInsurancePaid),
  }
}

export const countOf = (filter: ClaimFilter, types: Choice[], people: Choice[]): number => [
  isPart(filter.claimType, types), isPart(filter.familyMember, people), filter.startDate, filter.endDate,
  ...AMOUNTS.flatMap(({ min, max }) => [Number(filter[min]) !== 0, Number(filter[max]) !== NO_LIMIT]),
].filter(Boolean).length
