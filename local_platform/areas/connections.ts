/*
 * Answers the requests about a member's medical record connections, the portals behind them and
 * the surveys around both. Connections and portals are held per member through `platform.own` and
 * tied together by the connection ids in `affected_member_connections`. A release adds connections
 * and, where credentials are still needed, a portal that waits for them; trying credentials then
 * settles that portal and moves its connections to another list. Revoking keeps the connection but
 * closes its portals, while dismissing removes both. Lists and statuses are computed from this
 * shared state at each request.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { PORTAL_LISTS } from '@/shared/records/portals'
import type {
  AutomationStatus, Portal, PortalDoctorList, PortalEntry, RefusalQuestion, RemovalReason, StoredCredentials,
} from '@/shared/records/portals'
import { CONNECTION_LISTS } from '@/modules/my_doctors/recordConnections'
import type {
  AuthorizableFacility, AuthorizableProvider, ConnectionAuthorization, LocationsRelease, MedicalRecordConnection,
  MedicalRecordConnectionDetail, MedicalRecordConnections, MrcStatus, PracticeRelease, ProviderMrcStatus,
  ReleaseReply,
} from '@/modules/my_doctors/recordConnections'
import { facilities, providers, specialties } from '../careDirectory'
import type { SampleMember } from '../members'
import { refuse, Refusal } from '../platform'
import type { Asked, Handlers, Whose } from '../platform'
import { checkSharePassword } from '../secrets'
import { day, physicians, practices, shownAddress, shownName } from '../world'
import type { Physician, Place } from '../world'
import { documentAddress, pictureAddress } from './files'
import { completeTodo } from './onboarding'

const {
  ACCUMULATED_DOCTOR_PROFILE_STATUS: STATUS, AUTH_STATUS, MEDICAL_RECORDS_REJECT_REASONS, PORTAL_REQUEST_STATUSES: PORTAL,
  settings: { NOT_FOUND },
} = OV_CONSTANTS

/**
 * Membership here and in the two lists below is tested with `includes`, so by object identity: a
 * copy of a place wouldn't count.
 */
const labs: Place[] = [practices.laboratory, practices.imaging]
/** Practices whose records can't be fetched. */
const withoutPortal: Place[] = [practices.oldMill]
/** Practices with a portal at an unknown address. */
const withUnknownPortal: Place[] = [practices.redMountain]
/**
 * Ids are compared as text because they arrive both as text and as numbers. Practices come first,
 * so a practice wins over a facility with the same id.
 */
const placeWith = (id: unknown) =>
  [...Object.values<Place>(practices), ...facilities].find((one) => String(one.id) === String(id))
const physicianWith = (id: unknown) => providers.find((one) => String(one.id) === String(id))
/** A location is one physician at one practice. */
const locationId = (physician: Physician, { id }: Place) => physician.id * 100 + id
/**
 * Turns a failed search into a "not found" refusal, so that callers can go on with a value that is
 * surely there.
 */
const found = <T>(one: T | undefined): T => {
  if (!one) throw new Refusal(NOT_FOUND)
  return one
}

// Connections

type List = typeof CONNECTION_LISTS[number]
/**
 * `list` and `place` are bookkeeping on top of the detail that clients get. `place` holds the
 * object itself, since later checks compare places by identity.
 */
interface Connection extends MedicalRecordConnectionDetail { authorization: ConnectionAuthorization, list: List, place: Place }

/**
 * Each request status used in `states` needs a word here, because `put` looks it up without a
 * fallback.
 */
