import { OV_CONSTANTS } from '@/core/constants'
import { countsAsSeen } from '@/core/guard/countsAsSeen'
import type { Services } from '@/core/orvia'
import { listOf } from '@/core/rest/listOf'
import { recordsOf } from '@/core/rest/recordsOf'
import { readPortalLists } from '@/shared/records/portals'
import type {
  AutomationStatus, GivenPortalLists, PortalCredentials, PortalEntry, RefusalSurvey, RemovalReason, StoredCredentials,
} from '@/shared/records/portals'

/** Status of a member's records at one provider or facility. */
export interface MrcStatus {
  /** Providers only. Like `mrc_status`, a value of `ACCUMULATED_DOCTOR_PROFILE_STATUS`. */
  accumulated_status?: number
  /** Facilities only. */
  mrc_status?: number
  location_mrc_support_map: {
    is_authorized: boolean
    no_portal: boolean
    /** May be the string "false". */
    is_supported: boolean | string
  }[]
  is_connected: boolean
  /** The records come through the client's own patient portal. */
  is_mychart_enabled: boolean
  needs_reauthorization?: boolean
  /** Facilities only: one of the locations lacks an authorization. */
  if_unauthorized?: boolean
  is_lab?: boolean
  /** Labs only: the organisation that is connected in place of the lab. */
  parent_organization?: number | null
}
/** By the id of the provider or facility. */
export interface ProviderMrcStatus { physicians: Record<string, MrcStatus>, practices: Record<string, MrcStatus> }
/** The platform's answer, in which empty lists may be missing. */
type GivenMrcStatus = Partial<Record<keyof ProviderMrcStatus, Record<string, MrcStatus | null> | null>> | null

const withLocations = (given?: Record<string, MrcStatus | null> | null) => Object.fromEntries(
  Object.entries(given ?? {}).flatMap(([id, status]) =>
    status ? [[id, { ...status, location_mrc_support_map: recordsOf(status.location_mrc_support_map) }]] : []))

export interface AuthorizableLocation { id: number, name?: string, address: string, connection_possible: boolean }
export interface AuthorizableProvider {
  name_prefix?: string
  full_name: string
  is_lab?: boolean
  locations: AuthorizableLocation[]
}
export interface AuthorizableFacility {
  id: number
  full_name: string
  address: string
  /** The member can still authorize the facility. */
  is_unauthorized: boolean
  is_lab: boolean
}

interface Signed {
  /** The drawn signature as Base64. */
  signature: string
  /** An `AUTHORIZED_PERSON`, when somebody else signs for the member. */
  authorized_by?: number
}
export interface LocationsRelease extends Signed { location_list: number[] }
export interface PracticeRelease extends Signed { practice: number, is_lab: boolean }
export interface ReleaseReply {
  /** Ids of the connections that were made or renewed. */
  connections_authorized: number[]
  new_connections_count: number
  /** The records come through a portal that the member has connected before. */
  connection_already_established: boolean
}

/** A signed release, which lets the platform get the member's records. */
export interface ConnectionAuthorization {
  id: number
  /** A value of `AUTH_STATUS`. */
  status: { id: number }
  created_at: string
  /** Missing if the release doesn't expire. */
  expiry_date?: string | null
  revocation_date?: string | null
  authorization_pdf: string
  /** Address of the signature's image. */
  signature: string
  /** Text for the signer, such as "Self". */
  authorized_by: string
  authorized_by_id: number
}
interface ConnectionStatus { id: number, display_value: string }

/** A listed connection between the member and a provider's location or a practice. */
export interface MedicalRecordConnection {
  id: number
  physician_practice_location?: { physician?: { full_name: string } | null, address: string } | null
  practice?: { name?: string | null, address: string } | null
  request_status: ConnectionStatus
  authorization: ConnectionAuthorization
}
export const CONNECTION_LISTS = [
  'accepted_connections', 'pending_portal_connections', 'pending_on_cx_validation', 'expired_connections',
  'revoked_connections', 'wrong_credentials', 'rejected_connections', 'pending_on_portal_credentials', 'credentials_pending',
] as const
export type MedicalRecordConnections = Record<typeof CONNECTION_LISTS[number], MedicalRecordConnection[]>

