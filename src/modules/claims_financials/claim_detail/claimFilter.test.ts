import { expect, it, vi } from 'vitest'
import moment from '@/core/texts/moment'
import { countOf, noAmounts, periodUntil, problemOf, queryOf } from './claimFilter'
import type { ClaimFilter } from './claimFilter'

const types = [{ id: 1, display_text: 'Medical' }, { id: 2, display_text: 'Lab' }]
const people = [{ id: 7, display_text: 'Ada' }, { id: -1, display_text: 'Rosalind' }]
const filter = (special: Partial<ClaimFilter> = {}): ClaimFilter => ({ claimType: types, familyMember: people, ...noAmounts(), ...special })

it.each([['2026-03-01T00:00:00Z', '2025-03-01'], ['2026-03-15', '2025-04-01']])('has whole months before %s', (day, start) => {
  vi.stubEnv('TZ', 'America/New_York')
  const { endDate, startDate } = periodUntil(day)
  expect([startDate, endDate].map((date) => date?.format('YYYY-MM-DD'))).toEqual([start, day.slice(0, 10)])
  vi.unstubAllEnvs()
})

it.each([
  ['start after end', { startDate: moment('2026-02-02'), endDate: moment('2026-02-01') }, 'startDate'],
  ['a negative amount before a wrong order', { minAmount: 9, maxAmount: 5, maxYouPaid: -1 }, 'maxYouPaid'],
  ['wrong order', { minInsurancePaid: 9, maxInsurancePaid: 5 }, 'minInsurancePaid'],
  ['a maximum of 0 below the minimum', { minAmount: 9, maxAmount: 0 }, 'minAmount'],
  ['no maximum', { minAmount: 9, maxAmount: null }, undefined],
  ['the same day', { startDate: moment('2026-02-01T12:00'), endDate: moment('2026-02-01') }, undefined],
])('stops at %s', (_, special, field) => {
  expect(problemOf(filter(special))?.field).toBe(field)
})

it('asks for people without an account by name, and for everybody where nobody is chosen', () => {
  expect(queryOf(filter({ familyMember: [people[1]!] }), types, people)).toMatchObject({ family_member_id: [], patient_name: ['Rosalind'] })
  expect(queryOf(filter({ familyMember: [], claimType: [] }), types, people))
    .toMatchObject({ family_member_id: [7], patient_name: ['Rosalind'], claim_type: [1, 2] })
})

it('lists claims of any amount until there is a limit', () => {
  expect(queryOf(filter({ maxYouPaid: 50 }), types, people)).toMatchObject({ max_amount: undefined, max_you_paid: 50, max_insurance_paid: undefined })
})

it('counts what restricts the list', () => {
  expect(countOf(filter(), types, people)).toBe(0)
  expect(countOf(filter({ claimType: [types[0]!], familyMember: [], minAmount: 5, ...periodUntil() }), types, people)).toBe(4)
})