const WORDS = { [STATUS.ACCEPTED]: 'Obtained', [STATUS.PENDING]: 'Obtaining', [STATUS.REJECTED]: 'Can’t Obtain' }
/** For each list, the status of the request and of the authorization. */
const states: Record<List, [request: number, authorization: number]> = {
  accepted_connections: [STATUS.ACCEPTED, AUTH_STATUS.ACTIVE],
  pending_portal_connections: [STATUS.PENDING, AUTH_STATUS.ACTIVE],
  pending_on_cx_validation: [STATUS.PENDING, AUTH_STATUS.ACTIVE],
  expired_connections: [STATUS.ACCEPTED, AUTH_STATUS.EXPIRED],
  revoked_connections: [STATUS.ACCEPTED, AUTH_STATUS.REVOKED],
  wrong_credentials: [STATUS.REJECTED, AUTH_STATUS.ACTIVE],
  rejected_connections: [STATUS.REJECTED, AUTH_STATUS.ACTIVE],
  pending_on_portal_credentials: [STATUS.PENDING, AUTH_STATUS.ACTIVE],
  credentials_pending: [STATUS.PENDING, AUTH_STATUS.ACTIVE],
}

/**
 * For these lists `statusOf` reports that credentials are needed, whatever the request status
 * says. That includes wrong credentials, whose request counts as rejected.
 */
const NEED_CREDENTIALS: List[] = ['credentials_pending', 'pending_on_portal_credentials', 'wrong_credentials']

/**
 * Moves a connection to a list and brings the fields that depend on the list along, so that they
 * can't drift apart. It changes the object it gets. Going from `wrong_credentials` to
 * `accepted_connections`, for example, sets the request to accepted, drops the need for
 * credentials and clears the reject reason. The revocation date is left to the caller.
 */
function put(connection: Connection, list: List) {
  const [request, authorization] = states[list]
  connection.list = list
  connection.request_status = { id: request, display_value: WORDS[request]! }
  connection.authorization.status = { id: authorization }
  connection.credentials_required = NEED_CREDENTIALS.includes(list)
  connection.reject_reason = list === 'wrong_credentials' ? MEDICAL_RECORDS_REJECT_REASONS.WRONG_CREDENTIALS : null
  return connection
}

/**
 * Makes a connection to a physician at a place, or to the place itself if no physician is given.
 * Just one of `physician_id` and `practice_id` is filled, and the filters and statuses below rely
 * on that. An authorization runs for 365 days from its creation: with `daysAgo` 400 it ended 35
 * days ago.
 */
function connect(
  member: SampleMember, id: number, list: List, place: Place, physician?: Physician, daysAgo = 120,
): Connection {
  const { date_of_birth, first_name, last_name } = member
  // The zero ids and the empty word are placeholders, which `put` replaces from `states` before
  // the connection is returned.
  return put({
    id, list, place, first_name, last_name, date_of_birth, location_address: shownAddress(place),
    is_lab: labs.includes(place), physician_id: physician?.id, doctor_full_name: physician && shownName(physician),
    practice_id: physician ? null : place.id, practice_name: physician ? null : place.name,
    request_status: { id: 0, display_value: '' }, credentials_required: false,
    linked_physicians: [], linked_practices: null,
    authorization: {
      id: id + 1_000, status: { id: 0 }, created_at: day(-daysAgo), expiry_date: day(365 - daysAgo),
      revocation_date: list === 'revoked_connections' ? day(-20) : null, authorized_by: 'Self', authorized_by_id: 1,
      authorization_pdf: documentAddress('Health Information Release Form'),
      signature: pictureAddress(`${first_name} ${last_name}`),
    },
  }, list)
}

/**
 * Connection 40 belongs to portal 4 of `refusedPortal`, so the two must be changed together.
 */
const refusedConnection = (member: SampleMember) =>
  connect(member, 40, 'wrong_credentials', practices.heartCenter, physicians.rahimi, 12)

type Portals = Required<SampleMember>['portals']
/**
 * Functions rather than ready objects, because `put` and `release` change connections in place and
 * members must not share them. A value without an entry starts with no connections.
 */
