/*
 * Sends the widget's requests to the records service and brings its answers into one shape.
 * `setMfConnectData` has to come first, as it sets the base address and the data from which each
 * request takes its ids, token and key. Requests for lists turn an empty answer into an empty
 * array, and failures leave as errors with the service's own status and message. The data object
 * is shared with whoever passed it in, so changes to the token or the profile are seen on both
 * sides.
 */
import { RestClient } from '@/core/rest/client'
import type { ApiError } from '@/core/rest/client'
import type { MfConnectData } from './mfConnectService'

type Id = string | number

export interface MfProfile { id: Id, isSelf?: boolean }
export interface MfPortal {
  id: Id
  name: string
  primaryUrl?: string
  status?: 'ACTIVE' | 'INACTIVE' | 'SUSPENDED' | 'IN_DEV'
  type?: string
  typeInfo?: { name?: string }
}
export interface MfConnection {
  id: number
  status: string
  /** Only in the answer to a change. Its values differ from those of `status`. */
  connectionStatus?: string
  /** What the portal wants of the member, in the service's words. */
  statusMessage?: string | null
  hasEverSucceeded?: boolean
  /** Missing while the portal isn't known yet. */
  portal?: MfPortal
  portalId?: string
  profile?: { id: Id }
  providers?: object[]
  associatedProvidersList?: object[]
  credentials?: MfCredentials
}
export interface MfCredentials { username?: string, password?: string }
/** A doctor if it has a `providerId`, otherwise a practice or one of its places. */
export interface MfDirectoryEntry {
  providerId?: Id
  practiceId?: Id
  providerName?: string
  displayName?: string
  fullAddress?: string
  officeId?: Id
  facilityId?: Id
  type?: 'OFFICE' | 'FACILITY'
  sourceId?: Id
  name?: string
  practice?: { name?: string } | null
  address?: { address?: string, city?: string, state?: string, zipcode?: string } | null
}
export interface MfLocation { id: Id | null, type: 'OFFICE' | 'FACILITY' | null }
interface NewConnection { portalId: Id | null, credentials: MfCredentials, providerNameAlias: string | null, location: MfLocation }

type Version = 'v1' | 'v2'

/**
 * Client of the service that fetches the medical records, which isn't part of the
 * platform. Each event hands this client to the page that has opened the widget.
 */
export class MfConnectClient {
  readonly #rest = new RestClient()
  #data!: MfConnectData

