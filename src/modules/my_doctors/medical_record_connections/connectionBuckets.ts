import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { CONNECTION_LISTS } from '../recordConnections'
import type { ConnectionListQuery, MedicalRecordConnection, MedicalRecordConnections } from '../recordConnections'

const {
  ACCUMULATED_DOCTOR_PROFILE_STATUS: { REJECTED }, ACTIVE_AUTH_FILTER_ID, AUTH_STATUS, NOTIFIED_AUTH_FILTER_ID, WARNED_AUTH_FILTER_ID,
} = OV_CONSTANTS
const ENDING: number[] = [AUTH_STATUS.WARNED_FOR_EXPIRATION, AUTH_STATUS.NOTIFIED_FOR_EXPIRATION]

/** Adds empty lists for those missing in the answer. */
export const allLists = (lists: Partial<MedicalRecordConnections> | null) =>
  Object.fromEntries(CONNECTION_LISTS.map((list) => [list, lists?.[list] ?? []])) as MedicalRecordConnections

/** The connections by what members can do about them. */
export function bucketsOf(lists: MedicalRecordConnections) {
  const all = CONNECTION_LISTS.flatMap((list) => lists[list])
  const pending = [...lists.pending_portal_connections, ...lists.pending_on_cx_validation]
  const { expired_connections: expired, revoked_connections: revoked } = lists
  return {
    isEmpty: !all.length,
    accepted: lists.accepted_connections,
    pending, expired, revoked, pendingCount: pending.length + expired.length + revoked.length,
    isBeingChecked: lists.pending_on_cx_validation.length > 0,
    wrongCredentials: lists.wrong_credentials, rejected: lists.rejected_connections,
    waiting: [...lists.pending_on_portal_credentials, ...lists.credentials_pending],
    ending: all.filter(({ authorization, request_status }) => request_status?.id !== REJECTED && ENDING.includes(authorization?.status?.id)),
  }
}
export type ConnectionBuckets = ReturnType<typeof bucketsOf>

export const nameOf = ({ physician_practice_location: location, practice }: MedicalRecordConnection) =>
  location?.physician?.full_name || practice?.name || translate('Unknown')
export const addressOf = ({ physician_practice_location: location, practice }: MedicalRecordConnection) =>
  location?.address || practice?.address

export interface ConnectionFilters {
  speciality?: number
  connectionStatus?: number
  authorizationStatus?: number
  // ISO dates
  authorizedFrom?: string
  authorizedTo?: string
  expiresFrom?: string
  expiresTo?: string
}
/** Authorizations that end soon count as active. */
const ACTIVE = [ACTIVE_AUTH_FILTER_ID, NOTIFIED_AUTH_FILTER_ID, WARNED_AUTH_FILTER_ID]

export const filtersToQuery = (filters: ConnectionFilters, isLabs: boolean): ConnectionListQuery => ({
  connection_status: filters.connectionStatus,
  authorization_status: filters.authorizationStatus === ACTIVE_AUTH_FILTER_ID ? ACTIVE : filters.authorizationStatus,
  specialities: isLabs ? undefined : filters.speciality,
  authorized_on_start_date: filters.authorizedFrom, authorized_on_end_date: filters.authorizedTo,
  expired_on_start_date: filters.expiresFrom, expired_on_end_date: filters.expiresTo, show_labs: isLabs,
})

/** Error messages for dates that no connection can match. The list loads all the same. */
export function dateErrors({ authorizedFrom, authorizedTo, expiresFrom, expiresTo }: ConnectionFilters) {
  const isAfter = (one?: string, other?: string) => !!one && !!other && one > other
  const between = isAfter(authorizedFrom, expiresFrom) ? 'Authorized on Start Date cannot be greater than Expires on Start Date'
    : !authorizedTo && !expiresFrom && isAfter(authorizedFrom, expiresTo) ? 'Authorized on Start Date cannot be greater than Expires on End Date'
      : !authorizedFrom && isAfter(authorizedTo, expiresFrom) ? 'Authorized on End Date cannot be greater than Expires on Start Date'
        : isAfter(authorizedTo, expiresTo) ? 'Authorized on End Date cannot be greater than Expires on End Date' : undefined
  const order = 'Start date cannot be greater than end date'
  return {
    authorized: isAfter(authorizedFrom, authorizedTo) ? order : between, expires: isAfter(expiresFrom, expiresTo) ? order : undefined,
  }
}
