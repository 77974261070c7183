import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import type { CareOptions } from '@/modules/find_care/schedulingRecords'
import type { FreeTime, SlotQuery } from '@/modules/my_doctors/appointments/appointmentSlot'
import { getProviderPracticePhoneNumber } from '../commonUtils/text/getProviderPracticePhoneNumber'
import { updatePhoneNumberFormat } from '../commonUtils/text/updatePhoneNumberFormat'
import type { DatePickerOptions } from '../date_picker/dateOptions'
import { closedDays, dayOf, offerOf, readSlots } from './slots'

export interface BookingPlace { id?: number, name?: string, phone?: string, practicePhone?: string }

export interface Booking {
  /** Empty for urgent care, whose reasons stand for its places. */
  providerId?: number | string
  provider: { name?: string, profileImage?: string | null, npi?: string, speciality?: string, phone?: string }
  place?: BookingPlace
  places?: BookingPlace[]
  /** What the visit can be for. An appointment that is moved keeps its reason. */
  reasons?: CareOptions
  reason?: { text?: string, code?: string }
  /** An instant: the first day to look at. */
  nextAvailableAppointment?: string
  isUrgentCare?: boolean
  /** Above the times, with their zone for "[[timezoneAbbr]]". */
  title?: string
  helperText?: string
  mixPanelParentEvent: string
  /** Every reason is told in the member's own words, too, not just "Other". */
  asksForContext?: boolean
  /** No earlier day can be chosen, such as "2027-01-05". */
  earliestDay?: string
  /** Only so many times of a day are offered, drawn anew for each day. */
  countOfDay?: () => number
  /** In place of the ordinary words when there is no time at all, and where the link in them leads. */
  noTimes?: Markup
  followNoTimes?: () => void
  /** In place of a message when the times can't be loaded. */
  onFailure?: () => void
}

/** What the member has chosen, for the booking. */
export interface SlotSelection {
  time: FreeTime
  visitReasonText: string
  visitReasonCode: string
  isInPerson: boolean
  appointmentContext: string
}

const {
  APPOINTMENT_MAX_DURATION_IN_DAYS: HORIZON, errorMessageCatalog: { noAppointmentSlotAvailableError }, GENERAL_VELMONT_PHONE,
  ISO_DATE_FORMAT, MEMBER_DEFAULT_TIMEZONE,
} = OV_CONSTANTS
const OTHER = 'Other'
const IN_PERSON = 'In Person'
const VIDEO = 'E-Visit'
const COUNT = 200
/** The practices have room for so many characters. */
const CONTEXT = 40
/** So many times are read at a glance. */
const FEW = 6

