import type { Moment } from 'moment'

/** A free time. All but day and time goes back to the platform with the booking. */
export interface AppointmentSlot {
  /** In UTC, such as "2027-01-05" with "14:30:00"; urgent care writes both differently. */
  date?: string
  time?: string
  appointment_date?: string
  appointment_time?: string
  facility_code?: string
  department?: number | string
  session?: number | string
  session_start_time?: string
  slot_type?: string
  physician?: number
}

/** A free time, as members see it. */
export interface FreeTime extends AppointmentSlot {
  /** Goes to the platform as the appointment's time. */
  UTCSlot: string
  /** In the clinics' time zone. */
  slot: Moment
  /** Such as "9 a.m." or "2:30 p.m.". */
  display_time: string
}

export interface SlotQuery {
  provider?: number | string
  visit_reason_code?: string
  practice_location?: number | string
  /** A day such as "2027-01-05". */
  start_date?: string
  return_count?: number
  first_dose_vaccine_type?: string
  /** For urgent care, which has a scheduling system of its own. */
  solv?: boolean
  location_id?: string
}
