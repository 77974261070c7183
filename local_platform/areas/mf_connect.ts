/*
 * Answers the `mf.` calls about patient portals and where they are used, from sample data in
 * memory. Directory and portal lookups read fixed tables. Connections live in one list per member,
 * which `connectionsOf` gets from `platform.own`; creating and deleting change that list in place,
 * so later calls see the result. A created connection with a known portal, or an updated one,
 * starts out refreshing, and the next read by ID settles it from the password.
 */
import type { MfConnection, MfCredentials, MfDirectoryEntry, MfPortal } from '@/modules/third_party_integrations/mf_connect/mfConnectClient'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { physicians, practices } from '../world'

const PROFILE = { id: 71 }
/**
 * The address is made from the name, so 'Heart Center Online' ends in `heart-center-online/`.
 * `more` is spread last and therefore overrides the defaults, as the suspended and inactive
 * portals need.
 */
const portal = (id: number, name: string, more: Partial<MfPortal> = {}): MfPortal => ({
  id, name, primaryUrl: `https://portal.example/${name.toLowerCase().replaceAll(' ', '-')}/`, status: 'ACTIVE', type: 'CLINIC', typeInfo: { name: 'CLINIC' }, ...more,
})
const portals = [
  portal(1, 'Harborview Records'), portal(2, 'Heart Center Online'), portal(3, 'Elm'), portal(4, 'Elm North'),
  portal(5, 'Lakeview Health', { status: 'SUSPENDED' }), portal(6, 'Old Mill Practice', { status: 'INACTIVE' }),
]
/**
 * Both sides are compared as text because IDs arrive as path text, as numbers or as null. An ID of
 * null or undefined matches no portal and gives undefined.
 */
const find = (id: unknown) => portals.find((one) => String(one.id) === String(id))

/**
 * IDs run down from 30 to 26, and just the first sample has ever succeeded. The last row names no
 * portal, so its `portal` is undefined and readers have to allow for that.
 */
const samples = (): MfConnection[] => [
  ['JOB_SUCCESS', 1], ['JOB_USER_CREDENTIALS', 3], ['JOB_USER_SECURITY_QUESTION', 4], ['PORTAL_SUSPENDED', 5], ['PORTAL_NO_PORTAL'],
].map(([status, id], place) => ({ id: 30 - place, status: String(status), hasEverSucceeded: !place, portal: find(id), profile: PROFILE }))
/**
 * Handlers push to and splice the array returned here, so it has to be the kept one and not a
 * copy. Members whose `portals` is not 'listed' start with an empty list but can still add to it.
 */
const connectionsOf = ({ member, platform }: Asked) =>
  platform.own(member, 'portal connections', () => (member.portals === 'listed' ? samples() : []))
/** Returns the connection. If its portal was checking the password, it has answered by now. */
function connectionOf(asked: Asked) {
  const found = connectionsOf(asked).find(({ id }) => String(id) === asked.ids.at(-1))
  if (!found) throw new Refusal(404, { message: 'There is no such connection.' })
  // The verdict is written into the kept connection, so the status stays settled on later reads.
  // Other statuses are left alone, which is why the samples keep theirs and a placeholder stays a
  // placeholder.
  if (found.status === 'JOB_REFRESHING') Object.assign(found, judged(found.credentials))
  return found
}
/**
 * A password other than 'wrong', even a missing one, counts as a success. The failure leaves out
 * `hasEverSucceeded`, so a connection that once worked still says so after a bad password.
 */
const judged = (credentials?: MfCredentials) => credentials?.password === 'wrong'
  ? { status: 'JOB_USER_CREDENTIALS' } : { status: 'JOB_SUCCESS', hasEverSucceeded: true }

const addressOf = ({ address_line_1: address, city, state, zipcode }: typeof practices.harborview) => ({ address, city, state, zipcode })
const located = (place: typeof practices.harborview): MfDirectoryEntry => ({
  practiceId: place.id, name: place.name, displayName: place.name, practice: { name: place.name }, address: addressOf(place),
  fullAddress: `${place.address_line_1}, ${place.city}, ${place.state} ${place.zipcode}`,
})
/** Offices with one portal, with two and with none. */
const offices = [practices.harborview, practices.heartCenter, practices.eyeClinic].map((place, at): MfDirectoryEntry =>
  ({ ...located(place), officeId: 11 + at, type: 'OFFICE' }))
/** An office and a facility may have the same id, so `portalsOf` names the type, too. */
const facilities: MfDirectoryEntry[] = [{ ...located(practices.hospital), facilityId: 12, type: 'FACILITY' }]
/**
 * Keys join type and ID: 'OFFICE 12' leads to portals 2 and 3, but 'FACILITY 12' to the suspended
 * portal 5. Office 13 has no entry, and the lookup turns that into an empty list.
 */
const portalsOf: Record<string, number[] | undefined> = { 'OFFICE 11': [1], 'OFFICE 12': [2, 3], 'FACILITY 12': [5] }
/**
 * The second doctor works at two offices and a facility, so one answer can cover both kinds of
 * place.
 */