const samples: Partial<Record<Portals, (member: SampleMember) => Connection[]>> = {
  connected: (member) => [
    {
      ...connect(member, 11, 'accepted_connections', practices.harborview, physicians.ortiz),
      linked_physicians: [shownName(physicians.whitaker)],
    },
    connect(member, 12, 'accepted_connections', practices.harborview, physicians.rahimi),
    connect(member, 13, 'accepted_connections', practices.dermatology, physicians.falk, 60),
    connect(member, 14, 'accepted_connections', practices.laboratory),
  ],
  // In "one of each", connection ids are ten times the portal ids in `foundPortals`.
  refused: (member) => [refusedConnection(member)],
  'one of each': (member) => {
    // Created 350 days ago, so 15 of its 365 days are left.
    const ending = connect(member, 7, 'accepted_connections', practices.harborview, physicians.rahimi, 350)
    // Set by hand after `connect`, because no list in `states` leads to this status. The
    // connection stays among the accepted ones.
    ending.authorization.status.id = AUTH_STATUS.WARNED_FOR_EXPIRATION
    // The order counts, as `statusOf` takes the last match for the newest. Dr. Rahimi has two
    // connections here, 7 and then 40.
    return [
      ending, connect(member, 10, 'credentials_pending', practices.harborview, physicians.ortiz, 3),
      connect(member, 20, 'pending_on_portal_credentials', practices.elmStreet, undefined, 3),
      connect(member, 30, 'pending_on_cx_validation', practices.dermatology, physicians.falk, 9),
      refusedConnection(member),
      connect(member, 50, 'accepted_connections', practices.laboratory),
      connect(member, 60, 'pending_portal_connections', practices.redMountain, physicians.nambiar, 2),
      connect(member, 70, 'expired_connections', practices.urgentCare, undefined, 400),
      connect(member, 80, 'revoked_connections', practices.redMountain, physicians.hale),
      connect(member, 90, 'rejected_connections', practices.oldMill, physicians.sloan, 30),
    ]
  },
}
/** The member's authorization has ended, or will soon. */
const isRenewable = ({ authorization: { status } }: Connection) => status.id !== AUTH_STATUS.ACTIVE
/**
 * A member who was warned is renewable but not over: the connection still counts in `statusOf`,
 * while the location can be authorized again.
 */
const isOver = ({ authorization: { status } }: Connection) => [AUTH_STATUS.EXPIRED, AUTH_STATUS.REVOKED].includes(status.id)
/**
 * Callers change this array in place, with `push` and `splice`. Assigning a new array to a
 * variable would leave the stored one as it was.
 */
export const connectionsOf = ({ member, platform }: Whose) =>
  platform.own(member, 'connections', () => (member.portals && samples[member.portals]?.(member)) ?? [])
/**
 * Expects the connection id as the first of the request's ids, and refuses the request if the
 * member has no such connection.
 */
const connectionIn = (asked: Asked) => found(connectionsOf(asked).find(({ id }) => String(id) === asked.ids[0]))

/**
 * Fills either `practice` or `physician_practice_location` and sets the other to null. The
 * doctor's name decides, since `connect` sets it just for connections to a physician.
 */
function listed(connection: Connection): MedicalRecordConnection {
  const { authorization, doctor_full_name: full_name, id, location_address: address, place, request_status } = connection
  return {
    id, request_status, authorization, practice: full_name ? null : { name: place.name, address },
    physician_practice_location: full_name ? { physician: { full_name }, address } : null,
  }
}

/**
 * Filters the member's connections, then sorts them into their lists. A connection must pass each
 * filter that the request uses.
 */
