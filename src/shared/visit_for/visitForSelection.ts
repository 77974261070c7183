import type { MomentInput } from 'moment'

export interface Patient { id: string, display_text: string }
export interface VisitForSelection {
  userData?: Patient
  /** Only requested when the visit is for somebody else, and from guests. */
  dateOfBirth?: MomentInput
}
