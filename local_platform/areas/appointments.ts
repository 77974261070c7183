/*
 * Keeps each member's appointments in memory and answers the requests that list, change, cancel
 * and reschedule them. A member's records are made at the first request and held by
 * `platform.own`; handlers then change these same objects in place, so a change shows in every
 * later answer. What goes out passes mostly through `shown`, which copies a record and adds the
 * provider's current name, the favorite mark and a translated status. Vaccine doses are kept apart
 * from appointments and turned into visits when they are needed. The answers to the pre-visit form
 * are also kept per member.
 */
import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type {
  AppointmentPlace, AppointmentRecord, AppointmentVisitor, CancelModalContent, CancelReason, VaccineStatus,
} from '@/shared/records/appointmentRecords'
import type { MenuOptions, PreVisitRegistration } from '@/modules/my_doctors/pre_visit_appointment_sched_form/preVisitRecords'
import type { ImmunizationDose } from '@/modules/my_health/connected_health/dodirUPIService'
import { facilities, freeTimes, nameOf } from '../careDirectory'
import type { SampleProvider } from '../careDirectory'
import { ownOf } from '../careRecords'
import { dependentsOf } from '../dependents'
import { hundreds, manyDoctors } from '../hundreds'
import { extentOf } from '../members'
import type { SampleMember } from '../members'
import { Refusal, wordFor } from '../platform'
import type { Asked, Handlers, Whose } from '../platform'
import { at, home, physicians, practices } from '../world'
import type { Physician, Place } from '../world'
import { cardsOf } from './insurance'

const {
  APPOINTMENT_MODALITY: MODALITY, APPOINTMENT_STATUS: STATUS, appointmentTypes: TYPES, cancelReasonType,
  DROPDOWN_MENU_MAPPING: LISTS, errorMessageCatalog, MEMBER_DEFAULT_TIMEZONE, settings: { BAD_REQUEST, NOT_FOUND },
  UNITED_STATES_CODE, VACCINATION_APPOINTMENT_STATUS: VACCINATION,
} = OV_CONSTANTS
const PAGE = 10

/**
 * `id` and `name` are repeated under several keys because the record type has a field for each.
 * What is left of the place after taking out `id`, `name` and `phone` is spread as the address.
 */
export const atPractice = ({ id, name, phone, ...address }: Place): AppointmentPlace => ({
  ...address, practice_location_id: id, id, name, practice_location_name: name, practice_name: name, phone,
  practice_phone: phone,
})
/**
 * The cast is needed because `nameOf` takes a whole provider, while only the two names are at hand
 * here.
 */
const named = ({ first_name, last_name }: Pick<Physician, 'first_name' | 'last_name'>) =>
  ({ first_name, last_name, full_name: nameOf({ provider: { first_name, last_name } as SampleProvider }) })
/**
 * Only the first speciality goes into the record, so the order of `specialities` decides what an
 * appointment shows.
 */
export const withProvider = ({ id, npi, specialities, ...name }: Physician): AppointmentRecord['physician'] =>
  ({ id, npi, speciality: specialities[0], user: { ...named(name), qualification_codes: ['MD'] } })
/**
 * The contact details come from the member, but the address is the one shared `home`, so all
 * members live at the same place. `sex_at_birth` is the first character of `gender`.
 */
const visitorOf = ({ date_of_birth: dob, email, first_name, gender, last_name, phone }: SampleMember): AppointmentVisitor => ({
  first_name, last_name, dob, email, sex_at_birth: gender[0], phone_number: phone, phone, can_receive_text: true,
  address_1: home.address_line_1, address_2: home.address_line_2, city: home.city, state: home.state, zip: home.zipcode,
  ethnicity: 'N', race: ['B'],
})

/** `time` in the clinics' time zone, `days` from today. */
const clinicTime = (days: number, time: string) =>
  moment.tz(`${moment.tz(MEMBER_DEFAULT_TIMEZONE).add(days, 'days').format('YYYY-MM-DD')}T${time}`, MEMBER_DEFAULT_TIMEZONE)
    .toISOString()