const doctors: (MfDirectoryEntry & { places: MfDirectoryEntry[] })[] = [
  { providerId: 21, providerName: `${physicians.ortiz.first_name} ${physicians.ortiz.last_name}`, fullAddress: offices[0]!.fullAddress, places: offices.slice(0, 1) },
  { providerId: 22, providerName: `${physicians.rahimi.first_name} ${physicians.rahimi.last_name}`, fullAddress: offices[1]!.fullAddress, places: [...offices.slice(1), ...facilities] },
]

/**
 * `mf.findAllConnections` swaps the portal for its ID as text, or undefined where there is none,
 * while `mf.findConnectionsForUser` returns the connections with their portals. Neither settles a
 * refreshing connection; that takes a read by ID.
 */
export const mfConnect: Handlers = {
  'mf.findAllProfiles': { GET: () => [{ id: 70, isSelf: false }, { ...PROFILE, isSelf: true }] },
  'mf.findAllConnections': { GET: (asked) => connectionsOf(asked).map(({ portal, ...connection }) => ({ ...connection, portalId: portal && String(portal.id) })) },
  'mf.findConnectionsForUser': { GET: connectionsOf },
  'mf.findConnectionById': { GET: connectionOf },
  'mf.createConnection': {
    POST: (asked) => {
      const { credentials, portalId } = asked.body as { credentials: MfCredentials, portalId: number | null }
      // Refused before anything is stored. The value of `error` is itself JSON text inside the
      // answer, hence the separate `stringify`.
      if (credentials.username === 'nobody') throw new Refusal(401, { error: JSON.stringify({ status: 401, message: 'Unauthorized' }) })
      // Without a matching portal, as with a `portalId` of null, the connection becomes a
      // placeholder with portal ID 0.
      const chosen = find(portalId)
      const connection: MfConnection = {
        id: asked.platform.newId(), status: chosen ? 'JOB_REFRESHING' : 'PORTAL_PLACEHOLDER', credentials, profile: PROFILE,
        portal: chosen ?? { id: 0, name: 'Pending portal', typeInfo: { name: 'PLACEHOLDER_PORTAL' } },
      }
      connectionsOf(asked).push(connection)
      return connection
    },
  },
  'mf.updateConnection': {
    PUT: (asked) => {
      const found = connectionsOf(asked).find(({ id }) => String(id) === asked.ids.at(-1))!
      // Going back to refreshing makes the next read by ID judge the new password.
      // `hasEverSucceeded` is not touched.
      Object.assign(found, { status: 'JOB_REFRESHING', credentials: asked.body.credentials })
      return { id: found.id, connectionStatus: 'REFRESHING' }
    },
  },
  'mf.deleteConnection': {
    DELETE: (asked) => {
      const all = connectionsOf(asked)
      // `connectionOf` throws for an unknown ID before `splice` runs; otherwise an index of -1
      // would remove the last connection. It returns an element of this same array, so `indexOf`
      // finds it by identity.
      all.splice(all.indexOf(connectionOf(asked)), 1)
    },
  },
  'mf.findAllDirectorySearch': {
    // Doctors are matched by `providerName`, places by `displayName`. The search ignores case and
    // outer spaces, and a blank one matches all entries.
    GET: ({ query }) => [...doctors, ...offices, ...facilities].filter(({ displayName, providerName }) =>
      (providerName ?? displayName)!.toLowerCase().includes(query.searchQuery!.trim().toLowerCase())),
  },
  'mf.getProviderWithLocations': {
    GET: ({ ids }) => {
      // The doctor's places lose `fullAddress` and are then split by which ID they carry. An
      // unknown provider gives undefined for both lists instead of a refusal.
      const places = doctors.find(({ providerId }) => String(providerId) === ids.at(-1))?.places.map(({ fullAddress: _, ...place }) => place)
      return { facilities: places?.filter(({ facilityId }) => facilityId), offices: places?.filter(({ officeId }) => officeId) }
    },
  },
  'mf.fetchOfficeById': { GET: ({ ids }) => offices.find(({ officeId }) => String(officeId) === ids.at(-1)) },
  'mf.fetchFacilityById': { GET: ({ ids }) => facilities.find(({ facilityId }) => String(facilityId) === ids.at(-1)) },
  'mf.findPortalById': {
    GET: ({ ids }) => {
      const found = find(ids.at(-1))
      if (!found) throw new Refusal(404, { message: 'There is no such portal.' })
      return found
    },
  },
  'mf.fetchPortalsByUrl': { GET: ({ query }) => portals.filter(({ primaryUrl }) => primaryUrl!.includes(query.primaryUrl!.replace(/^https?:\/\//, ''))) },
  'mf.findPortalsByDirectoryId': { GET: ({ query }) => (portalsOf[`${query.directoryLocationType} ${query.directoryLocationId}`] ?? []).map(find) },
}
