import { recordsOf } from '@/core/rest/recordsOf'

/** A patient portal that holds records of the member. */
export interface Portal {
  id: number
  name: string
  physician_names: string[]
  practice_names: string[]
  is_labs_only_portal?: boolean
  /** Ids of the connections that need this portal. */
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
/** As the platform sends them: empty fields may be missing. */
export type GivenPortalLists = Partial<Record<keyof PortalDoctorList, (Omit<Portal, 'physician_names' | 'practice_names'> & {
  physician_names?: string[] | null
  practice_names?: string[] | null
})[] | null>> | null

export const readPortalLists = (given: GivenPortalLists) => Object.fromEntries(PORTAL_LISTS.map((list) => [
  list, recordsOf(given?.[list]).map((portal) => ({
    ...portal, physician_names: portal.physician_names ?? [], practice_names: portal.practice_names ?? [],
  })),
])) as PortalDoctorList

/** Ids are only unique within a list: portals, and practices without a known portal, are numbered separately. */
export const portalRows = (lists: PortalDoctorList) =>
  PORTAL_LISTS.flatMap((list) => lists[list].map((portal) => ({ key: `${list} ${portal.id}`, list, portal })))
export type PortalRow = ReturnType<typeof portalRows>[0]

/** A portal that waits for the member's credentials. */
export interface PortalEntry {
  /** Id of the portal, or of the practice if its portal is unknown. */
  id: number
  no_portal?: boolean
  /** Set when the member has given credentials before. */
  member_portal_id?: number | null
  name: string
  portal_name?: string
  physician_practice_map?: [physician: string, practice: string][] | null
  physician_names?: string[]
  practice_names?: string[] | null
  affected_member_connections?: number[] | null
  is_labs_only_portal: boolean
  unknown_organization?: unknown
  locations?: { phone: string }[]
  username_reset_url?: string
  password_reset_url?: string
}
/** `practice` stands for a practice without a known portal. */
export type PortalCredentials = ({ portal: number } | { practice: number }) & {
  username: string
  /** Encrypted by `encryptDataInRSA`. */
  password: string
  is_rsa_encrypted: true
}
export interface StoredCredentials {
  /** Id of these credentials, to replace them or check whether they work. */
  id: number
  /** The platform tries the credentials at once. */
  is_automation_triggered: boolean
  /** In seconds. */
  max_automation_verification_wait_time: number
}
export interface AutomationStatus {
  /** `null` until that is known. */
  is_valid: boolean | null
  is_automation_triggered: boolean
}

export interface RemovalReason { id: number, text: string, extra_info_required?: boolean }

export interface RefusalSurvey {
  is_survey_completed: boolean
  refusal_survey: RefusalQuestion[]
}
export interface RefusalQuestion { id: number, text: string, options: RefusalOption[] }
export interface RefusalOption { id: number, text: string, extra_info_required?: boolean }