export interface MedicalRecordConnectionDetail {
  id: number
  /** Absent for a practice. */
  physician_id?: number | null
  practice_id?: number | null
  first_name: string
  last_name: string
  date_of_birth: string
  doctor_full_name?: string | null
  practice_name?: string | null
  location_address: string
  is_lab: boolean
  request_status: ConnectionStatus
  /** A value of `MEDICAL_RECORDS_REJECT_REASONS`. */
  reject_reason?: number | null
  credentials_required: boolean
  /** Names of other providers whose records come through this connection. */
  linked_physicians?: string[] | null
  linked_practices?: string[] | null
  /** Missing until a release is signed. */
  authorization?: ConnectionAuthorization | null
}

/** Dates are in `ISO_DATE_FORMAT`. */
export interface ConnectionListQuery {
  connections?: number[]
  physicians?: number[]
  practices?: number[]
  connection_status?: number
  authorization_status?: number | number[]
  specialities?: number
  authorized_on_start_date?: string
  authorized_on_end_date?: string
  expired_on_start_date?: string
  expired_on_end_date?: string
  show_labs: boolean
}

export interface AuthorizationShare {
  email: string
  first_name: string
  last_name: string
  relationship: string
  /** Id of the signed release. */
  authorization: number
}
export interface AuthorizationAccess {
  member_connection_authorization_share: number
  member_connection_authorization_share_password: string
}

export type ProviderId = { physician: number } | { practice: number }
export const providerIdOf = (id: number, isFacility?: boolean): ProviderId =>
  isFacility ? { practice: id } : { physician: id }

const { APIUrls: { endpoints }, ONBOARDING_TODOS } = OV_CONSTANTS

/** The part of `doctorsService` that obtains a member's records from providers and their portals. */
export class RecordConnections {
  constructor(protected services: Services) {}
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** A failure opens no error page: the screen shows it. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  protected underWay: Promise<unknown> = Promise.resolve()
  /** Clears the cache after a change. Searches, profiles and `mrcStatus` wait until the change has ended. */
  protected change<T>(request: Promise<T>): Promise<T> {
    const ended = request.finally(() => this.services.Divurodarez.emptyHttpCache())
    this.underWay = ended.catch(() => {})
    return ended
  }
  forget() { this.underWay = Promise.resolve() }

  // What is connected

