import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { calendarFailure } from '../calendarFailure'
import { calendarFilter, deviceTimezone, instant } from '../calendarFilter'
import type { CalendarListEvent } from '../calendarRecords'
import { keepPlace } from '../keepPlace'
import { readDays, withFreeDays } from './days'
import type { DayEntry, EventDay } from './days'

const {
  CALENDAR_EVENT_COUNT_TO_REQUEST: AT_ONCE, CALENDAR_TOTAL_EVENTS_LOAD_LIMIT: MOST, CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT,
  ISO_DATE_FORMAT, ROUTE_STATES,
} = OV_CONSTANTS
export const ATTENDED = 1
export const NOT_ATTENDED = 2
type Way = 'earlier' | 'later'

/** Day after day with its events, in both directions. */
export function HealthCalendarEventsListCtrl(
  { calendarService, commonUtils, mixPanelService }: Services, { params }: ScreenInputs,
) {
  const wanted = params as { date?: string, filters?: string, searchText?: string, snackbarText?: string }
  if (wanted.snackbarText) commonUtils.showSuccessToast(translate(wanted.snackbarText))
  const newest = latest()
  const filter = calendarFilter(wanted.filters, () => { void restart() })

  const vm = reactive({
    filter, searchText: wanted.searchText ?? '', mayChange: mayChange('healthCalendar'),
    days: [] as EventDay[],
    entries: computed((): DayEntry[] => withFreeDays(vm.days)),
    loading: undefined as Way | undefined, failed: undefined as Way | undefined,
    isFirst: false, isLast: false,
    isFiltered: computed((): boolean => !!vm.searchText || !!filter.count),
    changing: undefined as CalendarListEvent | undefined,
    apiError: undefined as Markup | string | undefined,
    failure: undefined as Markup | string | undefined,
    load, restart, changeStatus,
    today: () => commonUtils.goToState(ROUTE_STATES.HEALTH_CALENDAR_EVENTS_LIST,
      { date: moment().format(ISO_DATE_FORMAT) }, undefined, undefined, undefined, true, true, { inherit: false }),
    back: () => commonUtils.goToState(ROUTE_STATES.HEALTH_CALENDAR_MONTHS),
    addEvent: () => leadTo(ROUTE_STATES.ADD_EDIT_CALENDAR_EVENT),
    open: ({ event_datetime, event_id, is_recurring }: CalendarListEvent) => leadTo(ROUTE_STATES.CALENDAR_EVENT_DETAIL,
      { event_id, ...is_recurring && { recurring: true, event_datetime } }),
  })

  const leadTo = (state: string, own = {}) => commonUtils.goToState(state, own, router.globals.current.name, router.globals.params)
  const startDay = () => filter.from() ?? (toDay(wanted.date) ?? moment()).startOf('day')

  async function restart() {
    Object.assign(vm, { days: [], isFirst: false, isLast: false, loading: undefined, failed: undefined })
    await load('later')
    // Nothing is ahead: then what has been is better than an empty page.
    if (!vm.days.length && !vm.failed) await load('earlier')
  }

  async function load(way: Way) {
    const isLater = way === 'later'
    if (vm.loading || (isLater ? vm.isLast : vm.isFirst)) return
    Object.assign(vm, { loading: way, failed: undefined })
    try {
      const days = await newest(ask(isLater))
      const isEnd = days.reduce((count, { events }) => count + events.length, 0) < AT_ONCE
      await keepPlace('.calendar-page section', () => {
        vm.days = isLater ? [...vm.days, ...days] : [...days, ...vm.days]
        if (isLater) vm.isLast = isEnd
        else vm.isFirst = isEnd
        trim(isLater)
      })
    } catch (error) {
      vm.failed = way
      vm.failure = calendarFailure(error,
        'Error occurred while fetching events. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
    vm.loading = undefined
  }

  async function ask(isLater: boolean) {
    const held = vm.days.at(isLater ? -1 : 0)
    const day = held ? moment(held.date).add(isLater ? 1 : -1, 'day') : isLater ? startDay() : startDay().subtract(1, 'day')
    const end = isLater ? filter.to() : filter.from()
    if (end && (isLater ? day.isAfter(end) : day.isBefore(end, 'day'))) return []
    const { events } = await calendarService.getEventList({
      ...await filter.query(), from_datetime: instant(isLater ? day : day.endOf('day')), is_after: isLater, result_count: AT_ONCE,
      ...end && { to_datetime: instant(end) }, ...vm.searchText && { search_text: vm.searchText },
    })
    return readDays(events)
  }

  /** What is far away goes; it is asked for again on the way back. */
  function trim(fromTop: boolean) {
    let held = vm.days.reduce((count, { events }) => count + events.length, 0)
    while (held > MOST && vm.days.length > 1) {
      const [gone] = fromTop ? vm.days.splice(0, 1) : vm.days.splice(-1)
      held -= gone!.events.length
      if (fromTop) vm.isFirst = false
      else vm.isLast = false
    }
  }

  async function changeStatus(event: CalendarListEvent, status: number) {
    if (!vm.mayChange || event.status === status || vm.changing) return
    vm.apiError = undefined
    vm.changing = event
    const { event_datetime, event_id, is_recurring } = event
    try {
      const answer = is_recurring
        ? await calendarService.updateRecurringEventStatus(event_id, { status, event_datetime, device_timezone: deviceTimezone() })
        : await calendarService.updateSingleEventStatus(event_id, { status })
      event.status = answer.status
      mixPanelService.trackEvent(CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, {
        event_type: is_recurring ? 'Recurring' : 'Single', status: answer.status === ATTENDED ? 'Attended' : 'Unattended',
      })
    } catch (error) {
      vm.apiError = calendarFailure(error,
        'Error occurred while updating event status. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
    vm.changing = undefined
  }

  void restart()
  return vm
}
export type HealthCalendarEventsListCtrl = ReturnType<typeof HealthCalendarEventsListCtrl>
