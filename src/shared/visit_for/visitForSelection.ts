import type { MomentInput } from 'moment'

export interface Patient { id: string, display_text: string }
export interface VisitForSelection {
  userData?: Patient
  /** Only asked for somebody else, and of guests. */
  dateOfBirth?: MomentInput
}