/** Reason, way, day and time of a visit. It lives as long as its dialog, so that the way back keeps every choice. */
export function bookAppointmentCtrl(booking: Booking) {
  const { commonUtils, doctorsService, mixPanelService } = Orvia.services
  const newest = latest()
  const isMove = !booking.reasons
  const atClinic = (instant?: string) => moment.utc(instant).tz(MEMBER_DEFAULT_TIMEZONE).format(ISO_DATE_FORMAT)
  const firstDay = () => booking.earliestDay ?? atClinic(booking.nextAvailableAppointment)
  const phone = getProviderPracticePhoneNumber({
    providerPhone: booking.provider.phone, practiceLocations: booking.place ? [booking.place] : booking.places,
    fallbackPhoneNumber: GENERAL_VELMONT_PHONE,
  })!
  const callLink = { aTag: markup`<a href="tel:${phone}">`, practicePhoneNumber: updatePhoneNumberFormat(phone) }

  const vm = reactive({
    booking, isMove, maxContext: CONTEXT,
    screen: 'main' as 'main' | 'date' | 'reason',
    reason: booking.reason?.text, isInPerson: undefined as boolean | undefined, context: '',
    day: firstDay(), pickedDay: undefined as moment.Moment | undefined,
    times: [] as FreeTime[], time: undefined as FreeTime | undefined, count: Infinity, showsAll: false,
    closed: new Set<string>(),
    isLoading: false,
    /** There is no day to choose from. */
    notice: undefined as Markup | undefined,
    failure: undefined as Markup | undefined,
    isOverbooked: false,
    ofDay: computed((): FreeTime[] => vm.times.filter((one) => dayOf(one) === vm.day).slice(0, vm.count)),
    hasMore: computed((): boolean => !booking.countOfDay && vm.ofDay.length > FEW),
    shownTimes: computed((): FreeTime[] => vm.hasMore && !vm.showsAll ? vm.ofDay.slice(0, FEW) : vm.ofDay),
    offersBoth: computed((): boolean => !!ways()[IN_PERSON] && !!ways()[VIDEO]),
    needsContext: computed((): boolean => !isMove && !!vm.reason && (!!booking.asksForContext || vm.reason === OTHER)),
    code: computed((): string | undefined =>
      isMove ? booking.reason?.code : vm.isInPerson === undefined ? undefined : ways()[vm.isInPerson ? IN_PERSON : VIDEO]?.code),
    isTooFar: computed((): boolean => !isMove && moment(vm.day).diff(moment(), 'days') > HORIZON),
    limits: computed((): DatePickerOptions => ({
      minDate: moment(booking.earliestDay ?? atClinic()),
      maxDate: booking.isUrgentCare && vm.times.length ? moment(dayOf(vm.times.at(-1)!)) : moment().add(HORIZON, 'days'),
      dateDisabled: (day: moment.Moment) => vm.closed.has(day.format(ISO_DATE_FORMAT)),
    })),
    isComplete: computed((): boolean => !!vm.time && !vm.isTooFar && !!vm.code && (!vm.needsContext || (!!vm.context && vm.context.length <= CONTEXT))),
    /** What was on offer at first, for analytics. */
    offered: undefined as object | undefined,
    openCalendar: () => Object.assign(vm, { screen: 'date', pickedDay: moment(vm.day) }),
    track, chooseReason, chooseWay, chooseDay, load, choose, toggleAll, selection,
  })

  function ways(): CareOptions[string] { return booking.reasons?.[vm.reason ?? ''] ?? {} }
  function track(event: string, properties?: object) {
    mixPanelService.trackEvent(booking.mixPanelParentEvent + event, properties as Record<string, unknown>)
  }

  /** The free days of one reason say nothing of another's. */
  function restart() {
    Object.assign(vm, {
      day: firstDay(), times: [], time: undefined, notice: undefined, failure: undefined, isOverbooked: false, showsAll: false,
    })
    vm.closed.clear()
    if (vm.code) return void load()
    // What is still on its way tells of another reason.
    void newest(Promise.resolve())
    vm.isLoading = false
  }

  function chooseReason(reason: string) {
    track('Selected Reason for Visit', { value: reason })
    Object.assign(vm, { reason, context: '', screen: 'main', isInPerson: undefined })
    const { [IN_PERSON]: inPerson, [VIDEO]: video } = ways()
    if (!inPerson !== !video) vm.isInPerson = !!inPerson
    restart()
    if (inPerson || video) return
    const { name, npi, profileImage, speciality } = booking.provider
    commonUtils.openCallToScheduleModal(
      { name, npi, speciality, profileImage: profileImage ?? undefined }, 'modalityPhoneCall', 'physician',
      booking.place?.phone || booking.place?.practicePhone || phone, booking.mixPanelParentEvent, updatePhoneNumberFormat as never)
  }

  function chooseWay(isInPerson: boolean) {
    track(`Would you like to have this visit in-person or via video? - Clicked ${isInPerson ? 'In-person' : 'Video'}`)
    if (vm.isInPerson === isInPerson) return
    vm.isInPerson = isInPerson
    restart()
  }

  function chooseDay(day: moment.MomentInput) {
    const text = moment(day).format(ISO_DATE_FORMAT)
    vm.screen = 'main'
    if (text === vm.day) return
    track('Selected Date', { value: moment(day).format('ddd. MMM DD, YYYY') })
    Object.assign(vm, { day: text, time: undefined, showsAll: false })
    // Urgent care has told all its times at once.
    if (!booking.isUrgentCare && !vm.isTooFar) void load()
  }

  async function load() {
    const asked = vm.day
    Object.assign(vm, { isLoading: true, notice: undefined, failure: undefined })
    const code = vm.code
    const query: SlotQuery = booking.isUrgentCare ? { solv: true, location_id: code } : {
      provider: booking.providerId, visit_reason_code: code, start_date: asked, practice_location: booking.place?.id,
      return_count: COUNT,
    }
    try {
      vm.times = readSlots(await newest(doctorsService.getAppointmentProviderSlots(query)))
      for (const day of closedDays(asked, vm.times)) vm.closed.add(day)
      vm.offered ??= offerOf(asked, vm.times)
      // A day without a free time leads on to the next one that has some.
      vm.count = booking.countOfDay?.() ?? Infinity
      if (!vm.ofDay.length && vm.times[0]) vm.day = dayOf(vm.times[0])
      if (!vm.times.length) vm.notice = booking.noTimes ?? noTimes()
      vm.time = vm.isOverbooked ? undefined : vm.times.find(({ UTCSlot }) => UTCSlot === vm.time?.UTCSlot)
    } catch (error) {
      const isNone = refusalsOf(error)[''] === noAppointmentSlotAvailableError
      const hadTimes = vm.closed.size > 0 || vm.times.length > 0
      Object.assign(vm, { times: [], time: undefined })
      if (!isNone) {
        booking.onFailure?.()
        vm.failure = translateMarkup(
          'We’re sorry, an error occured while loading times. Either try again by selecting another date or call the practice at [[aTag]][[practicePhoneNumber]][[aTagEnd]] to book instead.', callLink)
      } else if (!hadTimes) vm.notice = booking.noTimes ?? noTimes()
    }
    vm.isLoading = false
  }
  const noTimes = () => translateMarkup(
    'We’re sorry, no appointments of this type are available. Please call the practice at [[aTag]][[practicePhoneNumber]][[aTagEnd]] to book instead.', callLink)

  function choose(time: FreeTime) {
    track(booking.countOfDay ? 'Selected Time' : 'Clicked Time', { value: time.display_time })
    Object.assign(vm, { time, isOverbooked: false })
  }
  function toggleAll() {
    vm.showsAll = !vm.showsAll
    mixPanelService.trackEvent(`Clicked ${vm.showsAll ? 'See more' : 'Show less'} available times`)
  }

  function selection(): SlotSelection {
    const { code = '', context, isInPerson = false, reason = '', time } = vm
    return {
      time: time as FreeTime, visitReasonText: reason, visitReasonCode: code, isInPerson, appointmentContext: context,
    }
  }

  if (isMove) void load()
  return vm
}
export type BookAppointmentCtrl = ReturnType<typeof bookAppointmentCtrl>
