/*
 * Mounts the week view in two languages and checks that day names and dates stay in line, then
 * that each step forward emits a date one week later. The clock and the date locale are global, so
 * both are put back after each test.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { setDateLocale } from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import OvCalendar from './ov_calendar.vue'

afterEach(async () => {
  vi.useRealTimers()
  await setDateLocale('en')
})

// 16 December 2026 is a Wednesday.
test.each([
  ['en', 'SUN', 3], ['es', 'MON', 2],
])('in "%s" the week starts on %s and Wednesday stands under WED', async (language, first, place) => {
  await setDateLocale(language)
  // Months count from 0, so 11 is December. Only `Date` is faked; timers run as usual.
  vi.useFakeTimers({ now: new Date(2026, 11, 16, 12), toFake: ['Date'] })
  const strip = mount(OvCalendar, {
    props: { view: 'week' }, global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  expect(strip.get('.calendar__name').text()).toBe(first)
  expect(strip.findAll('.calendar__name')[place]!.text()).toBe('WED')
  expect(strip.findAll('.calendar__day')[place]!.text()).toBe('16')

  const [, next] = strip.findAll('.icon-button')
  await next!.trigger('click')
  await next!.trigger('click')
  const calls = strip.emitted<[{ format(pattern: string): string }]>('callBack')!
  expect(calls.map(([date]) => date.format('YYYY-MM-DD'))).toEqual(['2026-12-23', '2026-12-30'])
})
