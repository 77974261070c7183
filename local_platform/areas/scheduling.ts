/*
 * Answers the requests around booking a visit: open times, questions that lead to the right care,
 * patient registration and the booking itself. Slots go out in UTC, and book reads the chosen one
 * back in UTC. Listing and booking both check times through freeWith with the same provider or
 * facility ids. A finished booking goes into the list from appointmentsOf, where register can
 * later find it by id and add visitor details. What cannot be served leaves as a thrown Refusal.
 */
import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type {
  BookAppointmentPayload, BookedAppointment, BookedDoses, CareOptions, MemberRegistrationPayload, MemberRegistrationResult,
  ProtocolQuestion, ProtocolRequest, ProtocolResponse,
} from '@/shared/records/schedulingRecords'
import type { AppointmentSlot } from '@/shared/records/appointmentSlot'
import { facilities, freeSpots, freeTimes, providers } from '../careDirectory'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { physicians } from '../world'
import { appointmentsOf, atPractice, completeRegistration, freeWith, vaccineStatus, withProvider } from './appointments'
import { doneAt, EYE_EXAM } from './journeys'

const {
  APPOINTMENT_MODALITY, APPOINTMENT_STATUS, appointmentTypes, errorMessageCatalog, settings: { BAD_REQUEST }, VACCINATION_APPOINTMENT_STATUS,
} = OV_CONSTANTS
const refused = (data: unknown) => new Refusal(BAD_REQUEST, { data })

// Free times

const NO_SLOTS = 'TRAVEL'
/**
 * Looks just at the entry before, so the times must be in ascending order. Position 0 counts as
 * the first of its day, which also avoids reading before the array.
 */
const isFirstOfDay = (times: moment.Moment[], at: number) => !at || !times[at]!.isSame(times[at - 1], 'day')
/**
 * The date can differ from the local one: 20:00 at five hours behind UTC becomes 01:00:00 on the
 * next date. utc() changes the moment it is called on, so without the clone the caller's own times
 * would switch zone.
 */
const slotOf = (physician: number) => (time: moment.Moment): AppointmentSlot => {
  const [date, clock] = time.clone().utc().format('YYYY-MM-DD HH:mm:ss').split(' ')
  return {
    date, time: clock, facility_code: 'BHM', department: 12, session: `${physician}-${date}`, session_start_time: '08:00:00',
    slot_type: 'OFFICE', physician,
  }
}
/** Urgent care has its own field names. */
const spotOf = (time: moment.Moment): AppointmentSlot => {
  const { date: appointment_date, time: appointment_time } = slotOf(0)(time)
  return { appointment_date, appointment_time }
}

/**
 * Accepts the id or the npi, because slots carry the first and protocol hands out the second. Both
 * sides become text, as query values are strings.
 */
const providerOf = (id: unknown) => providers.find((one) => [String(one.id), one.npi].includes(String(id)))
const facilityOf = (code: unknown) => facilities.find((one) => one.code === code)

function slots(asked: Asked, oneADay = false): AppointmentSlot[] {
  const { location_id, provider, return_count = '200', start_date = '', visit_reason_code } = asked.query
  const facility = facilityOf(location_id)
  const physician = providerOf(provider)?.id ?? providers[0]!.id
  // Requests for vaccination times name no provider, so the answer has the same times for two providers.
  const ways = (facility ? [facility.id] : provider ? [physician] : [physician, providers[1]!.id])
    .map((id) => ({ isFree: freeWith(asked, id), write: facility ? spotOf : slotOf(id) }))
  // A known facility wins over a provider. With neither named, the candidate times come from the
  // first provider's calendar, and a time stays if at least one of the two providers is free. The
  // code of Travel Vaccines leaves nothing, which leads to the refusal below.
  const free = (visit_reason_code === NO_SLOTS ? [] : facility ? freeSpots(facility) : freeTimes(physician))
    .filter((time) => ways.some(({ isFree }) => isFree(time)))
  // Comparing as text works because YYYY-MM-DD sorts in date order. The test of at must stand
  // before isFirstOfDay, which would otherwise be asked about position -1 and fail on a missing
  // moment.
  const wanted = free.filter((time, at) =>
    time.format('YYYY-MM-DD') >= start_date && (!oneADay || !at || isFirstOfDay(free, at - 1)))
  if (!wanted.length) throw refused(errorMessageCatalog.noAppointmentSlotAvailableError)
  // The limit counts slots, not times. If two providers are both free at 150 times, 300 slots
  // arise, and the default of 200 keeps the first 100 times.
  return wanted.flatMap((time) => ways.flatMap(({ isFree, write }) => isFree(time) ? write(time) : [])).slice(0, Number(return_count))
}