/**
 * A sample gives only what differs from the defaults in `recordOf`. It needs `by` or `where`:
 * without `where`, the visit takes place at the provider's first practice, and without `by`, it
 * has no provider.
 */
type Sample = Omit<Partial<AppointmentRecord>, 'physician'> & { slot: string, by?: Physician, where?: Place }
const urgentCare: Partial<AppointmentRecord> = { appointment_type: TYPES.urgentCare, appointment_status: STATUS.PENDING }
/** For urgent care, the reason for the visit is the place's code. */
const URGENT_CARE = `BHM${practices.urgentCare.id}`
/**
 * Minutes from now. The slot is then cut to the full minute, so a list made at 10:00:40 starts
 * with a visit at 10:20:00.
 */
const URGENT_SOON = 20

/**
 * The keys are the values of a member's `vaccination` that stand for a past visit; `firstDose`
 * looks the status up here.
 */
const FIRST_DOSES = { given: VACCINATION.ARRIVED, missed: VACCINATION.NO_SHOW }
/**
 * With `past`, the visit was 30 days ago with a provider. Without it, the visit is 20 days ahead,
 * has only a place, and gets the status `CONFIRMED` from the defaults in `recordOf`.
 */
function firstDose(past?: keyof typeof FIRST_DOSES): Sample {
  return {
    where: practices.redMountain, visit_reason_text: 'COVID-19 Vaccine', visit_reason_code: 'VAC1', appointment_type: TYPES.covid19Vaccines,
    ...past ? { by: physicians.ortiz, slot: clinicTime(-30, '08:00'), is_past: true, appointment_status: FIRST_DOSES[past] }
      : { slot: clinicTime(20, '08:00'), vaccine_cancellation_allowed: true },
  }
}

/**
 * The order matters: `recordOf` makes ids from positions, so an entry put in the middle shifts the
 * ids of those after it. Members without dependents or without a first dose have fewer entries,
 * and so other ids for the same later visits.
 */
function samples(member: SampleMember): Sample[] {
  const { albright, falk, nambiar, ortiz, rahimi } = physicians
  const done = { appt_status: { status: 'Completed' } }
  // Each reason becomes one completed visit, 24 days apart: the first was 20 days ago, the twelfth
  // 20 + 11 * 24 = 284 days ago. Positions 0, 3, 6 and 9 go to one provider, the rest to the
  // other.
  const past = [
    'Follow-up', 'Blood Pressure Check', 'Annual Physical', 'Skin Check', 'Follow-up', 'Travel Advice', 'Flu Shot', 'Follow-up',
    'Heart Checkup', 'Annual Physical', 'Follow-up', 'Skin Check',
  ]
  return [
    {
      ...urgentCare, where: practices.urgentCare, visit_reason_text: 'Cold or Flu', visit_reason_code: URGENT_CARE,
      slot: moment().add(URGENT_SOON, 'minutes').startOf('minute').toISOString(),
    },
    {
      by: ortiz, slot: clinicTime(1, '09:00'), visit_reason_text: 'Annual Physical', ask_for_attendance_confirmation: true,
      appointment_context: 'I would also like to talk about my sleep', visit_reason_code: 'PHYS',
    },
    { by: rahimi, slot: clinicTime(9, '14:30'), visit_reason_text: 'Blood Pressure Follow-Up', is_new_appointment: true },
    {
      by: albright, slot: clinicTime(12, '11:00'), visit_reason_text: 'Lab Results',
      appointment_modality: MODALITY.VIRTUAL, appointment_context: 'My cholesterol',
    },
    ...dependentsOf(member).slice(0, 1).map(({ full_name }): Sample => ({
      by: falk, slot: clinicTime(17, '10:15'), visit_reason_text: 'Full-Body Skin Check', member: full_name,
      appointment_for_self: false,
    })),
    ...member.vaccination === 'not booked' ? [] : [firstDose(member.vaccination)],
    {
      by: nambiar, slot: clinicTime(24, '13:30'), visit_reason_text: 'New Patient Visit',
      appt_status: { status: 'Bumped (schedule changed by practice)', font_color: 'red' },
    },
    { by: rahimi, slot: clinicTime(30, '09:30'), visit_reason_text: undefined, appointment_type: undefined },
    { ...urgentCare, where: practices.urgentCare, slot: clinicTime(40, '18:15'), visit_reason_text: 'Injury', visit_reason_code: URGENT_CARE },
    ...[48, 62, 76].map((days): Sample => ({ by: ortiz, slot: clinicTime(days, '15:15'), visit_reason_text: 'Follow-up' })),

    { by: rahimi, slot: clinicTime(-13, '09:00'), visit_reason_text: 'Heart Checkup', ...done },
    {
      by: ortiz, slot: clinicTime(-8, '11:00'), visit_reason_text: 'Follow-up', is_cancelled: true,
      appt_status: { status: 'Canceled', font_color: 'red' },
    },
    ...past.map((visit_reason_text, at): Sample =>
      ({ by: at % 3 ? ortiz : rahimi, slot: clinicTime(-20 - at * 24, '10:30'), visit_reason_text, ...done })),
  ]
}