function listConnections(asked: Asked): MedicalRecordConnections {
  const { every, query } = asked
  // A key that the request leaves out lets everything through, and several values for one key are
  // alternatives. A missing id turns into the text "null" or "undefined", so a filter by physician
  // id drops connections to a practice.
  const wanted = (key: string, id?: number | null) => !every(key).length || every(key).includes(String(id))
  // Compares dates as text, which works while they are written year first. Both ends are included.
  // An empty date passes if no start is asked for, but fails against a real start date.
  const between = (name: string, date = '') =>
    date >= (query[`${name}_start_date`] ?? '') && date <= (query[`${name}_end_date`] ?? '9999')
  // The request sends an id, but physicians carry the names of their specialities, so the id is
  // translated first. Connections without a physician fail this filter.
  const speciality = specialties.find(({ id }) => String(id) === query.specialities)?.name
  // `show_labs` switches between two views: "true" gives labs alone, and anything else gives the
  // connections that aren't labs.
  const all = connectionsOf(asked).filter(({ authorization, id, is_lab, physician_id, practice_id, request_status }) =>
    is_lab === (query.show_labs === 'true')
    && wanted('connections', id) && wanted('physicians', physician_id) && wanted('practices', practice_id)
    && wanted('connection_status', request_status.id) && wanted('authorization_status', authorization.status.id)
    && (!speciality || physicianWith(physician_id)?.specialities.includes(speciality))
    && between('authorized_on', authorization.created_at) && between('expired_on', authorization.expiry_date ?? ''))
  // Each known list gets its key, with an empty array if nothing matched.
  return Object.fromEntries(CONNECTION_LISTS
    .map((list) => [list, all.filter((one) => one.list === list).map(listed)])) as MedicalRecordConnections
}

const ofPortal: Place[] = [practices.harborview, practices.harborviewFivePoints]
/** The newest connection decides the status. Expired and revoked ones don't count. */
function statusOf(asked: Whose, own: (connection: Connection) => boolean, places: Place[]): MrcStatus {
  const connections = connectionsOf(asked).filter((one) => own(one) && !isOver(one))
  // New connections are pushed to the end, so the last one is the newest. In "one of each", Dr.
  // Rahimi's last is 40 with wrong credentials, so the status says that credentials are needed,
  // though 7 still makes `is_connected` true.
  const latest = connections.at(-1)
  const isAuthorized = (place: Place) => connections.some((one) => one.place === place)
  // The need for credentials goes before the request status. Without a connection that counts, the
  // status is "not connected".
  const code = latest?.credentials_required ? STATUS.NEED_CREDENTIALS : latest?.request_status.id ?? STATUS.NOT_CONNECTED
  // One place without a connection is enough for `if_unauthorized`, so it can be true along with
  // `is_connected`. For an unknown id `places` is empty, and the flag is then false.
  return {
    accumulated_status: code, mrc_status: code,
    is_connected: connections.some(({ list }) => list === 'accepted_connections'),
    if_unauthorized: !places.every(isAuthorized),
    // Members who have linked the client's patient portal reach these practices through it.
    is_mychart_enabled: !!asked.member.profile.external_service_ids?.[OV_CONSTANTS.MYCHART] && places.some((place) => ofPortal.includes(place)),
    is_lab: places.some((place) => labs.includes(place)), parent_organization: null,
    location_mrc_support_map: places.map((place) => ({
      is_authorized: isAuthorized(place), no_portal: withoutPortal.includes(place), is_supported: true,
    })),
  }
}
export const providerStatus = (whose: Whose, id: number) =>
  statusOf(whose, ({ physician_id }) => physician_id === id, physicianWith(id)?.practices ?? [])
/**
 * Wrapping and flattening gives a list of one place, or an empty list for an unknown id.
 * Connections to a physician at this practice don't count, because their `practice_id` is null.
 */
export const practiceStatus = (whose: Whose, id: number) =>
  statusOf(whose, ({ practice_id }) => practice_id === id, [placeWith(id) ?? []].flat())

// Portals

const portal = (id: number, name: string, request_status: number, special: Partial<Portal> = {}): Portal => ({
  id, name, request_status, physician_names: [], practice_names: [], is_labs_only_portal: false,
  affected_member_connections: [id * 10], ...special,
})
/**
 * Made anew on each call, since `settle` changes the status of the portal that it moves.
 */
const refusedPortal = () =>
  portal(4, 'Bayside Cardiology Portal', PORTAL.FOUR, { physician_names: [shownName(physicians.rahimi)] })

/**
 * Portals without their own `affected_member_connections` get ten times their id: portal 1 stands
 * for connection 10.
 */