// Questions that find the right care

const questions: ProtocolQuestion[] = [
  { id: 'AT1', type: 'boolean', message: 'Have you been seen at this practice in the last three years?' },
  { id: 'AT2', type: 'list', message: 'What would you like to be seen for?', possible_answers: ['Check-up', 'New symptoms', 'Follow-up'] },
  { id: 'AT3', type: 'range', message: 'For how many days have you felt this way?', possible_answers: [0, 60] },
  { id: 'AT4', type: 'age', message: 'What is the patient’s date of birth?', possible_answers: [0, 1_440] },
]
const inPerson = (code: string) => ({ 'In Person': { code } })
const reasons: CareOptions = {
  'Annual Physical': inPerson('PHYS'),
  'Follow-up': { ...inPerson('FU'), 'E-Visit': { code: 'FUV' } },
  'New Patient Visit': inPerson('NEW'),
  'Travel Vaccines': inPerson(NO_SLOTS),
  'Other': { ...inPerson('OTH'), 'E-Visit': { code: 'OTHV' } },
}
const { hale, sloan, whitcomb } = physicians
/**
 * An empty object is not nullish, so the fallback to the general reasons in protocol does not
 * apply to whitcomb, who offers no reasons.
 */
const reasonsOf: Record<number, CareOptions> = {
  [sloan.id]: { 'Follow-up': { 'Phone Call': { code: 'PHONE' } } }, [whitcomb.id]: {},
}
/** Urgent-care reasons have the place's code, which leads to its free spots. */
const urgentReasons = (code: string): CareOptions =>
  ({ 'Cold or Flu': inPerson(code), 'Injury': inPerson(code), 'Other': inPerson(code) })
const vaccinations: CareOptions = { 'COVID-19 Vaccine': inPerson('VAC1') }

function protocol({ body, query }: Asked): ProtocolResponse {
  const { current_protocol, location_id, past_protocols = [], practice_location, provider } = body as ProtocolRequest
  const facility = facilityOf(location_id)
  const isVaccinating = facilities.find(({ id }) => id === Number(practice_location))?.name.includes('Vaccination')
  const physician = providerOf(provider) ?? providers[0]!
  const npi = facility ? facility.code : physician.npi
  if (query.is_physician_recommended) {
    if (facility) return { care_options: facility.name.includes('Telehealth') ? {} : urgentReasons(facility.code) }
    return { care_options: isVaccinating ? vaccinations : reasonsOf[physician.id] ?? reasons }
  }
  // The number of answers is the index of the next question, so no progress is stored here. Two
  // past protocols and a current question give 3, which asks AT4; with three past ones the index
  // is 4, no question is there, and the recommendation follows. Facilities and vaccination sites
  // ask just AT2, so one answer is enough.
  const answered = past_protocols.length + (current_protocol?.question ? 1 : 0)
  const asked = facility || isVaccinating ? questions.slice(1, 2) : questions
  if (asked[answered]) return { next_protocol: asked[answered] }
  return { npi, recommended_providers: physician.id === hale.id ? [physicians.ortiz.npi] : [npi] }
}

// Patient and appointment

/** Several patients have this last name. */
const MANY = 'Match'
const patientOf = (name: string) =>
  ({ mrn: `MRN-${name.toUpperCase()}`, local_ids: [{ id: '4471', type: 'local' }] })

function register(asked: Asked) {
  const { body, member, query } = asked
  if ((body as unknown as MemberRegistrationPayload).last_name === MANY) throw refused([errorMessageCatalog.MultiMatchError])
  // For a vaccination, the patient's details follow after the booking.
  const booked = appointmentsOf(asked).find(({ id }) => String(id) === query.appointment_id)
  // Changes the stored booking in place. Fields in the body replace earlier ones of the same name,
  // and the rest stay.
  if (booked) booked.visitor_data = { ...booked.visitor_data, ...body }
  return patientOf(member.name)
}

