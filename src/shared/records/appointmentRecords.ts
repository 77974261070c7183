import type { VisitorData } from './schedulingRecords'

interface AppointmentPhysician {
  id: number
  npi?: string
  speciality?: string
  favorite?: boolean
  user?: {
    full_name?: string
    first_name?: string
    last_name?: string
    profile_pic?: string | null
    /** Such as "MD". */
    qualification_codes?: string[]
  }
}

export interface AppointmentPlace {
  practice_location_id?: number
  /** The same as `practice_location_id`, in some of the platform's answers. */
  id?: number
  practice_location_name?: string
  name?: string
  practice_name?: string
  address_line_1?: string
  address_line_2?: string
  city?: string
  state?: string
  zipcode?: string
  latitude?: number
  longitude?: number
  phone?: string
  practice_phone?: string
  vaccine_location_settings?: { show_multiple_providers_slot?: boolean }
}

/** The patient's details as they were given at the booking. */
export interface AppointmentVisitor extends Partial<VisitorData> {
  middle_name?: string
  /** Urgent care's name for `phone_number`. */
  phone?: string
  facility_code?: string
  ethnicity?: string
  race?: string[]
}

interface AppointmentInsurance { id: number, insurance_payor: string, insurance_plan?: string }

export interface AppointmentRecord {
  id: number
  /** When it begins, in UTC. */
  slot: string
  /** A value of `appointmentTypes`. */
  appointment_type?: string
  /** A value of `APPOINTMENT_STATUS` or `VACCINATION_APPOINTMENT_STATUS`. */
  appointment_status?: string
  /** The status in the practice's own words. */
  appt_status?: { status?: string, font_color?: string }
  is_cancelled?: boolean
  is_past?: boolean
  is_new_appointment?: boolean
  appointment_for_self?: boolean
  /** The patient's name. */
  member?: string
  visit_reason_text?: string
  visit_reason_code?: string
  /** What the member has written about the reason. */
  appointment_context?: string
  /** A value of `APPOINTMENT_MODALITY`. */
  appointment_modality?: string
  ask_for_attendance_confirmation?: boolean
  /** The pre-visit form is complete. */
  is_registered?: boolean
  show_previsit_form?: boolean
  vaccine_cancellation_allowed?: boolean
  physician?: AppointmentPhysician | null
  practice_location?: AppointmentPlace | null
  /** Missing where the practice has made the appointment. */
  visitor_data?: AppointmentVisitor | null
  /** The first one is the primary insurance. */
  insurances?: AppointmentInsurance[]
  facility_code?: string
}
/** An appointment with its page's callbacks for when a dialog has canceled or moved it. */
export type FollowedAppointment = AppointmentRecord & { cancel?(): void, move?(): void }

/** The member's booked COVID-19 vaccinations. */
export interface VaccineStatus { dose_one?: AppointmentRecord, dose_two?: AppointmentRecord }

export interface AppointmentQuery {
  /** Counted from 1. */
  page?: number
  /** Soonest first. */
  asc?: boolean
  is_past: boolean
  physician_id?: number
  year?: number
  reason_for_visit_id?: number
}

export interface AppointmentFilterChoices {
  provider?: { id: number, user: { full_name: string }, lines?: string[] }[]
  reason?: { id: number, reason: string }[]
}
export interface AppointmentFilterSelection {
  provider?: NonNullable<AppointmentFilterChoices['provider']>[number]
  reason?: NonNullable<AppointmentFilterChoices['reason']>[number]
  year?: number
}

export type AppointmentChange =
  { appointment_status: string } | { will_attend_appointment: true } | { appointment_context: string }

export interface CancelReason {
  id: number
  reason: string
  display_name: string
  /** Values of `cancelReasonType`. */
  cancel_reason_type?: string[]
}
export interface CancelReasonQuery { is_vaccine_appointment?: true, cancel_reason_choices?: string[] }

/** Texts of a canceled appointment's dialog, from the platform. Empty parts aren't shown. */
export interface CancelModalContent {
  icon?: string | null
  details: {
    title?: { content?: string }
    paragraph1?: CanceledParagraph
    paragraph2?: CanceledParagraph
    button1?: CanceledButton
    button2?: CanceledButton
    button3?: CanceledButton
  }
}
interface CanceledParagraph { content?: string, bold?: boolean }
export interface CanceledButton { content?: string, style?: 'solid' | 'light', action?: string }