const foundPortals = (): Partial<Record<Portals, Partial<PortalDoctorList>>> => ({
  'one of each': {
    credentials_required_portals: [
      portal(
        1, 'Harborview Patient Portal', PORTAL.TWO,
        { physician_names: [shownName(physicians.ortiz), shownName(physicians.whitaker)] },
      ),
      portal(2, 'Elm Street Health Online', PORTAL.TWO, { practice_names: [practices.elmStreet.name] }),
    ],
    practice_pending_on_cx: [
      portal(3, 'Unknown portal', PORTAL.ONE, {
        unknown_organization: true,
        physician_name_address: [[shownName(physicians.falk), shownAddress(practices.dermatology)]],
      }),
    ],
    wrong_credentials_portals: [refusedPortal()],
    connected_portals: [portal(5, practices.laboratory.name, PORTAL.THREE, { is_labs_only_portal: true })],
  },
  refused: { wrong_credentials_portals: [refusedPortal()] },
  unsupported: {
    unsupported_portals: [
      portal(6, 'Old Mill Clinic Portal', PORTAL.FIVE, { physician_names: [shownName(physicians.sloan)] }),
    ],
  },
})
/**
 * Starts with an empty array for each list, so that code below can push and filter without
 * checking. The sample's lists then replace some of them.
 */
const portalsOf = ({ member, platform }: Asked) => platform.own<PortalDoctorList>(member, 'portals', () =>
  ({ ...Object.fromEntries(PORTAL_LISTS.map((list) => [list, []])), ...member.portals && foundPortals()[member.portals] }) as PortalDoctorList)
/** Portals of which the member knows that they can't be connected. */
const seenOf = ({ member, platform }: Asked) => platform.own(member, 'seen portals', () => new Set<number>())

/** Portals of the requested connections. If the request names none, all that the member hasn't marked as seen. */
function portalsFor(asked: Asked): PortalDoctorList {
  const { every, query: { physician, practice } } = asked
  // A physician goes before a practice if the request names both.
  const isAt = ({ physician_id, practice_id }: Connection) =>
    String(physician ? physician_id : practice_id) === (physician ?? practice)
  // A physician or practice is first translated into connection ids, because portals know nothing
  // but those.
  const connections = physician || practice
    ? connectionsOf(asked).filter(isAt).map(({ id }) => String(id)) : every('connection_list')
  // Testing `physician` and `practice` again matters when they have no connections: the reply is
  // then empty and doesn't fall back to the unseen portals. Portals asked for by connection appear
  // even if they were marked as seen.
  const isAsked = (one: Portal) => connections.length || physician || practice
    ? one.affected_member_connections.some((id) => connections.includes(String(id))) : !seenOf(asked).has(one.id)
  // The arrays are new but the portals in them are the stored objects, so pushing to the result
  // doesn't change what is kept.
  return Object.fromEntries(Object.entries(portalsOf(asked))
    .map(([list, all]) => [list, all.filter(isAsked)])) as PortalDoctorList
}

const SIGNERS: Record<number, string> = { 1: 'Self', 2: 'Parent', 3: 'Guardian', 4: 'Authorized Representative' }

/**
 * Files newly authorized connections: it notes who signed, replaces older connections to the same
 * physician and place, and opens a portal for each one that needs credentials.
 */
