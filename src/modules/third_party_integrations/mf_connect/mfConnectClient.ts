import { RestClient } from '@/core/rest/client'
import type { ApiError } from '@/core/rest/client'
import type { MfConnectData } from './mfConnectService'

type Id = string | number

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
  /** In the answer to a change, in words of its own. */
  connectionStatus?: string
  hasEverSucceeded?: boolean
  portal: MfPortal
  profile?: { id: Id }
  credentials?: MfCredentials
}
export interface MfCredentials { username?: string, password?: string }
/** A doctor, when it has a `providerId`; else a practice, or a place of one. */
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
  practice?: { name?: string }
  address?: { address?: string, city?: string, state?: string, zipcode?: string }
}
export interface MfLocation { id: Id | null, type: 'OFFICE' | 'FACILITY' | null }
interface NewConnection { portalId: Id | null, credentials: MfCredentials, providerNameAlias: string | null, location: MfLocation }

/** The service that fetches the records has nothing in common with the platform's own API. */
export class MfConnectClient {
  readonly #rest = new RestClient()
  readonly #data: MfConnectData

  constructor(data: MfConnectData) {
    this.#data = data
    this.#rest.baseUrl = `${data.url.replace(/\/+$/, '')}/`
    Object.assign(this.#rest.headers, {
      Authorization: `Bearer ${data.accessToken}`, 'Content-Type': 'application/json', ...data.apiKey && { 'x-api-key': data.apiKey },
    })
  }

  #one = (version: 'v1' | 'v2', ...path: Id[]) =>
    this.#rest.one(version, 'customers', this.#data.customerUuid, 'users', this.#data.userUuid, ...path)

  findConnectionsForUser = () => this.#one('v1', 'ui', 'connections').get<MfConnection[]>()
  findConnectionById = (id: Id) => this.#one('v1', 'ui', 'connections', id).get<MfConnection>()
  createConnection = (connection: NewConnection) => this.#one('v1', 'ui', 'connections').post<MfConnection>(connection)
  updateConnection = (connection: MfConnection, refresh: boolean) => this.#one('v2', 'profiles', connection.profile!.id, 'connections', connection.id)
    .put<MfConnection>(connection, refresh ? { refresh } : {})
  deleteConnection = ({ id, profile }: MfConnection) => this.#one('v2', 'profiles', profile!.id, 'connections', id).remove()

  findAllDirectorySearch = (query: { searchQuery: string, zip: string }) => this.#one('v2', 'search').get<MfDirectoryEntry[]>(query)
  getProviderWithLocations = (id: Id) => this.#one('v1', 'providers', id)
    .get<{ facilities?: MfDirectoryEntry[], offices?: MfDirectoryEntry[] } | ''>({ includeLocations: true })
  fetchOfficeById = (id: Id) => this.#one('v1', 'offices', id).get<MfDirectoryEntry>()
  fetchFacilityById = (id: Id) => this.#one('v1', 'facilities', id).get<MfDirectoryEntry>()

  findPortalById = (id: Id) => this.#one('v1', 'portals', id).get<MfPortal>()
  fetchPortalsByUrl = (primaryUrl: string) => this.#one('v2', 'portals', 'search').get<MfPortal[]>({ primaryUrl })
  findPortalsByDirectoryId = ({ id, type }: MfLocation) =>
    this.#one('v1', 'portals').get<MfPortal[]>({ directoryLocationId: id, directoryLocationType: type })
}

/** What the service says itself. It may wrap its words once more. */
export function reasonOf(failure: unknown): string | undefined {
  const record = (failure as ApiError | undefined)?.response?.data as { error?: string, message?: string } | undefined
  try {
    return (JSON.parse(record?.error ?? '') as { message?: string }).message
  } catch {
    return record?.message
  }
}
