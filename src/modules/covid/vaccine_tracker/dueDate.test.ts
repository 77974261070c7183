/*
 * Checks `dueDate` with a vaccine whose second dose may wait at most 42 days. From March 1, 30
 * days lead to March 31 and 12 more to April 12.
 */
import { expect, test } from 'vitest'
import { dueDate } from './dueDate'

const choices = [{ id: 1, doses: [{ min_wait: 0, max_wait: 0 }, { min_wait: 21, max_wait: 42 }] }]
/**
 * An id of 0 makes a dose that names no vaccine.
 */
const dose = (date: string, immunization_id = 1) => ({ date, immunization: immunization_id ? { immunization_id } : null })

test.each([
  ['none was given', [], undefined], ['the second one is still to come', [dose('2021-03-01T00:00:00')], '04/12/2021'],
  ['the second one is still to come, and ids are texts', [dose('2021-03-01', '1' as never)], '04/12/2021'],
  ['all were given', [dose('2021-03-01'), dose('2021-04-01')], undefined], ['nobody knows the vaccine', [dose('2021-03-01', 9)], undefined],
  ['no vaccine was told', [dose('2021-03-01', 0)], undefined],
])('the next dose when %s', (_, given, due) => {
  expect(dueDate(given, choices)).toBe(due)
})