function release(asked: Asked, connections: Connection[], isEstablished = false): ReleaseReply {
  // Without a signer in the request, id 1 applies, which is the member.
  const authorized_by_id = Number(asked.body.authorized_by ?? 1)
  const signer = { authorized_by_id, authorized_by: SIGNERS[authorized_by_id] }
  for (const { authorization } of connections) Object.assign(authorization, signer)
  // A release for labs alone leaves the task of adding a provider open.
  if (connections.some(({ is_lab }) => !is_lab)) completeTodo(asked, OV_CONSTANTS.ONBOARDING_TODOS.ADD_PROVIDER.id)
  const all = connectionsOf(asked)
  // For connections to a practice both physician ids are undefined and so count as equal. The same
  // physician at another place is left alone.
  const isRenewed = (old: Connection) =>
    connections.some(({ physician_id, place }) => old.place === place && old.physician_id === physician_id)
  // Has to come before the push: the new connections match `isRenewed` too and would be removed
  // with the old ones. `all` stays valid, because `disconnect` changes that same array.
  disconnect(asked, all.filter(isRenewed).map(({ id }) => id))
  all.push(...connections)
  // No portal is opened for an established connection, nor for a place whose records can't be
  // fetched.
  const waiting = isEstablished ? [] : connections.filter(({ place }) => !withoutPortal.includes(place))
  for (const { doctor_full_name, id, is_lab, place } of waiting) {
    const isUnknown = withUnknownPortal.includes(place)
    const { credentials_required_portals, practice_pending_credentials } = portalsOf(asked)
    const list = isUnknown ? practice_pending_credentials : credentials_required_portals
    // A portal at an unknown address takes the id of its place, by which `portal_list` recognizes
    // it. Other portals take the id of their connection.
    list.push(portal(isUnknown ? place.id : id, isUnknown ? place.name : `${place.name} Online`, PORTAL.TWO, {
      affected_member_connections: [id], is_labs_only_portal: is_lab,
      physician_names: doctor_full_name ? [doctor_full_name] : [], practice_names: [place.name],
    }))
  }
  return {
    connections_authorized: connections.map(({ id }) => id), new_connections_count: connections.length,
    connection_already_established: isEstablished,
  }
}

/** Moves a portal and its connections to the lists of connected ones, or of wrong credentials. */
function settle(asked: Asked, id: string, isRight: boolean) {
  const portals = portalsOf(asked)
  // Searches the lists together, because the portal may have been refused before and be tried
  // again.
  const one = Object.values(portals).flat().find((each) => String(each.id) === id)
  if (!one) return
  // Taking the portal out of its old list first keeps it in one list at a time.
  for (const list of PORTAL_LISTS) portals[list] = portals[list].filter((each) => each !== one)
  one.request_status = isRight ? PORTAL.THREE : PORTAL.FOUR
  portals[isRight ? 'connected_portals' : 'wrong_credentials_portals'].push(one)
  // Portal 4 with the right credentials, for example, moves connection 40 from `wrong_credentials`
  // to `accepted_connections`.
  for (const connection of connectionsOf(asked)) {
    if (!one.affected_member_connections.includes(connection.id)) continue
    put(connection, isRight ? 'accepted_connections' : 'wrong_credentials')
  }
}
/** User names tried, by portal: "wrong" is refused, "slow" never gets an answer. */
const triedOf = ({ member, platform }: Asked) => platform.own<Record<string, string>>(member, 'credentials', () => ({}))
/** Stores the result at once, so that it also counts if the member doesn't wait for it. */
function tryCredentials(asked: Asked, id: string): StoredCredentials {
  // The name is kept even if no portal has this id. `mrc_automation_status_check` reads it later
  // to work out the result.
  const username = triedOf(asked)[id] = String(asked.body.username)
  if (username !== 'slow') settle(asked, id, username !== 'wrong')
  // The reply is the same for right and wrong names; the client learns the result from the status
  // check.
  return { id: Number(id), is_automation_triggered: true, max_automation_verification_wait_time: 45 }
}

/**
 * One shared connection is enough to remove a portal, even if it also serves others. The
 * connections themselves stay.
 */
function closePortals(asked: Asked, connections: number[]) {
  const portals = portalsOf(asked)
  for (const list of PORTAL_LISTS) {
    portals[list] = portals[list].filter((one) => !one.affected_member_connections.some((id) => connections.includes(id)))
  }
}
function disconnect(asked: Asked, connections: number[]) {
  closePortals(asked, connections)
  const all = connectionsOf(asked)
  // Refills the stored array instead of replacing it. The connections to keep are picked before
  // `splice` empties it.
  all.splice(0, Infinity, ...all.filter(({ id }) => !connections.includes(id)))
}

const removalReasons: RemovalReason[] = [
  { id: 1, text: 'I no longer see this provider' },
  { id: 2, text: 'I do not have an account at this portal' },
  { id: 3, text: 'Other', extra_info_required: true },
]