/**
 * `own` is spread last and so wins over every default, even with a value of `undefined`: that is
 * how one sample ends up without an appointment type. It also lets `visitOf` set its own `id` in
 * place of 401 + `at`.
 */
const recordOf = (member: SampleMember, { by, where, ...own }: Sample, at: number): AppointmentRecord => ({
  id: 401 + at, appointment_type: TYPES.primaryCare, appointment_status: STATUS.CONFIRMED, appointment_for_self: true,
  appointment_modality: MODALITY.IN_PERSON, member: `${member.first_name} ${member.last_name}`,
  visit_reason_code: 'FU', facility_code: 'BHM', show_previsit_form: true, visitor_data: visitorOf(member), insurances: [],
  physician: by ? withProvider(by) : null, practice_location: atPractice(where ?? by!.practices[0]!), ...own,
})

/**
 * The days are two apart and odd, from -149 up: index 74 gives yesterday and index 75 tomorrow, so
 * no visit falls on today. Every third one is a physical.
 */
const many = () => hundreds((index): Sample =>
  ({ by: manyDoctors[index], slot: clinicTime(index * 2 - 149, '10:30'), visit_reason_text: index % 3 ? 'Follow-up' : 'Annual Physical' }))

/**
 * Callers push to this array and change its records, so they count on getting the same array each
 * time. Copy it before sorting or changing anything that should not last.
 */
export const appointmentsOf = ({ member, platform }: Whose): AppointmentRecord[] =>
  platform.own(member, 'appointments', () =>
    member.providers === 'none' ? [] : (member.hasHundreds ? many() : samples(member)).map((sample, at) => recordOf(member, sample, at)))

/** Visits with the provider's current name and `favorite`. */
function shown(asked: Asked, all: AppointmentRecord[]) {
  // Providers that the member added or edited live in `added`, not in the appointment, so their
  // names are looked up anew for each answer.
  const { added, favorites } = ownOf(asked.platform, asked.member)
  return all.map(({ appt_status: status, physician, ...visit }): AppointmentRecord => {
    // The status text is translated in a copy. The kept record stays in English, so a later
    // request in another language starts from the same text.
    const one = { ...visit, physician, appt_status: status && { ...status, status: wordFor(asked, status.status ?? '', SPANISH) } }
    if (!physician) return one
    // A provider that the member removed is no favorite, even if the id is still in `favorites`.
    // The name is replaced only if the entry's record has a `user`.
    const { isRemoved, record } = added.find((entry) => entry.record.id === physician.id) ?? {}
    return {
      ...one, physician: {
        ...physician, favorite: favorites.has(physician.id) && !isRemoved,
        ...record && 'user' in record && { user: { ...physician.user, ...named(record.user as Required<typeof record.user>) } },
      },
    }
  })
}

/**
 * Urgent care visits and an upcoming first dose have no provider, so the place's id stands in.
 * `freeWith` must get an id chosen by the same rule.
 */
