import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import { refusalOf } from '@/core/rest/refusals'
import { isCalled } from '@/core/texts/isCalled'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { isExpected } from '../commonUtils/errors/expectedStatuses'
import { dateErrors } from '../date_picker/dateOptions'
import type { DatePickerOptions } from '../date_picker/dateOptions'
import type { FreeTime, SlotQuery } from '../records/appointmentSlot'
import type { CareOptions } from '../records/schedulingRecords'
import { practicePhone, shownPracticePhone } from './practicePhone'
import { searchSection } from './searchSection'
import { closedDays, dayOf, offerOf, readSlots } from './slots'

export interface BookingPlace {
  id?: number
  name?: string
  /** Its address, in few words. */
  lines?: string[]
  phone?: string
  practicePhone?: string
}

export interface Booking {
  /** Empty for urgent care, where the reason's code is the location's id. */
  providerId?: number | string
  provider: { name?: string, profileImage?: string | null, npi?: string, speciality?: string, phone?: string }
  place?: BookingPlace
  places?: BookingPlace[]
  /** Reasons to choose from. Missing when an appointment is moved, which keeps its `reason`. */
  reasons?: CareOptions
  reason?: { text?: string, code?: string }
  /** ISO time from whose day on free times are searched. Empty if unknown. */
  nextAvailableAppointment?: string | null
  isUrgentCare?: boolean
  /** Heading above the times; "[[timezoneAbbr]]" becomes their time zone. */
  title?: string
  helperText?: string
  mixPanelParentEvent: string
  /** Asks for a description of the visit with every reason, not just "Other". */
  asksForContext?: boolean
  /** The first day that can be chosen, such as "2027-01-05". */
  earliestDay?: string
  /** The most free times to offer per day. Called whenever times are loaded. */
  countOfDay?: () => number
  /** Replaces the usual notice when no time is free. `followNoTimes` follows its link. */
  noTimes?: Markup
  followNoTimes?: () => void
  /** Runs when the times can't be loaded, to end the booking. */
  onFailure?: () => void
}

interface SlotSelection {
  time: FreeTime
  visitReasonText: string
  visitReasonCode: string
  isInPerson: boolean
  appointmentContext: string
}

const {
  APPOINTMENT_MAX_DURATION_IN_DAYS: HORIZON, errorMessageCatalog: { noAppointmentSlotAvailableError }, ISO_DATE_FORMAT,
  MEMBER_DEFAULT_TIMEZONE,
} = OV_CONSTANTS
const IN_PERSON = ['In Person', 'In-person']
const VIDEO = ['E-Visit', 'Video Visit']
const COUNT = 200
/** How many characters practices accept. */
const CONTEXT = 40
/** Times shown before "See more". */
const FEW = 6

/** The free times for one reason, from the day `from` on. */
interface FreeTimes { from: string, times: FreeTime[], count: number }