  getMfConnectData = () => this.#data
  /** If the member's profile can't be found, the widget goes on without it. */
  async setMfConnectData(data: MfConnectData) {
    // Kept as it is, not copied. The address has to be set before the profiles are asked for, as
    // that request already needs it.
    this.#data = data
    // Leaves exactly one slash at the end, whether the given address has none or several.
    this.#rest.baseUrl = `${data.url.replace(/\/+$/, '')}/`
    const profiles = await this.findAllProfiles().catch(() => undefined)
    // The answer is checked, as it may be something other than a list. If several profiles are
    // marked as the member's own, the last one counts. If none is, a `profileId` that was passed
    // in stays.
    const own = Array.isArray(profiles) ? profiles.findLast((profile) => profile?.isSelf) : undefined
    if (own) data.profileId = own.id
  }
  setAccessToken(token: string) { this.#data.accessToken = token }
  getProfileId = () => this.#data.profileId
  setProfileId(id: Id) { this.#data.profileId = id }

  /**
   * Reads the data anew for each request, so a token set by `setAccessToken` counts from the next
   * one on. Paths start with the version, then customer and user: v1/customers/c/users/u/portals.
   * The key's header is left out if there is no key.
   */
  #one(version: Version, path: Id[]) {
    const { accessToken, apiKey, customerUuid, userUuid } = this.#data
    return this.#rest.one(version, 'customers', customerUuid, 'users', userUuid, ...path)
      .withHeaders({ Authorization: `Bearer ${accessToken}`, ...apiKey && { 'x-api-key': apiKey } })
  }
  #get = <T>(version: Version, path: Id[], query?: object) => inItsWords(this.#one(version, path).get<T>(query))
  /**
   * The service may answer with nothing or null instead of a list. Both become an empty array, so
   * callers can loop without a check. A failure still rejects.
   */
  #list = async <T>(version: Version, path: Id[], query?: object) => await this.#get<T[] | '' | null>(version, path, query) || []
  #send = <T>(method: 'post' | 'put', version: Version, path: Id[], body: object, query?: object) =>
    inItsWords(this.#one(version, path).withHeaders({ 'Content-Type': 'application/json' })[method]<T>(body, query))

  findAllProfiles = () => this.#get<MfProfile[]>('v1', ['profiles'])
  findProfileById = (id: Id) => this.#get<MfProfile>('v1', ['profiles', id])

  findAllConnections = () => this.#list<MfConnection>('v1', ['connections'])
  findConnectionsForUser = () => this.#list<MfConnection>('v1', ['ui', 'connections'])
  findConnectionById = (id: Id) => this.#get<MfConnection>('v1', ['ui', 'connections', id])
  findConnectionByProfileIdAndConnectionId = (profileId: Id, id: Id) => this.#get<MfConnection>('v1', ['profiles', profileId, 'connections', id])
  createConnection = (connection: NewConnection) => this.#send<MfConnection>('post', 'v1', ['ui', 'connections'], connection)
  /**
   * Sends the whole connection as the body, not just what has changed, which is why
   * `changedConnection` keeps a full one. `refresh` is left out of the query unless it is true.
   */
  updateConnection = (profileId: Id, connection: MfConnection, refresh?: boolean) =>
    this.#send<MfConnection>('put', 'v2', ['profiles', profileId, 'connections', connection.id], connection, refresh ? { refresh } : {})
  updateProviderConnectionInfo = (connectionId: Id, provider: { providerId: Id }) =>
    this.#send<unknown>('put', 'v1', ['connections', connectionId, 'providers', provider.providerId], provider)
  deleteConnection = (profileId: Id, id: Id) => inItsWords(this.#one('v2', ['profiles', profileId, 'connections', id]).remove())

  findAllDirectorySearch = (query: { searchQuery: string, zip: string }) => this.#list<MfDirectoryEntry>('v2', ['search'], query)
  getProviderWithLocations = (id: Id) =>
    this.#get<{ facilities?: MfDirectoryEntry[], offices?: MfDirectoryEntry[] } | ''>('v1', ['providers', id], { includeLocations: true })
  fetchOfficeById = (id: Id, includeProviders?: boolean) => this.#get<MfDirectoryEntry>('v1', ['offices', id], { includeProviders })
  fetchFacilityById = (id: Id, includeOffices?: boolean, includeProviders?: boolean) =>
    this.#get<MfDirectoryEntry>('v1', ['facilities', id], { includeProviders, includeOffices })

  findPortalById = (id: Id) => this.#get<MfPortal>('v1', ['portals', id])
  fetchPortalsByUrl = (primaryUrl: string) => this.#list<MfPortal>('v2', ['portals', 'search'], { primaryUrl })
  /**
   * Id and type go together: if either is missing, neither is sent.
   */
  findPortalsByDirectoryId = (id?: MfLocation['id'], type?: MfLocation['type'], includeChildren?: boolean) =>
    this.#list<MfPortal>('v1', ['portals'], { ...id && type && { directoryLocationId: id, directoryLocationType: type }, includeChildren })

  getLiveDocResources = (profileId: Id, resourceType?: string) => this.#get<unknown>('v1', ['profiles', profileId, 'resources'], { resourceType })
  getLiveDocResourcesById = (profileId: Id, id: Id) => this.#get<unknown>('v1', ['profiles', profileId, 'resources', id])
  getLiveDocSummaries = (profileId: Id, resourceType?: string) =>
    this.#get<unknown>('v1', ['profiles', profileId, 'resources', 'summaries'], { resourceType })
}

/** Errors carry the service's own status and message, which may be wrapped as JSON in `error`. */
async function inItsWords<T>(answer: Promise<T>): Promise<T> {
  // The `await` is needed here, as a promise returned without it would reject outside this `try`.
  try {
    return await answer
  } catch (failure) {
    const error = failure as ApiError
    const { data } = error.response
    // Words wrapped in `error` go before those beside it. A body that isn't an object, such as a
    // page of HTML, counts as saying nothing.
    const told = isRecord(data) ? wrappedIn(data) ?? data : {}
    // Changes the error and throws the same one, so its `response` stays for callers unless the
    // service's fields replace it. Status and message come last to win over empty ones in `told`:
    // with a null status and HTTP 401, `Number(null)` is 0, so 401 is taken. A negative status
    // becomes 0.
    throw Object.assign(error, told, {
      status: Number(told.status) || Math.max(error.status, 0), message: told.message || 'An unknown error occurred.',
    })
  }
}
interface Told { error?: string, message?: string | null, status?: number | string | null }
const isRecord = (data: unknown): data is Told => typeof data === 'object' && !!data
/**
 * Gives undefined if `error` isn't JSON or holds a bare value such as a number, so that the caller
 * falls back to the body itself.
 */
function wrappedIn({ error = '' }: Told) {
  try {
    const record: unknown = JSON.parse(error)
    return isRecord(record) ? record : undefined
  } catch {
    return undefined
  }
}
