import { beforeEach, expect, test, vi } from 'vitest'
import '@/services'
import { nextOfSecondDose } from './doses/nextOfSecondDose'
import { earliestDay } from './modals/schedule_vaccine/vaccineTimes'

beforeEach(() => { vi.useFakeTimers({ now: new Date('2021-03-10T12:00:00') }) })

test.each([
  ['there was no first one', undefined, 'wait'],
  ['the first one was given today', { slot: '2021-03-10T09:00:00Z', appointment_status: 'arrived' }, 'book'],
  ['somebody has checked in too early', { slot: '2021-03-11T09:00:00Z', appointment_status: 'arrived' }, 'wait'],
  ['the first one was missed', { slot: '2021-03-01T09:00:00Z', appointment_status: 'no_show' }, 'refuse'],
  ['the first one is still to come', { slot: '2021-03-20T09:00:00Z', appointment_status: 'confirmed' }, 'wait'],
])('the second dose when %s', (_, doseOne, next) => {
  expect(nextOfSecondDose(doseOne)).toBe(next)
})

test.each([
  ['Moderna', {}, '2021-03-29'], ['Pfizer', {}, '2021-03-22'], ['Pfizer', { pfizer_offset: 19 }, '2021-03-20'],
  ['Pfizer', { pfizer_offset: 2 }, '2021-03-10'], ['Pfizer', { pfizer_offset: null }, '2021-03-22'],
])('the second dose of %s with %o is given from %s on, and never in the past', (vaccineType, settings, day) => {
  expect(earliestDay({ vaccineType, firstApptSlot: '2021-03-01T14:00:00Z' }, settings).format('YYYY-MM-DD')).toBe(day)
})
