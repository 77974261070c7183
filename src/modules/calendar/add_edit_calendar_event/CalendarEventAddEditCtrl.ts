import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { failureOf } from '@/modules/my_doctors/appointments/changeAppointment'
import { decodeParams } from '@/shared/commonUtils/navigation/backParams'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import { deviceTimezone } from '../calendarFilter'
import { isRepeating } from '../calendar_event_details/CalendarEventDetailCtrl'
import type { EventParams } from '../calendar_event_details/CalendarEventDetailCtrl'
import type { CalendarEvent, CalendarEventBody, UpdateOption } from '../calendarRecords'
import { bodyOf, ENDS, newEvent, orderError, readEvent, restOf, scopesOf, weeklyOf } from './eventForm'
import type { EventForm } from './eventForm'

const {
  ADD_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, HEALTH_CALENDAR_EVENTS_OPTION_MIXPANEL_TEXT: OCCURRENCES,
  ROUTE_STATES: { CALENDAR_EVENT_DETAIL }, templateUrls,
} = OV_CONSTANTS

const minutesOf = (time: Date) => time.getHours() * 60 + time.getMinutes()

/** A new event, or changes to one. Who didn't create it may only take notes and say whether it took place. */
export function CalendarEventAddEditCtrl(
  { calendarService, checkUnsavedForms, commonUtils, mixPanelService, modalService }: Services, { params }: ScreenInputs,
) {
  const wanted = params as EventParams
  const { event_datetime = '', event_id, params: wayBack } = wanted
  const isRecurring = isRepeating(wanted)
  const device_timezone = deviceTimezone()
  let before: CalendarEventBody | undefined
  Orvia.rootScope.pageTitle = translate(event_id ? 'Edit Event' : 'Add Event')

  const vm = reactive({
    isEditing: !!event_id, form: useForm(), fields: undefined as EventForm | undefined, apiError: undefined as Markup | string | undefined,
    page: loading(async () => {
      const [choices, event] = await Promise.all([
        calendarService.getEventDetailsChoices(),
        !event_id ? undefined : isRecurring ? calendarService.getRecurringEvent(event_id, { device_timezone, event_datetime })
          : calendarService.getSingleEvent(event_id, { device_timezone }),
      ])
      vm.fields = event ? readEvent(event, isRecurring, choices) : newEvent(choices)
      before = bodyOf(vm.fields, weeklyOf(choices))
      return { choices, event, weekly: weeklyOf(choices) }
    }),
    /** Everything may be changed. */
    isFull: computed((): boolean => !vm.page.data?.event || !!(vm.page.data.event.is_creator && vm.page.data.event.editable)),
    order: computed((): ReturnType<typeof orderError> => vm.fields && orderError(vm.fields as EventForm)),
    outside: computed((): 'future' | 'past' | undefined => {
      const { backward_limit, forward_limit } = vm.page.data?.choices ?? {}
      const dates = [vm.fields?.start_date, vm.fields?.end_date].flatMap((date) => date ? [moment(date)] : [])
      if (forward_limit && dates.some((date) => date.isAfter(toDay(forward_limit), 'day'))) return 'future'
      return backward_limit && dates.some((date) => date.isBefore(toDay(backward_limit), 'day')) ? 'past' : undefined
    }),
    moveStart, moveTime, moveSeries, setAllDay, setFrequency, setEnds, save, back,
  })

  /** The event keeps its length. An occurrence on its own day belongs to the series as it was; on another, the series moves with it. */
  function moveStart(date?: moment.Moment) {
    const fields = vm.fields!
    if (!date) return
    const days = moment(date).startOf('day').diff(moment(fields.start_date).startOf('day'), 'days')
    const { dtstart, start_datetime } = vm.page.data?.event ?? {}
    const isOwnDay = !!dtstart && moment(date).isSame(start_datetime, 'day')
    Object.assign(fields, {
      start_date: date, end_date: moment(fields.end_date ?? date).add(days, 'days'), dtstart: isOwnDay ? toDay(dtstart) : moment(date),
    })
  }
  function moveSeries(date?: moment.Moment) {
    const { dtstart, start_datetime } = vm.page.data?.event ?? {}
    moveStart(date && dtstart && date.isSame(toDay(dtstart), 'day') ? moment(start_datetime) : date)
  }
  function moveTime(time?: Date) {
    const fields = vm.fields!
    if (time && fields.start_time && fields.end_time) {
      const end = moment(fields.end_time).add(minutesOf(time) - minutesOf(fields.start_time), 'minutes')
      const days = end.clone().startOf('day').diff(moment(fields.end_time).startOf('day'), 'days')
      if (days && fields.end_date) fields.end_date = moment(fields.end_date).add(days, 'days')
      fields.end_time = end.toDate()
    }
    fields.start_time = time
  }
  function setAllDay(all_day: boolean) {
    const fields = vm.fields!
    const { end_date, start_date } = fields
    Object.assign(fields, {
      all_day, start_time: undefined, end_time: undefined, start_date: start_date ?? end_date, end_date: end_date ?? start_date,
    })
  }
  function setFrequency(frequency: number) {
    const fields = vm.fields!
    fields.frequency = frequency
    if (frequency === vm.page.data!.weekly && !fields.repeat_days.length) {
      fields.repeat_days = [vm.page.data!.choices.weekday_choices[moment().isoWeekday() - 1]!.id]
    }
  }
  function setEnds(ends: number) {
    Object.assign(vm.fields!, {
      ends, ...ends !== ENDS.after && { occurrences_count: undefined }, ...ends !== ENDS.on && { dtend: undefined },
    })
  }

  async function save() {
    if (vm.outside || vm.order === 'date') return
    const { choices, event, weekly } = vm.page.data!
    const body = bodyOf(vm.fields as EventForm, weekly)
    if (!isRecurring || !event?.is_creator) return send(body)
    // A series asks first how much of it is meant.
    const dialog = { size: 'SIZE_414', windowClass: 'animate-bottom' }
    const asked = body.is_recurring
      ? modalService.open<UpdateOption>({
        ...dialog, templateUrl: templateUrls.healthCalendarEventUpdateOptionModal, resolve: { options: scopesOf(before!, body, choices) },
      }) : modalService.open<undefined>({ ...dialog, templateUrl: templateUrls.healthCalendarConvertRecurringConfirmationModal })
    const answer = await asked.result.then((option) => ({ option }), () => undefined)
    if (answer) await send(body, answer.option)
  }

  async function send(changes: CalendarEventBody, option?: UpdateOption) {
    vm.apiError = undefined
    const body = { ...restOf(vm.page.data!.event), ...changes }
    try {
      const saved = await (!event_id ? calendarService.createEvent(body)
        : isRecurring ? calendarService.updateRecurringEvent(event_id, { ...body, event_datetime, ...option && { update_option: option } })
          : calendarService.updateSingleEvent(event_id, body))
      track(saved, option)
      vm.form.reset()
      // The detail leads back to where this form was opened, or to where it led before.
      const { back: from, params: left } = decodeParams(wayBack)
      const isCreator = vm.page.data!.event?.is_creator ?? true
      void commonUtils.goToState(CALENDAR_EVENT_DETAIL, {
        ...isCreator ? { event_id: saved.id, ...saved.interval && { recurring: true, event_datetime: saved.start_datetime } }
          : { event_id, ...isRecurring && { recurring: true, event_datetime } },
        params: from === CALENDAR_EVENT_DETAIL ? left?.params : wayBack, snackbarText: event_id ? 'Changes saved' : 'Event Added',
      }, undefined, undefined, undefined, false, true, { inherit: false })
    } catch (error) {
      vm.apiError = showRefusals(vm.form, error) || failureOf(error,
        'Error in saving event. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
  }

  function track({ status }: CalendarEvent, option?: UpdateOption) {
    const event_type = isRecurring || vm.fields!.is_recurring ? 'Recurring' : 'Single'
    if (!event_id) mixPanelService.trackEvent(ADD_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, { event_type })
    else if (status !== vm.page.data!.event?.status) {
      mixPanelService.trackEvent(CHANGE_STATUS_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT,
        { event_type, status, ...option && { occurrences: OCCURRENCES[option] } })
    }
  }

  function back() {
    const leave = () => { void commonUtils.goBackToState(wayBack, CALENDAR_EVENT_DETAIL) }
    if (vm.form.dirty || checkUnsavedForms.checkKinfoldPageData()) commonUtils.openNavigationModal().result.then(leave, () => {})
    else leave()
  }

  return vm
}
export type CalendarEventAddEditCtrl = ReturnType<typeof CalendarEventAddEditCtrl>
