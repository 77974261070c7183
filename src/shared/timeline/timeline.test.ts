/*
 * Mounts the timeline with a list of days and compares its headings and gap lines, in order, with
 * the expected texts.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import moment, { datesAreReady } from '@/core/texts/moment'
import Timeline from './timeline.vue'

// Gaps follow the order of the entries. One empty month is named alone, several by the first and
// last, and undated entries add no line.
test.each([
  ['neighbouring months', ['2027-01-05', '2027-01-04', '2026-12-30'], ['January 2027', 'December 2026']],
  ['one month between', ['2027-01-31', '2026-11-30'], ['January 2027', 'Nothing in December 2026', 'November 2026']],
  ['some without a date', ['', '2027-01-05', '', '2026-12-30'], ['January 2027', 'December 2026']],
  ['several between, oldest first', ['2026-10-31', '2027-02-01'],
    ['October 2026', 'Nothing from November 2026 to January 2027', 'February 2027']],
])('%s', async (_, days, lines) => {
  // The expected month names need the date texts to be loaded before mounting.
  await datesAreReady
  const shown = mount(Timeline, { props: { entries: days, dateOf: (day) => moment(day as string) } })
  expect(shown.findAll('h2, p').map((line) => line.text())).toEqual(lines)
})
