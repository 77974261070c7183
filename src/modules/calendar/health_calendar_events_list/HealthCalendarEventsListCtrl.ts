/*
 * Shows calendar events day by day and loads more in both directions as the member scrolls. The
 * list's loader works out the next day to ask for from the rows already held, or from the starting
 * day if there are none, and stops at the filter's timeframe and at the platform's limits.
 * `restart` takes over new filters and the typed search text, notes them in the address and begins
 * the list anew. Status changes go through `marking` and are written into the row once the
 * platform has answered.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { endlessList } from '@/core/loading/endlessList'
import { noteInAddress } from '@/core/noteInAddress'
import { leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { endOfDay, toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { useForm } from '@/shared/forms/useForm'
import { calendarFilter, deviceTimezone, instant } from '../calendarFilter'
import type { CalendarListEvent } from '../calendarRecords'
import { reasonOf } from '../eventFacts'
import { readDays, withFreeDays } from './days'
import type { DayEntry, EventDay } from './days'

const {
  CALENDAR_EVENT_COUNT_TO_REQUEST: AT_ONCE, CALENDAR_TOTAL_EVENTS_LOAD_LIMIT: MOST, CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT,
  ISO_DATE_FORMAT, ROUTE_STATES,
} = OV_CONSTANTS
export const ATTENDED = 1
export const NOT_ATTENDED = 2
export const PLANNED = 3

/** The day list: days with their events, endless in both directions. */
export function HealthCalendarEventsListCtrl(
  { calendarService, mixPanelService }: Services, { params }: ScreenInputs,
) {
  const wanted = params as { date?: string, filters?: string, searchText?: string }
  // `restart` is hoisted and can be passed here, but it uses `vm`, so the filter must not call it
  // before `vm` exists.
  const filter = calendarFilter(wanted.filters, restart)
  const wantedDay = toDay(wanted.date) ?? moment()
  // Stays the day that was opened until `restart` moves it.
  let firstDay = wantedDay
  /** The platform's limits, once known. */
  let earliest: moment.Moment | undefined
  let latest: moment.Moment | undefined

  const vm = reactive({
    filter, searchText: wanted.searchText ?? '',
    /** The text last searched for, not what is being typed. */
    searched: wanted.searchText ?? '',
    mayChange: mayChange('healthCalendar'),
    list: endlessList<EventDay>(async () => {
      // Clear the failure: it was about an event that the member has scrolled past.
      vm.marking.failure = undefined
      // The loader uses `vm` and `startDay`, which are set only after the list is created, so it
      // must not run during that creation.
      const isLater = !vm.list.isGoingUp
      // The row at the edge where the list grows: the last one going down, the first one going up.
      const held = vm.list.rows.at(isLater ? -1 : 0)
      // With January 5 at the edge, this gives January 6 going down and January 4 going up. An
      // empty list starts with the starting day itself, or with the day before it going up.
      // `startDay` returns a copy, so `subtract` here and `endOf` below leave `firstDay` as it is.
      const day = held ? moment(held.date).add(isLater ? 1 : -1, 'day') : isLater ? startDay() : startDay().subtract(1, 'day')
      const end = isLater ? filter.to() : filter.from()
      // Going up, whole days are compared, so the day of the limit itself is still requested.
      const isBeyond = (last?: moment.Moment) => !!last && (isLater ? day.isAfter(last) : day.isBefore(last, 'day'))
      if (isBeyond(end) || isBeyond(isLater ? latest : earliest)) return { results: [] }
      // Going up, start from the end of the day, to include its events.
      const query = {
        ...await filter.query(), from_datetime: instant(isLater ? day : day.endOf('day')), is_after: isLater,
        ...end && { to_datetime: instant(end) }, ...vm.searched && { search_text: vm.searched },
      }
      // Doubles the count until the day is whole or a second day appears. If 25 were asked for and
      // a day had 30 events, the first answer would be full with that day alone, and the second,
      // for 50, would hold all of it.
      for (let result_count = AT_ONCE; ; result_count *= 2) {
        const { backward_limit, events, forward_limit } = await calendarService.getEventList({ ...query, result_count })
        // Limits are taken over only as a pair. The later one is the end of its day, so that this
        // day still counts as within.
        if (backward_limit && forward_limit) [earliest, latest] = [toDay(backward_limit), endOfDay(forward_limit)]
        const days = readDays(events)
        const { length } = days.flatMap((one) => one.events)
        // A full answer may cut its last day short, so that day is dropped and
        // requested again. If it is the only day, request more events at once.
        if (days.length === 1 && length >= result_count) continue
        // Compared with the first count, even after doubling. A long day that has come whole
        // therefore still reports that there may be more, and the next call goes on with the day
        // after it.
        const isFull = length >= AT_ONCE
        // `readDays` sorts by date, so the day that may be cut short is the last one going down
        // and the first one going up.
        if (isFull && days.length > 1) days.splice(isLater ? -1 : 0, 1)
        return { results: days, next: isFull }
      }
    }, { isOpenAbove: true, mostPages: MOST / AT_ONCE }),
    entries: computed((): DayEntry[] => withFreeDays(vm.list.rows)),
    isFiltered: computed((): boolean => !!vm.searched || !!filter.count),
    marking: sending((error) => reasonOf(error, translateMarkup(
      'Error occurred while updating event status. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')), { form: useForm() }),
    changeStatus, restart,
    today: () => leaveFor(ROUTE_STATES.HEALTH_CALENDAR_EVENTS_LIST, { date: moment().format(ISO_DATE_FORMAT) }, { reload: true }),
    back: () => leaveFor(ROUTE_STATES.HEALTH_CALENDAR_MONTHS),
    addEvent: () => void openPage(ROUTE_STATES.ADD_EDIT_CALENDAR_EVENT),
    open,
  })

  /** The first day, moved into the filter's timeframe. */
  const startDay = () =>
    moment(moment.min([moment.max(firstDay, filter.from() ?? firstDay), filter.to()].flatMap((one) => one ?? []))).startOf('day')
  /** New filters start at their timeframe, not at the day that was opened. */
  function restart() {
    // Both values must be set before the list restarts, since its loader reads them for the first
    // request.
    firstDay = filter.from() ?? wantedDay
    vm.searched = vm.searchText
    void noteInAddress({ searchText: vm.searched || undefined, filters: filter.encoded() })
    void vm.list.restart()
  }

  /** Notes the day, so that "Back" leads there. */
  async function open({ event_datetime, event_id, is_recurring }: CalendarListEvent, date: string) {
    // Awaited, so that the day is in the address before the other page opens.
    await noteInAddress({ date })
    void openPage(ROUTE_STATES.CALENDAR_EVENT_DETAIL, { event_id, ...is_recurring && { recurring: true, event_datetime } })
  }

  // Does nothing without the permission or if the event already has this status. Several events
  // can be marked without waiting for one another.
  function changeStatus(event: CalendarListEvent, status: number) {
    if (!vm.mayChange || event.status === status) return
    const { event_datetime, event_id, is_recurring } = event
    return vm.marking.send(async () => {
      // A repeating event needs its time to tell which occurrence is meant. If the answer is null
      // or undefined, the requested status is taken instead.
      const answer = await (is_recurring
        ? calendarService.updateRecurringEventStatus(event_id, { status, event_datetime, device_timezone: deviceTimezone() })
        : calendarService.updateSingleEventStatus(event_id, { status })) ?? { status }
      // Tracked only after the update has succeeded. Any status other than `ATTENDED` is reported
      // as 'Unattended'.
      mixPanelService.trackEvent(CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, {
        event_type: is_recurring ? 'Recurring' : 'Single', status: answer.status === ATTENDED ? 'Attended' : 'Unattended',
      })
      return answer
    }, (answer) => { event.status = answer.status }, { about: event })
  }

  // Restarts the list alone, so the first day and the text last searched for stay, unlike with
  // `restart`.
  whenSent(() => vm.list.restart())
  return vm
}
export type HealthCalendarEventsListCtrl = ReturnType<typeof HealthCalendarEventsListCtrl>
