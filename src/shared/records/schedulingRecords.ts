/** The patient, with the details that the practice has of them. */
export interface VisitorData {
  first_name: string
  last_name: string
  dob: string
  email: string
  sex_at_birth: string
  phone_number?: string
  address_1: string
  address_2?: string
  city: string
  state: string
  zip: string
  can_receive_text?: boolean
}

export interface MemberRegistrationPayload extends VisitorData {
  /** The first letter alone. */
  middle_name?: string
  facility_code?: string
  is_booking_for_self?: boolean
  appointment_type?: string
  ethnicity?: string
  race?: string[]
}

/** The patient's record at the practice, or a list of texts: "MULTI-MATCH" if several patients match. */
export type MemberRegistrationResult = { mrn: string, local_ids: object[] } | string[]

export interface BookedDoses { dose_one?: { id: number, is_past?: boolean } | null, dose_two?: { id: number } | null }

interface Booking {
  slot: string
  visit_reason_code: string
  visit_reason_text: string
  appointment_type: string
  mrn?: string
}
interface ProviderBooking extends Booking {
  department?: number | string
  facility_code?: string
  overbook_flag: 0
  session?: number | string
  session_start_time?: string
  slot_type?: string
  physician: number | string
  practice_location: number
  member?: number
  visitor_data: VisitorData
  local_ids?: object[]
  appointment_context?: string
  /** A value of `APPOINTMENT_MODALITY`. */
  appointment_modality?: string
  is_booking_for_unregistered_member?: boolean
}
interface UrgentCareBooking extends Booking, Omit<VisitorData, 'phone_number'> {
  phone: string
  facility_id: string
  is_booking_for_someone_else: boolean
}
export type BookAppointmentPayload = ProviderBooking | UrgentCareBooking

export interface BookedAppointment { id: number, slot: string, visit_reason_code: string, visit_reason_text: string }

/** For each reason for a visit, the ways to have it ("In Person", "E-Visit", "Phone Call") with their codes. */
export type CareOptions = Record<string, Record<string, { code: string }>>

/** A question that decides which providers fit the patient. */
export interface ProtocolQuestion {
  id: string
  type: 'boolean' | 'list' | 'range' | 'age'
  message: string
  /** For a list, its answers. For a range, or an age in months, the lowest and the highest value. */
  possible_answers?: (string | number)[]
}

type Answer = string | number
export interface ProtocolRequest {
  practice_location?: number | string
  provider?: number | string
  /** Set for urgent care, whose questions are requested by place. */
  location_id?: string
  appointment_type?: string
  current_protocol?: { question?: Pick<ProtocolQuestion, 'id' | 'message' | 'type'>, answer?: Answer }
  past_protocols?: { question: Pick<ProtocolQuestion, 'id' | 'type'>, answer: { message: Answer } }[]
  date_of_birth?: string
}
export interface ProtocolResponse {
  next_protocol?: ProtocolQuestion
  npi?: string
  /** NPIs of the providers who fit the answers so far. */
  recommended_providers?: string[] | null
  /** Set after the last question. */
  care_options?: CareOptions
}
