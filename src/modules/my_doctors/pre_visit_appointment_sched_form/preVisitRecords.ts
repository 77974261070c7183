import type { AppointmentRecord } from '@/shared/records/appointmentRecords'

/** A card that the practice gets to see beforehand. */
export type CardKind = 'insurance_card' | 'id_card'
export interface PreVisitDocument {
  document_type: CardKind
  /** The card's number in the member's wallet. */
  member_card_id: number
  // Only in the platform's answers
  front_image?: string | null
  back_image?: string | null
  card_type?: string
  /** The member's own name for the card. */
  card_label?: string
}

/** Answers to the pre-visit form. Codes are those of the menu options. */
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
  documents?: PreVisitDocument[]
}

/** For each list of choices its texts by code. */
export interface MenuOptions { mapping?: Record<string, Record<string, string> | null> | null }

export interface PreVisitOpening {
  appointment: AppointmentRecord
  /** The form was filled in before, and is edited now. */
  isUpdate: boolean
  mixPanelParentEvent: string
}