const givenBy = ({ physician, practice_location }: AppointmentRecord) => (physician ?? practice_location)?.id
/** Returns a check whether a time is free: those that the member has booked with this provider or place are taken until canceled. */
export function freeWith(asked: Asked, id?: number) {
  // The taken times are gathered once, when the check is made; a booking added later needs a new
  // check. Times are compared in milliseconds, because two moment objects for the same instant are
  // not equal under `includes`.
  const booked = appointmentsOf(asked).filter((one) => !one.is_cancelled && givenBy(one) === id).map(({ slot }) => moment(slot).valueOf())
  return (time: moment.Moment) => !booked.includes(time.valueOf())
}

function found(asked: Asked): AppointmentRecord {
  // Kept appointments come first, so when a dose belongs to one of them, the kept record is found
  // and not the visit built from the dose. Ids in the request are strings, hence `String(id)`.
  const one = [...appointmentsOf(asked), ...visitsForDoses(asked)].find(({ id }) => String(id) === asked.ids[0])
  if (!one) throw new Refusal(NOT_FOUND)
  return one
}

function list(asked: Asked) {
  const { asc, is_past, page = '1', physician_id, reason_for_visit_id, year } = asked.query
  // A canceled visit counts as past even if its time is still to come, so it leaves the upcoming
  // list at once. Each filter that the request omits lets everything through. Reason ids start at
  // 1: id 3 means index 2. `filter` returns a new array, so the sort leaves the kept order alone.
  const wanted = appointmentsOf(asked).filter(({ is_cancelled, physician, slot, visit_reason_text }) =>
    (is_past === 'true') === (!!is_cancelled || moment(slot).isBefore())
    && (!physician_id || String(physician?.id) === physician_id) && (!year || slot.startsWith(year))
    && (!reason_for_visit_id || reasonsIn(asked)[Number(reason_for_visit_id) - 1] === visit_reason_text))
    .sort((a, b) => (asc === 'true' ? 1 : -1) * a.slot.localeCompare(b.slot))
  // Page 2 ends at 20 and so holds the entries 10 to 19 of the sorted list. `next` is 3 only if
  // more than 20 match, otherwise `null`, which ends the paging.
  const end = Number(page) * PAGE
  return { results: shown(asked, wanted.slice(end - PAGE, end)), next: wanted.length > end ? Number(page) + 1 : null }
}
/** The filter's ids are indexes of this list, so new reasons are only added at its end. */
function reasonsIn(asked: Asked) {
  const known = asked.platform.own(asked.member, 'visit reasons', () => new Set<string>())
  // A set keeps the place of a value that is added again, so known reasons hold their ids while
  // new ones follow in alphabetical order. Visits without a reason add nothing.
  for (const reason of appointmentsOf(asked).flatMap(({ visit_reason_text }) => visit_reason_text ?? []).sort()) known.add(reason)
  return [...known]
}

// Canceling

const cancelReasons: CancelReason[] = [
  ['SCHEDULE CONFLICT', 'I HAVE A SCHEDULE CONFLICT'], ['FEELING BETTER', 'I AM FEELING BETTER'], ['WRONG PROVIDER', 'I CHOSE THE WRONG PROVIDER'],
  ['TRANSPORTATION', 'I HAVE NO WAY TO GET THERE'], ['OTHER CARE', 'I WENT TO URGENT CARE INSTEAD'],
].map(([reason, display_name], at) => ({
  id: at + 1, reason: reason!, display_name: display_name!, cancel_reason_type: [cancelReasonType.primaryCare, cancelReasonType.covid19Vaccines],
}))
/**
 * The id lies outside 1 to 5, which the other reasons take by their position, because `notice`
 * searches both by id alone.
 */
const URGENT_CARE_REASON: CancelReason =
  { id: 9, reason: 'RESERVED SPOT', display_name: 'RESERVED SPOT', cancel_reason_type: [cancelReasonType.urgentCare] }

const again = { content: 'Schedule a new appointment', style: 'solid', action: 'redirect_find_care' } as const
const toList = { content: 'View my appointments', style: 'light', action: 'appt_list' } as const
/**
 * The keys are the `reason` codes. A reason without an entry, such as `SCHEDULE CONFLICT`, gets
 * the general text in `notice`. The names in braces are not filled in here but sent as they are.
 */