const refusalQuestions: RefusalQuestion[] = [{
  id: 1, text: 'Why don’t you want to connect your records?',
  options: [
    { id: 11, text: 'I worry about my privacy' },
    { id: 12, text: 'I don’t have the time right now' },
    { id: 13, text: 'Another reason', extra_info_required: true },
  ],
}]
const answeredSurveys = ({ member, platform }: Asked) => platform.own(member, 'refusal surveys', () => new Set<string>())
/**
 * Makes one key of survey and subject. `String` lets an id from the query and one from the body
 * agree: 7 and "7" both end in "/7".
 */
const surveyAbout = (survey = '', { physician, practice }: Record<string, unknown>) =>
  `${survey}/${String(physician ?? practice)}`

export const connections: Handlers = {
  mrc_status: {
    // An id that nobody knows isn't refused here; it gets the status "not connected".
    GET: (asked): ProviderMrcStatus => ({
      physicians: Object.fromEntries(asked.every('physician').map((id) => [id, providerStatus(asked, Number(id))])),
      practices: Object.fromEntries(asked.every('practice').map((id) => [id, practiceStatus(asked, Number(id))])),
    }),
  },
  medical_record_connection_list: { GET: listConnections },
  'medical_connection_detail.base': {
    GET: (asked): MedicalRecordConnectionDetail => {
      // Leaves out the two bookkeeping fields, so that they don't reach the client.
      const { list: _list, place: _place, ...detail } = connectionIn(asked)
      return detail
    },
  },
  'medical_connection_detail.revoke': {
    POST: (asked) => {
      const revoked = put(connectionIn(asked), 'revoked_connections')
      revoked.authorization.revocation_date = day()
      // Without this, a portal could still ask for credentials, and `settle` would move the
      // revoked connection back to the accepted ones.
      closePortals(asked, [revoked.id])
    },
  },

  doctor_authorization_detail: {
    GET: (asked): AuthorizableProvider[] => asked.every('physician_id').map((wanted) => {
      const physician = found(physicianWith(wanted))
      // Renewable connections don't count, so a location with an expired, revoked or soon ending
      // authorization can be chosen again.
      const connected = connectionsOf(asked).filter((one) => one.physician_id === physician.id && !isRenewable(one))
      return {
        name_prefix: 'Dr.', full_name: `${physician.first_name} ${physician.last_name}`,
        locations: physician.practices.map((place) => ({
          id: locationId(physician, place), name: place.name, address: shownAddress(place),
          connection_possible: !withoutPortal.includes(place) && !connected.some((one) => one.place === place),
        })),
      }
    }),
  },
  practice_connection_status: {
    GET: (asked): AuthorizableFacility => {
      const place = found(placeWith(asked.ids[0]))
      const is_unauthorized = !connectionsOf(asked).some((one) => one.practice_id === place.id && !isRenewable(one))
      return {
        id: place.id, full_name: place.name, address: shownAddress(place), is_unauthorized, is_lab: labs.includes(place),
      }
    },
  },
  authorize_location: {
    POST: (asked) => {
      const { location_list, signature } = asked.body as unknown as LocationsRelease
      if (!signature || !location_list.length) refuse({ location_list: ['Choose a location.'] })
      // Builds each pair of physician and place and keeps those whose location id was sent.
      // Physician 12 at place 3 has id 12 * 100 + 3 = 1203. Such ids stay unique while place ids
      // are below 100. Ids without a pair are dropped silently.
      const chosen = providers
        .flatMap((physician) => physician.practices.map((place) => ({ physician, place })))
        .filter(({ physician, place }) => location_list.includes(locationId(physician, place)))
      // Dr. Tilley's practice has a portal that is connected already.
      const isEstablished = chosen.some(({ physician }) => physician.id === physicians.tilley.id)
      // Decided once for the whole release, so the other chosen locations follow.
      const list = isEstablished ? 'accepted_connections' : 'credentials_pending'
      return release(asked, chosen.map(({ physician, place }) =>
        connect(asked.member, asked.platform.newId(), list, place, physician, 0)), isEstablished)
    },
  },
  authorize_practice: {
    POST: (asked) => {
      const { practice } = asked.body as unknown as PracticeRelease
      const place = found(placeWith(practice))
      // Leaving out the physician makes this a connection to the practice itself. With 0 days ago,
      // the authorization starts today.
      return release(asked, [connect(asked.member, asked.platform.newId(), 'credentials_pending', place, undefined, 0)])
    },
  },

  portal_doctor_list: { GET: portalsFor },
  mark_portal_seen: { POST: (asked) => { for (const id of asked.body.portal_id_list as number[]) seenOf(asked).add(Number(id)) } },
  portal_list: {
    GET: (asked) => {
      const { credentials_required_portals, practice_pending_credentials, wrong_credentials_portals } = portalsFor(asked)
      // Shows the lists in which the member can enter credentials. Portals at an unknown address
      // get `no_portal` instead of a name, and `member_portal_id` appears once a user name was
      // tried.
      return [...credentials_required_portals, ...practice_pending_credentials, ...wrong_credentials_portals].map((one): PortalEntry => ({
        ...one, ...withUnknownPortal.some(({ id }) => id === one.id) ? { no_portal: true } : { portal_name: one.name }, is_labs_only_portal: !!one.is_labs_only_portal,
        physician_practice_map: one.physician_names.map((name) => [name, one.practice_names[0] ?? '']),
        member_portal_id: triedOf(asked)[one.id] ? one.id : null, locations: [{ phone: practices.harborview.phone }],
        username_reset_url: 'https://portal.harborview.example/username',
        password_reset_url: 'https://portal.harborview.example/password',
      }))
    },
  },
  member_portal: {
    POST: (asked) => tryCredentials(asked, String(asked.body.portal)),
    PUT: (asked) => tryCredentials(asked, asked.ids[0]!),
  },
  provider_credentials: { POST: (asked) => tryCredentials(asked, String(asked.body.practice)) },
  suggest_unknown_portal_url: { POST: () => ({}) },
  mrc_automation_status_check: {
    GET: (asked): AutomationStatus => {
      const [id = ''] = asked.ids
      const username = triedOf(asked)[id]
      // For "slow" the answer stays open: null, with the automation still running.
      return username === 'slow' ? { is_valid: null, is_automation_triggered: true }
        : { is_valid: username !== 'wrong', is_automation_triggered: false }
    },
  },

  medical_connection_remove_reasons: { GET: () => removalReasons },
  dismiss_member_connection: {
    POST: (asked) => {
      const { member_connection_ids, other, reason_id } = asked.body
      const reason = removalReasons.find(({ id }) => id === reason_id)
      // Reason 3 needs a text in `other`; the first two are enough on their own.
      if (!reason || (reason.extra_info_required && !other)) refuse({ reason_id: ['Tell us your reason.'] })
      // Ids must be numbers here, as `disconnect` compares them strictly.
      disconnect(asked, member_connection_ids as number[])
    },
  },
  member_connection_interest: { POST: () => ({}) },
  medical_record_connection_refusal_survey: {
    GET: (asked) => ({
      is_survey_completed: answeredSurveys(asked).has(surveyAbout(asked.ids[0], asked.query)),
      refusal_survey: refusalQuestions,
    }),
    // The braces keep the set that `add` returns out of the reply.
    PUT: (asked) => { answeredSurveys(asked).add(surveyAbout(asked.ids[0], asked.body)) },
  },

  medical_record_auth_document_share: {
    GET: ({ ids }) => {
      if (ids[0] !== '1') throw new Refusal(NOT_FOUND)
      return { first_name: 'Ada', last_name: 'Fenwick' }
    },
    POST: ({ body, member }) => {
      if (body.email === member.email) refuse({ email: ['This is your own address.'] })
    },
  },
  medical_record_auth_share_access: {
    POST: ({ body }) => {
      // The result isn't used, so the check has to throw to keep the document's address from a
      // wrong password.
      checkSharePassword(body.member_connection_authorization_share_password)
      return { authorization_pdf: documentAddress('Health Information Release Form') }
    },
  },
}
