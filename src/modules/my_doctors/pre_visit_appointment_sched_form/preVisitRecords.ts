/** What the practice has to know of the patient before a visit. Codes are those of the menu options. */
export interface PreVisitRegistration {
  appointment_id?: number
  language?: string
  interpreter?: 'Y' | 'N'
  is_student?: boolean
  student?: string
  country_of_origin?: string
  marital_status?: string
  employment_status?: string
  /** "SE": the patient is the guarantor. */
  relation_to_guarantor?: string
  guarantor_first_name?: string
  guarantor_last_name?: string
}

/** For each list of choices its texts by code. */
export interface MenuOptions { mapping: Record<string, Record<string, string>> }

export interface PreVisitOpening {
  appointmentId: number
  appointmentForSelf: boolean
  /** A form that was filled in before is changed. */
  isUpdate: boolean
  /** Who the appointment is with, and what for. */
  heading?: string
  visitorDob?: string
  mixPanelParentEvent: string
}
