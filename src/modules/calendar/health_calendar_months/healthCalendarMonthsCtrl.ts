import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { endOfDay, toDay } from '@/core/texts/days'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { calendarFailure } from '../calendarFailure'
import { calendarFilter, instant } from '../calendarFilter'
import { keepPlace } from '../keepPlace'
import { monthOf } from './months'
import type { CalendarMonth } from './months'

const {
  CALENDAR_MONTHS_COUNT_TO_REQUEST: AT_ONCE, CALENDAR_TOTAL_MONTHS_LOAD_LIMIT: MOST, ISO_DATE_FORMAT, ROUTE_STATES,
} = OV_CONSTANTS
type Way = 'earlier' | 'later'

/** Months without an end, with a mark on each day that has an event. */
export function healthCalendarMonthsCtrl({ calendarService, commonUtils }: Services, { params }: ScreenInputs) {
  const { date, filters, snackbarText } = params as { date?: string, filters?: string, snackbarText?: string }
  if (snackbarText) commonUtils.showSuccessToast(translate(snackbarText))
  const newest = latest()
  const filter = calendarFilter(filters, () => { void open() })

  const vm = reactive({
    filter, searchText: '', mayChange: mayChange('healthCalendar'),
    months: [] as CalendarMonth[], marked: new Set<string>(),
    limits: {} as { forward?: moment.Moment, backward?: moment.Moment },
    loading: undefined as Way | undefined, failed: undefined as Way | undefined, failure: undefined as Markup | string | undefined,
    isFirst: computed((): boolean => !!vm.limits.backward && !!vm.months[0]?.first.isSame(vm.limits.backward, 'month')),
    isLast: computed((): boolean => !!vm.limits.forward && !!vm.months.at(-1)?.first.isSame(vm.limits.forward, 'month')),
    load, open, goToDay,
    addEvent: () => leadTo(ROUTE_STATES.ADD_EDIT_CALENDAR_EVENT),
  })

  const leadTo = (state: string, own = {}) => commonUtils.goToState(state, own, router.globals.current.name, router.globals.params)
  function goToDay(day?: moment.Moment) {
    void leadTo(ROUTE_STATES.HEALTH_CALENDAR_EVENTS_LIST, {
      date: (day ?? moment()).format(ISO_DATE_FORMAT), ...vm.searchText && { searchText: vm.searchText }, filters: filter.encoded(),
    })
  }

  /** Begins anew with this month at the top. */
  function open(first: moment.MomentInput = vm.months[0]?.first ?? toDay(date)) {
    vm.months = []
    vm.marked.clear()
    vm.loading = undefined
    return load('later', moment(first).startOf('month'))
  }

  const isWithin = (month: moment.Moment) => !(vm.limits.backward && month.isBefore(vm.limits.backward, 'month'))
    && !(vm.limits.forward && month.isAfter(vm.limits.forward, 'month'))

  async function load(way: Way, from?: moment.Moment) {
    if (vm.loading || (way === 'earlier' ? vm.isFirst : vm.isLast && vm.months.length)) return
    const start = from ?? (way === 'later' ? vm.months.at(-1)!.first.clone().add(1, 'month') : vm.months[0]!.first.clone().subtract(AT_ONCE, 'months'))
    Object.assign(vm, { loading: way, failed: undefined })
    try {
      const dates = await newest(datesBetween(start, start.clone().add(AT_ONCE - 1, 'months').endOf('month')))
      for (const one of dates) vm.marked.add(toDay(one)!.format(ISO_DATE_FORMAT))
      const added = Array.from({ length: AT_ONCE }, (_, at) => start.clone().add(at, 'months')).filter(isWithin).map(monthOf)
      await keepPlace('.month', () => {
        vm.months = way === 'later' ? [...vm.months, ...added].slice(-MOST) : [...added, ...vm.months].slice(0, MOST)
      })
    } catch (error) {
      vm.failed = way
      vm.failure = calendarFailure(error,
        'Error in fetching months. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
    vm.loading = undefined
  }

  /** Only what lies within the timeframe and the calendar's own limits is asked for. */
  async function datesBetween(start: moment.Moment, end: moment.Moment) {
    const from = moment.max([start, filter.from(), vm.limits.backward].flatMap((one) => one ?? []))
    const to = moment.min([end, filter.to(), vm.limits.forward].flatMap((one) => one ?? []))
    if (from.isAfter(to)) return []
    const { backward_limit, event_dates, forward_limit } = await calendarService.getCalendarEventListMonths({
      ...await filter.query(), from_datetime: instant(from), to_datetime: instant(to),
    })
    if (backward_limit) vm.limits.backward = toDay(backward_limit)
    if (forward_limit) vm.limits.forward = endOfDay(forward_limit)
    return event_dates
  }

  void open()
  return vm
}
export type healthCalendarMonthsCtrl = ReturnType<typeof healthCalendarMonthsCtrl>