const NOTICES: Record<string, CancelModalContent['details']> = {
  'FEELING BETTER': {
    paragraph1: { content: 'We’re glad that you are feeling better. Your appointment with {provider_full_name} on {appt_date_time} is canceled.' },
    button1: { content: 'Done', style: 'solid', action: 'no_action' },
  },
  'WRONG PROVIDER': {
    paragraph1: { content: 'Your appointment with {provider_full_name} on {appt_date_time} is canceled.' },
    paragraph2: { content: 'Other {specialty} providers near you have free times.', bold: true },
    button1: { ...again, content: 'Find another {specialty} provider' }, button2: toList,
  },
  'TRANSPORTATION': {
    paragraph1: { content: '{patient_full_name}’s appointment on {appt_date_time} is canceled.' },
    paragraph2: { content: 'Dr. {provider_last_name} may see you by video instead.' },
    button1: { content: 'Schedule a virtual visit', style: 'solid', action: 'schedule_virtual_visit' },
    button2: { content: 'Talk to a doctor now', style: 'light', action: 'schedule_evisit' }, button3: toList,
  },
  'RESERVED SPOT': {
    paragraph1: { content: 'Your spot at {provider_full_name} on {appt_date_time} is free for somebody else.' },
    button1: { content: 'Find urgent care', style: 'solid', action: 'redirect_urgent_care' }, button2: toList,
  },
}
/**
 * The keys are whole English texts, so a text changed in `NOTICES` or `cancelReasons` must be
 * changed here too, or it no longer matches its translation. Names in braces must stay the same in
 * both languages.
 */
const SPANISH: Record<string, string> = {
  'Canceled': 'Cancelado', 'Rescheduled': 'Reprogramado',
  'I HAVE A SCHEDULE CONFLICT': 'TENGO OTRO COMPROMISO', 'I AM FEELING BETTER': 'ME SIENTO MEJOR',
  'I CHOSE THE WRONG PROVIDER': 'ELEGÍ AL PROVEEDOR EQUIVOCADO', 'I HAVE NO WAY TO GET THERE': 'NO TENGO CÓMO LLEGAR',
  'I WENT TO URGENT CARE INSTEAD': 'FUI A ATENCIÓN DE URGENCIA',
  'Appointment canceled': 'Cita cancelada',
  'Your appointment with {provider_full_name} on {appt_date_time} is canceled.': 'Se canceló su cita con {provider_full_name} del {appt_date_time}.',
  'We’re glad that you are feeling better. Your appointment with {provider_full_name} on {appt_date_time} is canceled.':
    'Nos alegra que se sienta mejor. Se canceló su cita con {provider_full_name} del {appt_date_time}.',
  '{patient_full_name}’s appointment on {appt_date_time} is canceled.': 'Se canceló la cita de {patient_full_name} del {appt_date_time}.',
  'Your spot at {provider_full_name} on {appt_date_time} is free for somebody else.':
    'Su lugar en {provider_full_name} del {appt_date_time} queda libre para otra persona.',
  'Other {specialty} providers near you have free times.': 'Otros proveedores de {specialty} cerca de usted tienen horas libres.',
  'Dr. {provider_last_name} may see you by video instead.': 'Dr. {provider_last_name} podría atenderle por video.',
  'Schedule a new appointment': 'Programar otra cita', 'Find another {specialty} provider': 'Buscar otro proveedor de {specialty}',
  'Schedule a virtual visit': 'Programar una consulta virtual', 'Talk to a doctor now': 'Hablar con un médico ahora',
  'Find urgent care': 'Buscar atención de urgencia',
}
/**
 * Urgent care among the asked types gives just its single reason; otherwise the full list goes
 * out. The copies keep `reason` in English, since `NOTICES` is looked up by it.
 */
