import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import '@/shared/commonUtils/later'
import { medicineFacts } from '@/shared/summary_block/medicineFacts'
import { kindsOf, pricesOf, strengthOf } from './medicineRecords'
import './medicPharmaciesService'

test.each([
  ['coupon', ['coupon']], [['cash', 'barter'], ['cash']], ['barter', []], [null, []],
])('a price of the kind %j is shown as %j', (types, kinds) => {
  expect(kindsOf({ types: types as never })).toEqual(kinds)
})

test.each([['40.0', '40 MG'], ['2.5-.025', '2.5-0.025 MG'], ['50,000.00', '50,000 MG'], ['1.05', '1.05 MG'], [0.5, '0.5 MG'], [null, 'MG']])(
  'a strength of %j reads %s', (strength, text) => { expect(strengthOf({ strength, strength_measure: 'MG' })).toBe(text) })

const elm = { pharmacy: 'Elm', price: 6 }
test.each([
  [undefined, []], [null, []], [{ prices_data: null }, []], [{ prices_data: [null, elm, { pharmacy: 'Oak', price: null }] }, [elm]],
  [{ prices_data: { 0: elm } }, [elm]],
])('of the answer %j only offers with a price count', (comparison, prices) => {
  expect(pricesOf(comparison as never)).toEqual(prices)
})

test.each([['2', 2], ['0', undefined], [0, undefined]])('%j refills that remain show as %j', (refills_remaining, shown) => {
  expect(medicineFacts({ prescription_fill: { refills_remaining } }).find(([label]) => label === 'Refills Remaining:')?.[1]).toBe(shown)
})

test('a cabinet opens though the platform sends null for a list, or for a medicine in one', async () => {
  const body = JSON.stringify({ prescriptions: null, historical_prescriptions: [null, { id: 61 }], has_prescriptions: null })
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response(body))
  expect(await Orvia.services.medicPharmaciesService.search({}))
    .toEqual({ prescriptions: [], historical_prescriptions: [{ id: 61 }], has_prescriptions: null })
})

test('a refill goes out with its day as a text, whichever way it was given', async () => {
  const send = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('{}'))
  for (const date of ['2026-12-01', moment('2026-12-01T23:30')]) {
    await Orvia.services.medicPharmaciesService.createPrescriptionFill(
      { memberPharmaceutical: 61, date, daysSupply: 30, refillsRemaining: null, pharmacy: null, prescriptionNumber: null })
    expect(JSON.parse(String(send.mock.lastCall![1]!.body))).toMatchObject({ member_pharmaceutical: 61, date: '2026-12-01', days_supply: 30 })
  }
})
