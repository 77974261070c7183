/*
 * Maps the status codes of connections to what the widget shows and allows. Several codes share
 * one style object, and the checks below compare these objects by identity, so moving a code to
 * another style also changes what the member may do with it. Codes that must be told apart within
 * a style are compared by their text instead. After a change, the answer is merged into the
 * connection already held, and its status is set to a code that reads as refreshing.
 */
import { translate } from '@/core/texts/texts'
import type { MfConnection } from './mfConnectClient'

export interface StatusStyle {
  look: 'good' | 'caution' | 'bad' | 'plain'
  icon: string
  /** In the list of connections. */
  short: string
  /** On the connection's own page. */
  detail: string
}
const CONNECTED: StatusStyle = { look: 'good', icon: 'icon-success', short: 'Connected', detail: 'Connected' }
const PENDING: StatusStyle = {
  look: 'caution', icon: 'icon-clock', short: 'Pending portal', detail: 'This pending portal is not supported at this time',
}
const REFRESHING: StatusStyle = { look: 'plain', icon: 'icon-refill', short: 'Looking for available data', detail: 'Looking for available data' }
const INTERACTION: StatusStyle = {
  look: 'bad', icon: 'icon-caution', short: 'Interaction required',
  detail: 'Your portal is requiring you to make changes before we can retrieve your data.',
}
const REFUSED: StatusStyle = {
  look: 'bad', icon: 'icon-caution', short: 'Update your information', detail: 'The username and password provided were invalid',
}
const FAILED: StatusStyle = {
  look: 'bad', icon: 'icon-caution', short: 'Unknown error', detail: 'Unknown error occurred. Try refreshing the connection, it may fix the issue.',
}
const UNSUPPORTED: StatusStyle = { look: 'plain', icon: 'icon-info', short: 'Not supported', detail: 'Your portal is not supported at this time' }

const STYLES: Record<string, StatusStyle | undefined> = {
  JOB_SUCCESS: CONNECTED, JOB_PARTIAL_SUCCESS: CONNECTED, JOB_PROFILES_FOUND: CONNECTED,
  PORTAL_PLACEHOLDER: PENDING, PORTAL_UNDER_DEVELOPMENT: PENDING, JOB_PENDING: REFRESHING, JOB_REFRESHING: REFRESHING,
  JOB_USER_INTERACTION: INTERACTION, JOB_USER_SECURITY_QUESTION: INTERACTION, JOB_USER_CREDENTIALS: REFUSED, JOB_ERROR: FAILED,
  PORTAL_SUSPENDED: UNSUPPORTED, PORTAL_INACTIVE: UNSUPPORTED, PORTAL_NO_PORTAL: UNSUPPORTED,
}
/**
 * Gives undefined for a code that isn't in the table, such as JOB_WAITING, so callers have to cope
 * with a missing style.
 */
export const getStatusStyleDetails = ({ status }: MfConnection) => STYLES[status]

/** The portal's name. A place without a portal shows as pending. */
export const nameOf = ({ portal }: MfConnection) => portal?.name ?? translate(PENDING.short)

export const isConnected = ({ status }: MfConnection) => STYLES[status] === CONNECTED
export const isRetrieving = ({ status }: MfConnection) => STYLES[status] === REFRESHING
/**
 * Narrower than the PENDING style: PORTAL_UNDER_DEVELOPMENT looks the same but doesn't count here.
 */
export const isPending = ({ status }: MfConnection) => status === 'PORTAL_PLACEHOLDER'
export const isPortalActive = ({ status }: MfConnection) => !/^PORTAL_/.test(status)
export const errorNeedsUserAuth = ({ status }: MfConnection) => STYLES[status] === REFUSED
export const needsPortal = ({ status }: MfConnection) => STYLES[status] === INTERACTION
/**
 * Goes by the code, as JOB_USER_SECURITY_QUESTION shares its style with JOB_USER_INTERACTION but
 * can't be refreshed.
 */
export const canRefresh = (connection: MfConnection) =>
  isConnected(connection) || ['JOB_ERROR', 'JOB_USER_INTERACTION'].includes(connection.status)

/**
 * Merges the answer to a change into the connection, as the answer leaves out much that the next change has
 * to send. Removes the password. Sets the status here, as the answer's may still be about the last try.
 */
export function changedConnection(answer: MfConnection | null, before: MfConnection): MfConnection {
  // Nulls are dropped so that they don't overwrite known values. An undefined value passes this
  // filter, which is one reason why the portal and the profile are put back from `before`
  // afterwards.
  const { connectionStatus: _, ...told } = Object.fromEntries(Object.entries(answer ?? {}).filter(([, value]) => value !== null))
  return {
    ...before, ...told, portal: before.portal, profile: before.profile, credentials: undefined,
    status: isPortalActive(before) ? 'JOB_REFRESHING' : before.status,
  }
}