function reasonsFor(asked: Asked): CancelReason[] {
  const reasons = asked.every('cancel_reason_choices').includes(cancelReasonType.urgentCare) ? [URGENT_CARE_REASON] : cancelReasons
  return reasons.map((one) => ({ ...one, display_name: wordFor(asked, one.display_name, SPANISH) }))
}
function notice(asked: Asked): CancelModalContent {
  const reason = [...cancelReasons, URGENT_CARE_REASON].find((one) => String(one.id) === asked.ids[0])
  if (!reason) throw new Refusal(NOT_FOUND)
  const details = NOTICES[reason.reason] ?? {
    paragraph1: { content: 'Your appointment with {provider_full_name} on {appt_date_time} is canceled.' },
    button1: again, button2: toList,
  }
  // The title joins the other parts so that one pass translates all of them. Only `content` is
  // replaced; style, action and `bold` of each part are carried over.
  const parts = Object.entries({ title: { content: 'Appointment canceled' }, ...details })
  return {
    icon: null, details: Object.fromEntries(parts.map(([name, part]) =>
      [name, { ...part, content: wordFor(asked, part.content ?? '', SPANISH) }])),
  }
}

// Vaccinations against COVID-19

const vaccinationsOf = (asked: Asked) => appointmentsOf(asked)
  .filter(({ appointment_type, is_cancelled }) => appointment_type === TYPES.covid19Vaccines && !is_cancelled)
  .sort((a, b) => a.slot.localeCompare(b.slot))

/** Doses that were given, and those that members enter. */
export const dosesOf = (asked: Asked) => asked.platform.own(asked.member, 'vaccine doses', (): ImmunizationDose[] => {
  // A visit at which the member arrived gives the first dose its id, date and place, and the
  // shared id is what later ties the two together.
  const visit = vaccinationsOf(asked).find(({ appointment_status }) => appointment_status === VACCINATION.ARRIVED)
  // Without such a visit, a member whose `vaccination` is set, for example to `missed`, has no
  // dose. One with no value there but a `full` extent gets a dose from 25 days ago, so that the
  // visit 20 days ahead becomes the second.
  if (!visit && (asked.member.vaccination || extentOf(asked.member) !== 'full')) return []
  return [{
    id: visit?.id ?? 1, date: visit?.slot ?? at(-25), physician_location: visit?.practice_location?.name ?? practices.harborview.name,
    immunization: { immunization_id: 21 }, lot_number: 'FK 4471', arm: 1, reminder_needed_for_next_dose: true,
  }]
}).sort((one, other) => one.date.localeCompare(other.date))

/** The visit at which a dose was given. An unknown place becomes Red Mountain, so that the second dose can be booked there. */
function visitOf({ member }: Asked, { date, id, physician_location }: ImmunizationDose) {
  const known = facilities.find(({ name }) => name === physician_location)
  const where = known ?? practices.redMountain
  // The given `id` replaces the one made from position 0. For an unknown place, the booking id and
  // `name` are those of Red Mountain, while `practice_name` keeps what the member wrote. The dose
  // has only a date that counts, so the time is set to 08:00.
  return recordOf(member, {
    ...firstDose('given'), id, where,
    slot: moment.tz(`${date.slice(0, 'YYYY-MM-DD'.length)}T08:00`, MEMBER_DEFAULT_TIMEZONE).toISOString(),
    ...!known && {
      appointment_modality: undefined, practice_location: { id: where.id, name: where.name, practice_name: physician_location ?? undefined },
    },
  }, 0)
}
/**
 * Builds new records on each call, so changing one of them does not change the dose or a kept
 * appointment.
 */
const visitsForDoses = (asked: Asked) => dosesOf(asked).map((dose) => visitOf(asked, dose))
/** Copies corrections of a dose to its visit. */
export function correctVisits(asked: Asked) {
  // Overwrites the kept appointment with the same id by the rebuilt visit. For a dose that has no
  // appointment, the copy goes into an empty object that is thrown away.
  for (const visit of visitsForDoses(asked)) Object.assign(appointmentsOf(asked).find(({ id }) => id === visit.id) ?? {}, visit)
}