/** Chooses a visit's reason, way (in person or video), day and time. */
export function bookAppointmentCtrl(booking: Booking) {
  const { commonUtils, doctorsService, mixPanelService } = Orvia.services
  const isMove = !booking.reasons
  /** Whether the place takes no bookings any more. Appointments can't move to another place, so there are no times. */
  const isPlaceGone = isMove && !booking.isUrgentCare && !booking.place
  const atClinic = (instant?: string | null) => moment.utc(instant || undefined).tz(MEMBER_DEFAULT_TIMEZONE).format(ISO_DATE_FORMAT)
  /** The first day to search: `earliestDay`, else the day of `nextAvailableAppointment`, or today if that has passed. */
  const firstDay = () => booking.earliestDay ?? [atClinic(), atClinic(booking.nextAvailableAppointment)].sort()[1]!
  const phone = practicePhone(booking.place, booking.places, booking.provider.phone)
  const shownPhone = phone && shownPracticePhone(phone, booking)
  const callLink = phone && { aTag: markup`<a href="tel:${phone}">`, practicePhoneNumber: shownPhone }

  const vm = reactive({
    booking, isMove, maxContext: CONTEXT,
    screen: 'main' as 'main' | 'date' | 'reason',
    reason: booking.reason?.text, isInPerson: undefined as boolean | undefined, context: '',
    wantedDay: firstDay(), isExact: false, pickedDay: undefined as moment.Moment | undefined,
    /** `UTCSlot` of the chosen time. */
    slot: undefined as string | undefined, showsAll: false, isOverbooked: false,
    free: loading(findFreeTimes),
    /** Days without a free time, by reason code. A code has no entry while the platform finds no times at all. */
    closed: {} as Record<string, Set<string>>,
    /** The first day with free times, counted from `firstDay()`. Undefined if there is none. */
    firstFree: undefined as string | undefined,
    times: computed((): FreeTime[] => vm.free.data?.times ?? []),
    /**
     * The day whose times show: the wanted day or, if it has no free times, the
     * next that has. With `isExact` the wanted day shows even without times.
     */
    day: computed((): string => {
      const isLeadingOn = !vm.isExact && vm.free.data?.from === vm.wantedDay && !vm.times.some((one) => dayOf(one) === vm.wantedDay)
      return isLeadingOn && vm.times[0] ? dayOf(vm.times[0]) : vm.wantedDay
    }),
    ofDay: computed((): FreeTime[] => vm.times.filter((one) => dayOf(one) === vm.day).slice(0, vm.free.data?.count)),
    hasMore: computed((): boolean => !booking.countOfDay && vm.ofDay.length > FEW),
    /** Always includes the chosen time. */
    shownTimes: computed((): FreeTime[] => vm.hasMore && !vm.showsAll
      ? vm.ofDay.filter(({ UTCSlot }, at) => at < FEW || UTCSlot === vm.slot) : vm.ofDay),
    time: computed((): FreeTime | undefined => vm.ofDay.find(({ UTCSlot }) => UTCSlot === vm.slot)),
    offersBoth: computed((): boolean => !!way(IN_PERSON) && !!way(VIDEO)),
    needsContext: computed((): boolean => !isMove && (!!booking.asksForContext || isCalled(vm.reason, 'Other'))),
    code: computed((): string | undefined =>
      isMove ? booking.reason?.code ?? '' : vm.isInPerson === undefined ? undefined : way(vm.isInPerson ? IN_PERSON : VIDEO)?.code),
    /** Whether the day is too far ahead to be booked here. The first free day never is. */
    isTooFar: computed((): boolean => !isMove && ![firstDay(), vm.firstFree].includes(vm.wantedDay) && moment(vm.day).diff(moment(), 'days') > HORIZON),
    limits: computed((): DatePickerOptions => ({
      minDate: moment(booking.earliestDay ?? atClinic()),
      maxDate: booking.isUrgentCare && vm.times.length ? moment(dayOf(vm.times.at(-1)!)) : moment.max(moment().add(HORIZON, 'days'), moment(vm.firstFree)),
      dateDisabled: (day: moment.Moment) => !!vm.closed[vm.code!]?.has(day.format(ISO_DATE_FORMAT)),
    })),
    /** For a new visit, days after `maxDate` can be picked: the member is then told to call. */
    mayPickDay: computed((): boolean => !dateErrors(vm.pickedDay ?? null, isMove ? vm.limits : { ...vm.limits, maxDate: undefined }).length),
    /**
     * Whether any day may have free times. For urgent care the list covers all days. For other
     * visits a missing entry in `closed` means that none has; with `countOfDay` any day may.
     */
    hasDays: computed((): boolean => booking.isUrgentCare ? !!vm.times.length : !!vm.closed[vm.code!] || !!booking.countOfDay),
    notice: computed((): Markup | undefined => vm.free.isLoading || !vm.free.data || vm.hasDays ? undefined : booking.noTimes ?? (callLink ? translateMarkup(
      'We’re sorry, no appointments of this type are available. Please call the practice at [[aTag]][[practicePhoneNumber]][[aTagEnd]] to book instead.', callLink)
      : translateMarkup('We’re sorry, no appointments of this type are available. Please call the practice to book instead.'))),
    failure: callLink ? translateMarkup(
      'We’re sorry, an error occured while loading times. Either try again by selecting another date or call the practice at [[aTag]][[practicePhoneNumber]][[aTagEnd]] to book instead.', callLink)
      : translateMarkup('We’re sorry, an error occured while loading times. Either try again by selecting another date or call the practice to book instead.'),
    isComplete: computed((): boolean => !!vm.time && !vm.isTooFar && !!vm.code && (!vm.needsContext || (!!vm.context && vm.context.length <= CONTEXT))),
    /** What was on offer at first, for analytics. */
    offered: undefined as object | undefined,
    openCalendar: () => Object.assign(vm, { screen: 'date', pickedDay: moment(vm.day) }),
    back, track, chooseReason, chooseWay, chooseDay, choose, chooseAgain, toggleAll, selection,
  })
  // `onFailure` ends the dialog. Members who have only lost their time to somebody else can try again instead.
  watch(() => vm.free.error, (error) => { if (error && !isExpected(error) && !vm.isOverbooked) booking.onFailure?.() })

  function way(names: string[]) {
    return Object.entries(booking.reasons?.[vm.reason ?? ''] ?? {}).find(([name]) => isCalled(name, ...names))?.[1]
  }
  function track(event: string, properties?: object) {
    mixPanelService.trackEvent(booking.mixPanelParentEvent + event, properties as Record<string, unknown>, false, undefined, searchSection())
  }

  async function findFreeTimes(): Promise<FreeTimes | undefined> {
    const { code, wantedDay: from } = vm
    if (code === undefined) return
    const query: SlotQuery = booking.isUrgentCare ? { solv: true, location_id: code } : {
      provider: booking.providerId, visit_reason_code: code || undefined, start_date: from,
      practice_location: booking.place?.id, return_count: COUNT,
    }
    const answer = isPlaceGone ? undefined : await doctorsService.getAppointmentProviderSlots(query).catch((error: unknown) => {
      if (refusalOf(error) !== noAppointmentSlotAvailableError) throw error
    })
    // The platform's days are in UTC and begin on the evening before at the clinic, so times before the day `from` are dropped.
    const times = readSlots(answer ?? []).filter((one) => booking.isUrgentCare || dayOf(one) >= from)
    if (from === firstDay() && code === vm.code) vm.firstFree = times[0] && dayOf(times[0])
    // A refusal, without `answer`, means that no day has free times, so `closed`
    // gets no entry. After an empty list the member can still try other days.
    if (answer) vm.closed[code] = new Set([...vm.closed[code] ?? [], ...closedDays(from, times)])
    if (times.length) vm.offered ??= offerOf(from, times)
    return { from, times, count: booking.countOfDay?.() ?? Infinity }
  }

  function restart() {
    Object.assign(vm, { wantedDay: firstDay(), isExact: false, slot: undefined, isOverbooked: false, showsAll: false })
    void vm.free.load()
  }

  function back() {
    if (vm.screen === 'reason') track('Appointment Reason - Clicked Back')
    vm.screen = 'main'
  }

  function chooseReason(reason: string) {
    track('Selected Reason for Visit', { value: reason })
    Object.assign(vm, { reason, screen: 'main', isInPerson: undefined })
    const [inPerson, video] = [way(IN_PERSON), way(VIDEO)]
    if (!inPerson !== !video) vm.isInPerson = !!inPerson
    restart()
    if (inPerson || video) return
    const { name, npi, profileImage, speciality } = booking.provider
    commonUtils.openCallToScheduleModal(
      { name, npi, speciality, profileImage: profileImage ?? undefined }, 'modalityPhoneCall', 'physician',
      phone, booking.mixPanelParentEvent, () => shownPhone!)
  }

  function chooseWay(isInPerson: boolean) {
    track(`Would you like to have this visit in-person or via video? - Clicked ${isInPerson ? 'In-person' : 'Video'}`)
    if (vm.isInPerson === isInPerson) return
    Object.assign(vm, { isInPerson, closed: {} })
    restart()
  }

  function chooseDay(day: moment.MomentInput, isPicked = false) {
    const text = moment(day).format(ISO_DATE_FORMAT)
    vm.screen = 'main'
    // Vaccinations report only which button was pressed, not the date.
    if (!booking.countOfDay) track('Selected Date', { value: moment(day).format('ddd. MMM DD, YYYY') })
    if (text === vm.day) return
    Object.assign(vm, { wantedDay: text, isExact: isPicked || text < vm.day, slot: undefined, showsAll: false, isOverbooked: false })
    // Urgent care has all its times already, unless loading them failed.
    if (!(booking.isUrgentCare && vm.free.data) && !vm.isTooFar) void vm.free.load()
  }

  function choose({ display_time: value, UTCSlot: slot }: FreeTime) {
    track(booking.countOfDay ? 'Selected Time' : 'Clicked Time', { value })
    Object.assign(vm, { slot, isOverbooked: false })
  }
  /** Reloads the times after somebody else has booked the chosen one. */
  function chooseAgain() {
    Object.assign(vm, { slot: undefined, isOverbooked: true })
    return vm.free.load()
  }
  function toggleAll() {
    vm.showsAll = !vm.showsAll
    mixPanelService.trackEvent(`Clicked ${vm.showsAll ? 'See more' : 'Show less'} available times`)
  }

  function selection(): SlotSelection {
    const { code = '', context, isInPerson = false, needsContext, reason = '', time } = vm
    return {
      time: time as FreeTime, visitReasonText: reason, visitReasonCode: code, isInPerson, appointmentContext: needsContext ? context : '',
    }
  }
  return vm
}
export type BookAppointmentCtrl = ReturnType<typeof bookAppointmentCtrl>