  mrcStatus = async (params: { physician?: number[], practice?: number[], provider_credential_workflow: true }): Promise<ProviderMrcStatus> => {
    await this.underWay
    const given = await this.#part(endpoints.mrc_status).getCached<GivenMrcStatus>(params)
    return { physicians: withLocations(given?.physicians), practices: withLocations(given?.practices) }
  }
  getConnectionList = (params: ConnectionListQuery) =>
    this.#one(endpoints.medical_record_connection_list).get<Partial<MedicalRecordConnections> | null>(params)
  medicalConnectionDetail = (id: number) =>
    this.#one(endpoints.medical_connection_detail.base, id).get<MedicalRecordConnectionDetail>()
  medicalConnectionRevoke(id: number) {
    const { base, revoke } = endpoints.medical_connection_detail
    return this.change(this.#one(base, id, revoke).post({}))
  }
  getConnectionRemovalReasons = () =>
    this.#part(endpoints.medical_connection_remove_reasons).get<RemovalReason[]>().then(listOf)
  dismissPortalCredentials = (body: { member_connection_ids: number[], reason_id: number, other?: string }) =>
    this.change(this.#one(endpoints.dismiss_member_connection).post(body))

  // Releases

  getDoctorAuthDetails = async (params: { physician_id: number[], hide_unsupported_locations: true }) =>
    recordsOf(await this.#part(endpoints.doctor_authorization_detail).get<AuthorizableProvider[] | null>(params))
      .map((provider) => ({ ...provider, locations: recordsOf(provider.locations) }))
  getFacilityAuthDetails = (id: number) => this.#part(endpoints.practice_connection_status, id).get<AuthorizableFacility>()
  authorizeLocations = (release: LocationsRelease) =>
    this.#addProvider('authorizeLocations', () => this.change(this.#one(endpoints.authorize_location).post<ReleaseReply>(release)))
  authorizePractices = (release: PracticeRelease) =>
    this.#addProvider(
      'authorizePractices', () => this.change(this.#one(endpoints.authorize_practice).post<ReleaseReply>(release)), !release.is_lab)
  #addProvider = (name: string, sign: () => Promise<ReleaseReply>, isProvider = true) => this.services.onboardingService
    .checkForFirstOnboardingToDoCompleted(ONBOARDING_TODOS.ADD_PROVIDER.id, sign, name, () => isProvider)()

  // Portals and their credentials

  getPortalDoctorList = (params: Partial<ProviderId> & { connection_list?: number[] } = {}) =>
    this.#part(endpoints.portal_doctor_list).get<GivenPortalLists>(params).then(readPortalLists)
  markPortalSeen = async (ids: number[]) => {
    if (countsAsSeen()) await this.#one(endpoints.mark_portal_seen).post({ portal_id_list: ids })
  }
  /** The first entry is the portal whose credentials the member enters next. */
  getPortalList = (params: Partial<ProviderId> & { connection_list?: number[], new_workflow: true }) =>
    this.#part(endpoints.portal_list).get<PortalEntry[] | null>(params)
  createMemberPortal = (body: PortalCredentials) => this.change(this.#one(endpoints.member_portal).post<StoredCredentials>(body))
  updateMemberPortal = (id: number, body: PortalCredentials) =>
    this.change(this.#one(endpoints.member_portal, id).put<StoredCredentials>(body))
  createProviderCredentials = (body: PortalCredentials) =>
    this.change(this.#one(endpoints.provider_credentials).post<StoredCredentials>(body))
  addUserSuggestedUrl = (body: { user_suggested_portal_url: string, practice: number }) =>
    this.#one(endpoints.suggest_unknown_portal_url).post(body)
  /** Polled by the screen. A new status changes the searches, so their cache is cleared. */
  getAutomationStatus = (id: number) => this.#part(endpoints.mrc_automation_status_check, id).get<AutomationStatus>()
    .finally(() => this.services.Divurodarez.emptyHttpCache())
  memberConnectionInterest = (body: { notification_status: number } & ProviderId) =>
    this.#one(endpoints.member_connection_interest).post(body)

  // Why members don't connect

  /** A survey without questions counts as completed. */
  async getConnectionRefusalSurvey(survey: string, id: number, isFacility?: boolean): Promise<RefusalSurvey> {
    const { is_survey_completed, refusal_survey } = await this.#part(endpoints.medical_record_connection_refusal_survey, survey)
      .get<RefusalSurvey>(providerIdOf(id, isFacility))
    const questions = recordsOf(refusal_survey).map((question) => ({ ...question, options: recordsOf(question.options) }))
      .filter(({ options }) => options.length)
    return { is_survey_completed: is_survey_completed || !questions.length, refusal_survey: questions }
  }
  submitConnectionRefusalSurvey = (
    survey: string, body: { survey_answers: { answer: number, extra_info?: string }[] } & ProviderId,
  ) => this.#one(endpoints.medical_record_connection_refusal_survey, survey).put(body)

  // Signed releases that are sent to others

  medicalRecordAuthorizationShare = (body: AuthorizationShare) =>
    this.#one(endpoints.medical_record_auth_document_share).post(body)
  medicalDocumentShareDetail = (shareId: number) =>
    this.#part(endpoints.medical_record_auth_document_share, shareId).forEverybody().get<{ first_name: string, last_name: string }>()
  medicalRecordDocumentShareAccesscheck = (body: AuthorizationAccess) =>
    this.#one(endpoints.medical_record_auth_share_access).forEverybody().post<{ authorization_pdf: string }>(body)
}