/** A missed dose shows until another one is booked or given. */
export function vaccineStatus(asked: Asked): VaccineStatus {
  const visits = vaccinationsOf(asked)
  // The visit of a given dose is in both lists; leaving out `is_past` visits here keeps it from
  // counting twice. A member with a dose from 25 days ago and a visit in 20 days gets these as
  // `dose_one` and `dose_two`. For a missed dose this list is empty, and the missed visit from
  // `visits` becomes `dose_one`.
  const doses = [...visitsForDoses(asked), ...visits.filter(({ is_past }) => !is_past)]
  const [dose_one, dose_two] = shown(asked, doses.length ? doses : visits)
  return { dose_one, dose_two }
}

/** The first time of each day is refused, as if somebody else had taken it. */
function reschedule(asked: Asked) {
  const { appt_datetime, visitor_data } = asked.body as { appt_datetime: string, visitor_data: AppointmentVisitor }
  const old = found(asked)
  const slot = moment.utc(appt_datetime)
  const isUrgent = old.appointment_type === TYPES.urgentCare
  // All checks come before the first change, so a refusal leaves everything as it was. The old
  // visit is not canceled yet, so its own time counts as taken too. Urgent care skips the rule
  // about the first time of the day.
  if (!freeWith(asked, givenBy(old))(slot) || (!isUrgent && isFirstTime(slot, old.physician?.id))) {
    throw new Refusal(BAD_REQUEST, { data: { error: [errorMessageCatalog.overbookErrorCheckString] } })
  }
  const id = asked.platform.newId()
  const { others } = registrations(asked)
  // Answers given for somebody else are stored by appointment id, so they have to move along to
  // the new one. Answers for the member need no copy.
  others[id] = others[old.id] ?? {}
  // The copy must be made before the old visit is marked: otherwise the new one would inherit
  // `is_cancelled` and show up as past. Clearing `appt_status` drops any note about the old time.
  appointmentsOf(asked).push({
    ...old, id, slot: slot.toISOString(), visitor_data, appt_status: undefined, ask_for_attendance_confirmation: false, is_new_appointment: true,
  })
  // The old visit stays in the list, among the past ones, and its time becomes free again for
  // `freeWith`.
  Object.assign(old, { is_cancelled: true, ask_for_attendance_confirmation: false, appt_status: { status: 'Rescheduled' } })
  return { new_appointment_id: id }
}
/**
 * A visit without a provider is checked with id 0. `tz` changes a moment in place, hence the
 * clone. On a day with no free times there is no first one, and the result is `false`.
 */
const isFirstTime = (slot: moment.Moment, physician = 0) => {
  const sameDay = freeTimes(physician).filter((time) => time.isSame(slot.clone().tz(MEMBER_DEFAULT_TIMEZONE), 'day'))
  return !!sameDay[0]?.isSame(slot)
}

// The form before a visit

const menus: MenuOptions['mapping'] = {
  [LISTS.LANGUAGE]: { ARA: 'ARABIC', ENG: 'ENGLISH', FRE: 'FRENCH', SPA: 'SPANISH', VIE: 'VIETNAMESE' },
  [LISTS.COUNTRY]: { CAN: 'CANADA', GER: 'GERMANY', MEX: 'MEXICO', [UNITED_STATES_CODE]: 'UNITED STATES', VNM: 'VIETNAM' },
  [LISTS.MARITAL_STATUS]: { M: 'MARRIED', S: 'SINGLE', D: 'DIVORCED', W: 'WIDOWED' },
  [LISTS.EMPLOYMENT_STATUS]: { F: 'FULL TIME', P: 'PART TIME', N: 'NOT EMPLOYED', R: 'RETIRED' },
  [LISTS.RELATION_TO_GURANTOR]: { SE: 'SELF', SP: 'SPOUSE', CH: 'CHILD', OT: 'OTHER' },
  [LISTS.STUDENT_STATUS]: { F: 'FULL TIME', P: 'PART TIME' },
  [LISTS.ETHNICITY_OPTIONS]: { H: 'Hispanic or Latino', N: 'Not Hispanic or Latino' },
  [LISTS.RACE_OPTIONS]: { A: 'Asian', B: 'Black or African American', W: 'White', O: 'Other' },
}
/** Answers to the pre-visit form. Those for the member are filled in again at the next visit, those for others belong to one visit. */
const registrations = ({ member, platform }: Asked) =>
  platform.own(member, 'registrations', (): { own: PreVisitRegistration, others: Record<string, PreVisitRegistration> } => ({ own: {}, others: {} }))
