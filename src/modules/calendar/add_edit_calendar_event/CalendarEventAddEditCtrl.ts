import { computed, reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { timeAt } from '@/shared/forms/timeFormat'
import { useForm } from '@/shared/forms/useForm'
import { deviceTimezone } from '../calendarFilter'
import { isRepeating } from '../calendar_event_details/CalendarEventDetailCtrl'
import type { EventParams } from '../calendar_event_details/CalendarEventDetailCtrl'
import type { CalendarEvent, CalendarEventBody, UpdateOption } from '../calendarRecords'
import { eventFailure } from '../eventFacts'
import { readDays } from '../health_calendar_events_list/days'
import { bodyOf, ENDS, endsInSameNight, newEvent, orderError, readEvent, restOf, scopesOf, WHEN } from './eventForm'
import type { EventForm } from './eventForm'

const {
  ADD_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, ALL_EVENT, CALENDAR_EVENT_COUNT_TO_REQUEST: AT_ONCE, CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, CURRENT_EVENT,
  HEALTH_CALENDAR_EVENTS_OPTION_MIXPANEL_TEXT: OCCURRENCES, ROUTE_STATES: { CALENDAR_EVENT_DETAIL, HEALTH_CALENDAR_MONTHS },
  settings: { NOT_FOUND }, templateUrls,
} = OV_CONSTANTS

/** Members who didn't create the event may only change its notes and status. */
export function CalendarEventAddEditCtrl(
  { calendarService, checkUnsavedForms, commonUtils, mixPanelService, modalService }: Services, { params }: ScreenInputs,
) {
  const wanted = params as EventParams
  const { event_datetime = '', event_id } = wanted
  const isRecurring = isRepeating(wanted)
  const opened = { event_id, ...isRecurring && { recurring: true, event_datetime } }
  let before: CalendarEventBody | undefined
  /** The event as it was loaded, then each version that was sent. `overNewest` compares with these. */
  let tries: CalendarEventBody[] = []
  const ask = (id: number | string) => {
    const device_timezone = deviceTimezone()
    return isRecurring ? calendarService.getRecurringEvent(id, { device_timezone, event_datetime }) : calendarService.getSingleEvent(id, { device_timezone })
  }
  /** The last complete start date and time: their fields are empty while a new one is typed. */
  let startDate: moment.Moment | undefined
  let startTime: Date | undefined
  /** Days that the form added to the end date because the end time passed midnight. */
  let carried = 0
  /** Remembers `carried` once the end time is back before midnight, to add it again if the time passes midnight again. */
  let nights = 0
  Orvia.rootScope.pageTitle = translate(event_id ? 'Edit Event' : 'Add Event')

  const form = useForm()
  const vm = reactive({
    isEditing: !!event_id, form, fields: undefined as EventForm | undefined,
    saving: sending((error) => eventFailure(error, translateMarkup(
      'Error in saving event. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')), { form }),
    page: loading(async () => {
      const [choices, event] = await Promise.all([calendarService.getEventDetailsChoices(), event_id ? ask(event_id) : undefined])
      vm.fields = event ? readEvent(event, isRecurring, choices) : newEvent(choices)
      startDate = vm.fields.start_date as moment.Moment
      startTime = vm.fields.start_time
      carried = nights = endsInSameNight(vm.fields) ? 1 : 0
      before = bodyOf(vm.fields, choices)
      tries = [before]
      return { choices, event }
    }),
    /** Whether all fields may be changed. */
    isFull: computed((): boolean => !vm.page.data?.event || !!(vm.page.data.event.is_creator && vm.page.data.event.editable)),
    order: computed((): ReturnType<typeof orderError> => vm.fields && orderError(vm.fields as EventForm)),
    outside: computed((): 'future' | 'past' | undefined => {
      const { backward_limit, forward_limit } = vm.page.data?.choices ?? {}
      const dates = [vm.fields?.start_date, vm.fields?.end_date].flatMap((date) => date ? [moment(date)] : [])
      if (forward_limit && dates.some((date) => date.isAfter(toDay(forward_limit), 'day'))) return 'future'
      return backward_limit && dates.some((date) => date.isBefore(toDay(backward_limit), 'day')) ? 'past' : undefined
    }),
    moveStart, moveTime, setEndDate, moveEnd, moveSeries, setAllDay, setEnds, save,
    back: () => leaving(() => event_id ? leadBack(CALENDAR_EVENT_DETAIL, opened) : leadBack(HEALTH_CALENDAR_MONTHS)),
  })

  /** Whether the event has changed. `form.dirty` misses choices that aren't form fields. */
  function isChanged() {
    const { choices } = vm.page.data ?? {}
    return !!before && !!choices && JSON.stringify(bodyOf(vm.fields as EventForm, choices)) !== JSON.stringify(before)
  }
  const leaving = askToLeave(() => vm.form.dirty || isChanged() || !!checkUnsavedForms.checkKinfoldPageData())

  /** The end date. If its field is empty: the day of the start, or the next one if the end time is earlier than the start time. */
  function lastDay() {
    const { end_date, end_time } = vm.fields!
    return moment(end_date ?? moment(startDate).add(startTime && end_time && end_time < startTime ? 1 : 0, 'days'))
  }
  /**
   * Sets the start date, and `dtstart`, the start of the series, to the same
   * day. Back on its original day, the event gets the old `dtstart` again.
   */
  function beginOn(date: moment.Moment) {
    const { dtstart, start_datetime } = vm.page.data?.event ?? {}
    const isOwnDay = !!dtstart && moment(date).isSame(start_datetime, 'day')
    startDate = date
    Object.assign(vm.fields!, { start_date: date, dtstart: isOwnDay ? toDay(dtstart) : moment(date) })
  }
  /** Moves the end date along with the start date, so that the event keeps its length. */
  function moveStart(date?: moment.Moment) {
    const fields = vm.fields!
    fields.start_date = date
    if (!date) return
    fields.end_date = lastDay().add(moment(date).startOf('day').diff(moment(startDate).startOf('day'), 'days'), 'days')
    beginOn(date)
  }
  function moveSeries(date?: moment.Moment) {
    if (!date) return
    const { dtstart, start_datetime } = vm.page.data?.event ?? {}
    moveStart(dtstart && date.isSame(toDay(dtstart), 'day') ? moment(start_datetime) : date)
    // Set `dtstart` last, as `beginOn` may have put back the old one.
    vm.fields!.dtstart = date
  }
  function moveTime(time?: Date) {
    const fields = vm.fields!
    fields.start_time = time
    if (!time) return
    // An end time before the old start was chosen with the new start in mind, so it stays.
    const isEndFirst = orderError({ ...fields, start_time: startTime } as EventForm) === 'time'
    if (startTime && fields.end_time && !isEndFirst) {
      const end = moment(fields.end_time).add(moment(time).diff(startTime))
      const days = end.date() - fields.end_time.getDate()
      carried += days
      fields.end_date = lastDay().add(days, 'days')
      fields.end_time = timeAt(end.hours(), end.minutes())
    }
    startTime = time
  }
  function setEndDate(date?: moment.Moment) {
    vm.fields!.end_date = date
    if (date) carried = nights = 0
  }
  function bringBack() {
    const fields = vm.fields!
    if (carried > 0) {
      nights = carried
      if (fields.end_date) fields.end_date = moment(fields.end_date).subtract(carried, 'days')
    }
    carried = 0
  }
  function moveEnd(time?: Date) {
    const fields = vm.fields!
    fields.end_time = time
    if (time && startTime && time >= startTime) return bringBack()
    const end_date = moment(fields.end_date).add(nights, 'days')
    if (vm.order !== 'time' || !endsInSameNight({ ...fields, end_date } as EventForm)) return
    fields.end_date = end_date
    carried += nights
  }
  /** Switches "all day" on or off. An event that only runs past midnight then takes one day, not two. */
  function setAllDay(all_day: boolean) {
    const fields = vm.fields!
    bringBack()
    startTime = undefined
    const { end_date, start_date } = fields
    Object.assign(fields, { all_day, start_time: undefined, end_time: undefined, end_date: end_date ?? start_date })
    if (!start_date && end_date) beginOn(end_date)
  }
  function setEnds(ends: number) {
    Object.assign(vm.fields!, {
      ends, ...ends !== ENDS.after && { occurrences_count: undefined }, ...ends !== ENDS.on && { dtend: undefined },
    })
  }

  async function save() {
    // The error shows at the end date, far above the button, so move the focus there.
    if (vm.isFull && (vm.outside || vm.order === 'date')) return vm.form.fields.end_date?.element()?.focus()
    const { choices, event } = vm.page.data!
    const body = bodyOf(vm.fields as EventForm, choices)
    if (!isRecurring || !event?.is_creator) return send(body)
    // Without ticked weekdays, `repeat_days` follows the start date. One occurrence
    // keeps the old value, or its new day would count as a change to the series.
    const daysBefore = body.repeat_days && !vm.fields!.repeat_days && before!.repeat_days
    const ofOccurrence = { ...body, ...daysBefore && { repeat_days: daysBefore } }
    // For a series, ask first which of its events to change.
    const asked = body.is_recurring
      ? modalService.open<UpdateOption>({
        templateUrl: templateUrls.healthCalendarEventUpdateOptionModal, resolve: { options: scopesOf(before!, ofOccurrence, choices) },
      }) : modalService.open<undefined>({ templateUrl: templateUrls.healthCalendarConvertRecurringConfirmationModal })
    const answer = await asked.result.then((option) => ({ option }), () => undefined)
    if (answer) await send(answer.option === CURRENT_EVENT ? ofOccurrence : body, answer.option)
  }

  /** The platform's event as this form sends it. With a `frequency` it has become a series elsewhere. */
  const told = (event: CalendarEvent) => {
    const { choices } = vm.page.data!
    return bodyOf(readEvent(event, isRecurring || !!event.frequency, choices), choices)
  }

  function send(changes: CalendarEventBody, option?: UpdateOption) {
    const { event } = vm.page.data!
    /** Finds the new event after a lost answer, even if an older one has the same title and time. */
    const added = !event || option ? additions(() => listAlike(changes)) : undefined
    async function store() {
      await added?.isRead()
      if (!event) return calendarService.createEvent(changes)
      let newest = event
      const merged = await overNewest(tries, changes, async () => told(newest = await ask(event.id)), [WHEN])
      const body = { ...restOf(newest), ...merged }
      return isRecurring ? calendarService.updateRecurringEvent(event.id, { ...body, event_datetime, ...option && { update_option: option } })
          : calendarService.updateSingleEvent(event.id, body)
    }
    async function findNew() {
      const one = await added!.find((events) => events, ({ event_id: id }) => id)
      const { device_timezone } = changes
      if (!one?.is_recurring) return one && calendarService.getSingleEvent(one.event_id, { device_timezone })
      return calendarService.getRecurringEvent(one.event_id, { device_timezone, event_datetime: one.event_datetime })
    }
    const success = translate(event_id ? 'Changes saved' : 'Event Added')
    return vm.saving.send<CalendarEvent>(store, (saved) => {
      // Members who didn't create the event have changed only the occurrence they opened, so show that.
      const shown = !event || event.is_creator ? { event_id: saved.id, ...saved.interval && { recurring: true, event_datetime: saved.start_datetime } } : opened
      track(saved, 'recurring' in shown, option)
      vm.form.reset()
      before = undefined
      // From a new event's details, "Back" leads to the page before this form; from a changed event's, to where it led before.
      const { back: from, params: left } = readWayBack()
      commonUtils.showSuccessToast(success)
      void leaveFor(CALENDAR_EVENT_DETAIL, { ...shown, params: event_id && from === CALENDAR_EVENT_DETAIL ? left?.params : params.params }, { replace: true })
    }, {
      success, ...added && {
        entry: [changes, option], found: async () => !event || await isMoved(changes) ? findNew() : undefined, correct: (saved) => correct(saved, changes, option),
      },
    })
  }

  async function correct(saved: CalendarEvent, changes: CalendarEventBody, option?: UpdateOption) {
    const corrected = { ...restOf(saved), ...event_id ? await overNewest(tries, changes, async () => told(saved), [WHEN]) : changes }
    return saved.interval ? calendarService.updateRecurringEvent(saved.id, {
      ...corrected, event_datetime: saved.start_datetime,
      ...corrected.is_recurring && { update_option: (option === CURRENT_EVENT ? CURRENT_EVENT : ALL_EVENT) as UpdateOption },
    }) : calendarService.updateSingleEvent(saved.id, corrected)
  }

  /** Whether a try whose answer was lost has taken the occurrence out of its series. Sent again, the change would add a second event. */
  const isMoved = ({ device_timezone }: CalendarEventBody) =>
    calendarService.getRecurringEvent(event_id!, { device_timezone, event_datetime }).then(() => false, (error: ApiError) => {
      if (error.status !== NOT_FOUND) throw error
      return true
    })

  async function listAlike({ device_timezone, is_recurring, start_date, start_time = '00:00:00', summary }: CalendarEventBody) {
    const { events } = await calendarService.getEventList({
      device_timezone, from_datetime: `${start_date}T00:00:00`, is_after: true, result_count: AT_ONCE, search_text: summary,
    })
    return readDays(events).flatMap((day) => day.events).filter((event) => isAlike(event.summary, summary) && event.start_time === start_time
      && !!event.is_recurring === is_recurring && (is_recurring || event.event_datetime.startsWith(start_date)))
  }

  function track({ status }: CalendarEvent, repeats: boolean, option?: UpdateOption) {
    const event_type = repeats ? 'Recurring' : 'Single'
    if (!event_id) mixPanelService.trackEvent(ADD_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, { event_type })
    else if (status !== vm.page.data!.event?.status) {
      mixPanelService.trackEvent(CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT,
        { event_type, status, ...option && { occurrences: OCCURRENCES[option] } })
    }
  }

  return vm
}
export type CalendarEventAddEditCtrl = ReturnType<typeof CalendarEventAddEditCtrl>
