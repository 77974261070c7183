/*
 * Lists calendar months in both directions and marks the days that have events. `monthsOn` turns a
 * page number into a run of months counted from `start`, and `datesBetween` fetches their event
 * dates and records the platform's limits on the way. Once these are known, `start` may move to
 * the nearest month within them, and months outside are left out. A changed filter is noted in the
 * address and restarts the list.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { endlessList } from '@/core/loading/endlessList'
import type { ListPage } from '@/core/loading/endlessList'
import { noteInAddress } from '@/core/noteInAddress'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { endOfDay, toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { calendarFilter, instant } from '../calendarFilter'
import { monthOf } from './months'
import type { CalendarMonth } from './months'

const {
  CALENDAR_MONTHS_COUNT_TO_REQUEST: AT_ONCE, CALENDAR_TOTAL_MONTHS_LOAD_LIMIT: MOST, ISO_DATE_FORMAT, ROUTE_STATES,
} = OV_CONSTANTS

/** Months without an end, with a mark on each day that has an event. */
export function healthCalendarMonthsCtrl({ calendarService }: Services, { params }: ScreenInputs) {
  const { date, filters } = params as { date?: string, filters?: string }
  // If `toDay` gives undefined, moment takes the current time, so the calendar begins with this
  // month.
  let start = moment(toDay(date)).startOf('month')
  /** The platform's limits, once known. */
  let earliest: moment.Moment | undefined
  let latest: moment.Moment | undefined
  const filter = calendarFilter(filters, () => {
    void noteInAddress({ filters: filter.encoded() })
    restart()
  })

  const vm = reactive({
    filter, searchText: '', mayChange: mayChange('healthCalendar'),
    list: endlessList(monthsOn, { isOpenAbove: true, mostPages: MOST / AT_ONCE }),
    restart, goToDay,
    addEvent: () => void openPage(ROUTE_STATES.ADD_EDIT_CALENDAR_EVENT),
  })

  async function monthsOn(page: number): Promise<ListPage<CalendarMonth>> {
    // Page 1 begins at `start`, and lower numbers lie before it. With three months at once and a
    // start in March, page 1 would be March to May and page 0 December to February. Moments change
    // in place, hence the clones.
    const from = start.clone().add((page - 1) * AT_ONCE, 'months')
    // Has to come first, since it may set the limits that the lines below compare with.
    const dates = await datesBetween(from, from.clone().add(AT_ONCE - 1, 'months').endOf('month'))
    // "Back" may lead past the limits, as the last month also shows days of the next one. Begin with the nearest month then.
    const nearest = moment.max([moment.min([start, latest ?? start]), earliest ?? start]).clone().startOf('month')
    // A start in April 2027 with a limit of March 31 moves to March 1, and the page is built again
    // from there. Rounding to the start of the month lets the second pass find the same month and
    // go on.
    if (!nearest.isSame(start)) {
      start = nearest
      return monthsOn(page)
    }
    // Compares whole months, so a limit of February 10 still keeps February.
    const isWithin = (month: moment.Moment) => !(earliest && month.isBefore(earliest, 'month')) && !(latest && month.isAfter(latest, 'month'))
    return {
      results: Array.from({ length: AT_ONCE }, (_, at) => from.clone().add(at, 'months')).filter(isWithin).map((month) => monthOf(month, dates)),
      next: isWithin(from.clone().add(vm.list.isGoingUp ? -1 : AT_ONCE, 'months')),
    }
  }

  /** Notes the day, so that "Back" leads to its month. */
  async function goToDay(day?: moment.Moment) {
    // Without a day nothing is noted, and the events list opens with today.
    if (day) await noteInAddress({ date: day.format(ISO_DATE_FORMAT) })
    void openPage(ROUTE_STATES.HEALTH_CALENDAR_EVENTS_LIST, {
      date: (day ?? moment()).format(ISO_DATE_FORMAT), ...vm.searchText && { searchText: vm.searchText }, filters: filter.encoded(),
    })
  }

  function restart(month = start) {
    // A month that is passed in is changed in place and kept as the new start. Without one, the
    // list begins with the same month again.
    start = month.startOf('month')
    void vm.list.restart()
  }

  /** Requests only days within the timeframe and the platform's limits. */
  async function datesBetween(start: moment.Moment, end: moment.Moment) {
    // Takes the narrowest range; a bound that is not set drops out in `flatMap`.
    const from = moment.max([start, filter.from(), earliest].flatMap((one) => one ?? []))
    const to = moment.min([end, filter.to(), latest].flatMap((one) => one ?? []))
    // The timeframe may miss these months entirely, for example when it ends in February and the
    // page begins in March. They are then shown without marks, and no request is sent.
    if (from.isAfter(to)) return []
    const { backward_limit, event_dates, forward_limit } = await calendarService.getCalendarEventListMonths({
      ...await filter.query(), from_datetime: instant(from), to_datetime: instant(to),
    })
    if (backward_limit) earliest = toDay(backward_limit)
    // The end of the day, so that the last day itself can still be requested.
    if (forward_limit) latest = endOfDay(forward_limit)
    return event_dates ?? []
  }

  whenSent(() => vm.list.restart())
  return vm
}
export type healthCalendarMonthsCtrl = ReturnType<typeof healthCalendarMonthsCtrl>