/** Adds the cards that were chosen in the pre-visit form, as the wallet has them now. */
const withCards = ({ member, platform }: Asked, { documents, ...answers }: PreVisitRegistration): PreVisitRegistration => ({
  ...answers, documents: documents?.flatMap(({ document_type, member_card_id }) => {
    const card = cardsOf(platform, member).find(({ id }) => id === Number(member_card_id))
    // A card that is no longer in the wallet drops out of the answer; the saved form still refers
    // to it.
    if (!card) return []
    const { back_image, card_type, front_image, name } = card
    // A card whose name is just its type gets no label of its own.
    return { document_type, member_card_id, back_image, card_type, front_image, card_label: name === card_type ? undefined : name }
  }),
})
export function completeRegistration(asked: Asked) {
  const { appointment_id, ...registration } = asked.body as PreVisitRegistration
  const appointment = appointmentsOf(asked).find(({ id }) => id === appointment_id)
  const known = registrations(asked)
  // Compares with `false`, so an unknown appointment or one without the field counts as the
  // member's own. The new answers replace the earlier ones as a whole. Cards are saved only as
  // references and looked up for the answer.
  if (appointment?.appointment_for_self === false) known.others[appointment_id!] = registration
  else known.own = registration
  if (appointment) appointment.is_registered = true
  return withCards(asked, registration)
}
function registrationOf(asked: Asked): PreVisitRegistration {
  const { others, own } = registrations(asked)
  // Must decide in the same way as `completeRegistration`, or saved answers would be looked for in
  // the wrong place. Without an id in the request, the member's own answers are returned.
  const isForSelf = appointmentsOf(asked).find(({ id }) => String(id) === asked.ids[0])?.appointment_for_self !== false
  return isForSelf ? own : others[asked.ids[0]!] ?? {}
}

export const appointments: Handlers = {
  'generic_menu_options': { GET: (): MenuOptions => ({ mapping: menus }) },
  'registration_data': { GET: (asked) => ({ registration_data: withCards(asked, registrationOf(asked)) }) },
  'appointments.vaccine_status': { GET: vaccineStatus },
  'appointments.get_list': { GET: (asked) => asked.ids.length ? shown(asked, [found(asked)])[0] : list(asked) },
  'appointments.details': { GET: (asked) => shown(asked, [found(asked)])[0] },
  'appointments.appointment_filter_choices': {
    // The reasons are sorted for display, but each id is the position in the unsorted list plus 1,
    // which is what `list` expects. The map keeps one entry per provider id; visits without a
    // provider are left out.
    GET: (asked) => ({
      reason: [...reasonsIn(asked)].sort().map((reason) => ({ id: reasonsIn(asked).indexOf(reason) + 1, reason })),
      provider: [...new Map(shown(asked, appointmentsOf(asked)).flatMap(({ physician: one }) =>
        one ? [[one.id, { id: one.id, user: { full_name: one.user!.full_name! } }]] : [])).values()].sort((a, b) => a.id - b.id),
    }),
  },
  'appointments.update_appointment': {
    PUT: (asked) => {
      // The answer about attending is not stored as a field. A yes only clears the request for
      // confirmation; for any other value `Object.assign` gets nothing to copy from it.
      const { will_attend_appointment, ...change } = asked.body
      return Object.assign(found(asked), change, will_attend_appointment && { ask_for_attendance_confirmation: false })
    },
  },
  'appointments.appointmentCancelReasons': { GET: reasonsFor },
  'appointments.cancel': {
    // The record is marked, not removed, so it can still be opened by its id, and its time becomes
    // bookable again.
    PATCH: (asked) => Object.assign(found(asked), {
      is_cancelled: true, ask_for_attendance_confirmation: false, appt_status: { status: 'Canceled', font_color: 'red' },
    }),
  },
  'appointments.canceledAppointmentModalContent': { GET: notice },
  'appointments.reschedule': { PUT: reschedule },
}