/** The first time of each day is refused, as if somebody else had taken it. */
function book(asked: Asked): BookedAppointment {
  const { body } = asked
  const { appointment_type, slot, visit_reason_code, visit_reason_text, ...booking } = body as unknown as BookAppointmentPayload
  const isUrgent = appointment_type === appointmentTypes.urgentCare
  // The physician key tells the two payloads apart. With it, the place is found by numeric id in
  // practice_location; without it, by the code in facility_id.
  const physician = 'physician' in booking ? providerOf(booking.physician) ?? providers[0]! : undefined
  const place = 'physician' in booking
    ? facilities.find((one) => one.id === Number(booking.practice_location)) : facilityOf(booking.facility_id)
  const time = moment.utc(slot)
  const free = physician ? freeTimes(physician.id) : freeSpots(place!)
  // A time that is not in the list gives -1, and then freeWith alone decides. With 9:00, 9:30 and
  // 10:00 on one day, 9:00 is refused as the first, while 9:30 passes if freeWith agrees.
  const at = free.findIndex((one) => one.isSame(time))
  if (!freeWith(asked, (physician ?? place)?.id)(time) || (at >= 0 && isFirstOfDay(free, at))) {
    const { overbookErrorCheckString, urgentCareOverbookingErrorCheckString } = errorMessageCatalog
    throw refused({ api_error: isUrgent ? urgentCareOverbookingErrorCheckString : [overbookErrorCheckString] })
  }
  const id = asked.platform.newId()
  // This has to be the stored list and not a copy, or register could not find the booking. Nothing
  // is added before the checks above have passed.
  appointmentsOf(asked).push({
    id, slot: time.toISOString(), visit_reason_code, visit_reason_text, appointment_type, is_new_appointment: true, show_previsit_form: true,
    vaccine_cancellation_allowed: appointment_type === appointmentTypes.covid19Vaccines,
    appointment_status: isUrgent ? APPOINTMENT_STATUS.PENDING : APPOINTMENT_STATUS.CONFIRMED,
    physician: physician ? withProvider(physician) : null,
    practice_location: place && atPractice(place),
    ...'physician' in booking ? {
      visitor_data: booking.visitor_data, appointment_context: booking.appointment_context,
      appointment_modality: booking.appointment_modality ?? APPOINTMENT_MODALITY.IN_PERSON, facility_code: booking.facility_code,
      appointment_for_self: !booking.is_booking_for_unregistered_member,
      member: `${booking.visitor_data.first_name} ${booking.visitor_data.last_name}`,
    } : {
      visitor_data: booking, appointment_modality: APPOINTMENT_MODALITY.IN_PERSON,
      appointment_for_self: !booking.is_booking_for_someone_else, member: `${booking.first_name} ${booking.last_name}`,
    },
  })
  return { id, slot, visit_reason_code, visit_reason_text }
}

export const scheduling: Handlers = {
  'appointments.get_slot': { GET: (asked) => slots(asked) },
  'appointments.get_randomize_slot': { GET: (asked) => slots(asked, true) },
  'appointments.visit_reasons': { GET: () => Object.keys(reasons).map((reason, at) => ({ id: at + 1, reason })) },
  'appointments.appointmentProtocol': { POST: protocol },
  'appointments.registerAppointmentMember': { POST: register, PUT: completeRegistration },
  'appointments.getUserEmpi': {
    POST: (asked): MemberRegistrationResult | BookedDoses => {
      const { dose_one, dose_two } = vaccineStatus(asked)
      // A first dose that ended as a no-show is left out of the answer, as if not taken. The
      // second dose is passed on whatever its status.
      const isTaken = dose_one && dose_one.appointment_status !== VACCINATION_APPOINTMENT_STATUS.NO_SHOW
      return { ...patientOf(asked.member.name), ...isTaken && { dose_one }, ...dose_two && { dose_two } }
    },
  },
  'appointments.scheduleAppointment': {
    POST: (asked) => {
      // Booking comes first, because a refusal thrown here must keep doneAt from running.
      const booked = book(asked)
      const isEyeDoctor = providerOf(asked.body.physician)?.specialities.includes('Ophthalmology')
      return isEyeDoctor ? doneAt(asked, EYE_EXAM, booked) : booked
    },
  },
}
