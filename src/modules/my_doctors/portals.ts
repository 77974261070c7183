/** A patient portal that holds records of the member. */
export interface Portal {
  id: number
  name: string
  physician_names: string[]
  practice_names: string[]
  is_labs_only_portal?: boolean
  /** Ids of the connections that need it. */
  affected_member_connections: number[]
  /** A value of `PORTAL_REQUEST_STATUSES`. */
  request_status: number
  /** Present, whatever its value, when the platform doesn't know the organisation. */
  unknown_organization?: unknown
  /** Of an unknown organisation: pairs of name and address. */
  physician_name_address?: [name: string, address: string][]
}

/** In the order in which members see them. */
export const PORTAL_LISTS = [
  'credentials_required_portals', 'practice_pending_credentials', 'cx_validation_requiring_portals',
  'practice_pending_on_cx', 'wrong_credentials_portals', 'unsupported_portals', 'connected_portals',
] as const
export type PortalDoctorList = Record<typeof PORTAL_LISTS[number], Portal[]>

export interface RemovalReason { id: number, text: string, extra_info_required?: boolean }

export interface RefusalSurvey {
  is_survey_completed: boolean
  refusal_survey: RefusalQuestion[]
}
export interface RefusalQuestion { id: number, text: string, options: RefusalOption[] }
export interface RefusalOption { id: number, text: string, extra_info_required?: boolean }

export interface Speciality { id: number, name: string }
