import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { dotted } from '@/shared/book_appointment/slots'
import { getESTOrEDT } from '@/shared/commonUtils/dates/getESTOrEDT'
import { getFormattedSlotAndAppointmentDate } from '@/shared/commonUtils/dates/getFormattedSlotAndAppointmentDate'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'

const {
  APPOINTMENT_STATUS, appointmentTypes, MEMBER_DEFAULT_TIMEZONE, ONE_MINUTE_IN_MILLISECONDS: MINUTE, VELMONT_APPOINTMENT_TYPES,
} = OV_CONSTANTS
/** Check-in at urgent care opens this long before the appointment. */
const CHECK_IN_MINUTES = 15
const BUMPED = 'Bumped (schedule changed by practice)'

export const isUrgentCare = ({ appointment_type }: Pick<AppointmentRecord, 'appointment_type'>) =>
  appointment_type === VELMONT_APPOINTMENT_TYPES.URGENT_CARE
export const isVaccination = ({ appointment_type }: Pick<AppointmentRecord, 'appointment_type'>) =>
  appointment_type === appointmentTypes.covid19Vaccines
/** Whether the visit is with a place, not with a person. */
export const isWithPlace = (appointment: Pick<AppointmentRecord, 'appointment_type'>) => isUrgentCare(appointment) || isVaccination(appointment)

/** The time in the clinics' time zone. Without a slot, an invalid date. */
export const slotOf = ({ slot }: Pick<AppointmentRecord, 'slot'>) => moment.utc(slot ?? null).tz(MEMBER_DEFAULT_TIMEZONE)

/** "Tuesday Jan 05, 2027", "@ 9 a.m." and "EST". All are empty until the practice sets a time. */
export function whenOf({ slot }: Pick<AppointmentRecord, 'slot'>) {
  const { appointmentDate, slotTime } = getFormattedSlotAndAppointmentDate(slot ?? null)
  return { date: appointmentDate, time: slotTime && `@ ${slotTime}`, zone: slotTime && getESTOrEDT(slot) }
}

/** For members who call the practice: "Saturday, January 23, 2027" and "@ 9:00 a.m.". */
export function inFull(appointment: Pick<AppointmentRecord, 'slot'>) {
  const slot = slotOf(appointment)
  const time = dotted(slot.format('h:mm a'))
  return { appointmentDate: slot.format(translate('dddd, MMMM DD, YYYY')), slotTime: time && `@ ${time}` }
}

/** "Annual Physical (for Ben Fenwick)", or only the reason if the visit is the member's own. */
export function reasonOf(appointment: AppointmentRecord, reason = appointment.visit_reason_text || translate('Visit')) {
  const { appointment_for_self, member } = appointment
  return appointment_for_self !== false || !member ? reason : `${reason} (${translate('for')} ${member})`
}

/** With the degrees, such as "Dr. Lena Ortiz, MD". */
export const providerNameOf = ({ physician }: AppointmentRecord) =>
  [physician?.user?.full_name, physician?.user?.qualification_codes?.join(',')].filter(Boolean).join(', ')

/** "Bayside Urgent Care, AL". */
export const placeOf = ({ practice_location: place }: AppointmentRecord) =>
  [place?.practice_name, place?.state].filter(Boolean).join(', ')

export const isCanceled = ({ appointment_status, is_cancelled }: AppointmentRecord) =>
  is_cancelled || appointment_status === APPOINTMENT_STATUS.CANCEL
/** Whether the practice has moved the visit. `slot` may still be the old time. */
export const isBumped = ({ appt_status }: AppointmentRecord) => appt_status?.status === BUMPED
/** Whether the appointment is still ahead, and neither canceled nor moved by the practice. */
export const isConfirmed = (appointment: AppointmentRecord, now = Date.now()) =>
  !isCanceled(appointment) && !isBumped(appointment) && slotOf(appointment).isAfter(now)

/** What a practice may still say of a visit that was canceled elsewhere, in English or Spanish: nothing, or a word such as "Confirmed". */
const OUTDATED = /^($|(un)?confirm|book|pend|program|reserv|schedul)/i
/** The practice's status of a past, canceled or moved visit. One that is `OUTDATED` for a canceled visit reads "Canceled". */
export function statusOf(appointment: AppointmentRecord, now?: number): AppointmentRecord['appt_status'] {
  const { appt_status } = appointment
  if (isConfirmed(appointment, now)) return
  return isCanceled(appointment) && OUTDATED.test(appt_status?.status ?? '') ? { status: translate('Canceled'), font_color: 'red' } : appt_status
}

export function mayCheckIn(appointment: AppointmentRecord, now: number) {
  const ahead = slotOf(appointment).valueOf() - now
  return isUrgentCare(appointment) && isConfirmed(appointment, now) && ahead <= CHECK_IN_MINUTES * MINUTE
    && appointment.appointment_status !== APPOINTMENT_STATUS.ARRIVED
}
/** Urgent care can be moved or canceled until somebody has checked in. */
export const isStillOpen = (appointment: AppointmentRecord) => !isCanceled(appointment)
  && (!isUrgentCare(appointment) || appointment.appointment_status === APPOINTMENT_STATUS.PENDING)
/** Whether to ask if the member will come. Urgent care has a check-in instead. */
export const asksForAttendance = (appointment: AppointmentRecord) =>
  !!appointment.ask_for_attendance_confirmation && !isUrgentCare(appointment) && !isCanceled(appointment) && !isBumped(appointment)
