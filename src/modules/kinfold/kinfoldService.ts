import { OV_CONSTANTS } from '@/core/constants/first'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import type { KinfoldSectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { askAgain } from '@/core/rest/askAgain'
import { recordsOf } from '@/core/rest/recordsOf'
import type { RouteParams } from '@/core/routes'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { inBrowser } from '@/core/storage/stored'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { checkForFirstOnboardingToDoCompleted } from '@/modules/onboarding/firstTodo'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type {
  KinfoldMember, KinfoldPermissionChoice, KinfoldPermissionSet, KinfoldRelationshipChoice, KinfoldSectionChoice,
  KinfoldSwitchChoice,
} from '@/shared/records/kinfoldMember'

const { APIUrls: { endpoints }, ONBOARDING_TODOS } = OV_CONSTANTS
const kinfoldTerm = inBrowser<string>('kinfoldTerm')

export class KinfoldService {
  constructor(private services: Services) {}
  #grants?: Record<string, number>
  #hasCompleteAccess = false
  #sections: Partial<KinfoldSectionPermissions> = {}
  #switchChoices?: Promise<KinfoldSwitchChoice[]>
  readonly #members = new Map<string, Promise<KinfoldMember[] | { status: number }>>()
  #permissions?: Promise<KinfoldPermissionSet>
  hasNotificationSectionAccess = false

  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()
  #list = async <T>(path: string, query?: object) => recordsOf(await this.#part(path).get<T[] | null>(query))
  /**
   * Reloads the member lists and switch choices after a change, even a
   * failed one: it may have arrived, or somebody may have left already.
   */
  #changesMembers = <T>(change: Promise<T>): Promise<T> => change.finally(() => this.membersChanged())

  getKinfoldSwitchChoices(): Promise<KinfoldSwitchChoice[]> {
    return this.#switchChoices ??= this.#askForSwitchChoices()
  }
  #askForSwitchChoices() {
    const isNewest = () => this.#switchChoices === asked
    const asked = this.#list<KinfoldSwitchChoice>(endpoints.kinfold_switch_choices).then((members) => {
      // An outdated answer may lack new members, so the newest request answers instead.
      if (!isNewest()) return this.getKinfoldSwitchChoices()
      kinfoldMembers.set(members)
      const username = this.services.appStorage.get<UserInfo>('user_info')?.uuid
      Orvia.broadcast('updateKinfoldSwitchData', { username, kinfoldData: members })
      return members
    }).catch((failed: unknown) => {
      if (isNewest()) this.#switchChoices = undefined
      throw failed
    })
    return asked
  }
  refreshKinfoldSwitchChoices() {
    this.#switchChoices = undefined
    return this.getKinfoldSwitchChoices()
  }

  /** Cached by kind of query. A failure resolves with its status and isn't cached. */
  getKinfoldMembers(query: object, refresh = false) {
    const kind = Object.keys(query)[0] ?? ''
    if (refresh) this.#members.delete(kind)
    if (!this.#members.has(kind)) {
      this.#members.set(kind, this.#list<KinfoldMember>(endpoints.kinfold_list, query)
        .catch(({ status, response }: { status: number, response: unknown }) => {
          this.#members.delete(kind)
          return { status, response }
        }))
    }
    return this.#members.get(kind)!
  }

  getKinfoldRelationshipChoices = () => this.#list<KinfoldRelationshipChoice>(endpoints.kinfold_relationship_choices)
  getKinfoldSectionChoices = () => this.#list<KinfoldSectionChoice>(endpoints.kinfold_section_choices)
  getKinfoldPermissionChoices = () => this.#list<KinfoldPermissionChoice>(endpoints.kinfold_permission_choices)
  getFamilyInviteList = () => this.#part(endpoints.kinfold_family_invite_list).get<unknown[]>()

  getKinfoldMemberProfile = (kinfoldId: number) => this.#part(endpoints.kinfold, kinfoldId).get<KinfoldMember>()
  updatePermissions = (body: object, kinfoldId: number) => this.#one(endpoints.kinfold, kinfoldId).post(body)
  kinfoldMemberRemove = (id: number) => this.#changesMembers(this.#one(endpoints.kinfold_member_remove, id).remove())
  kinfoldInviteProfile = (inviteId: number) => this.#part(endpoints.kinfold_family_member_invite, inviteId).get<KinfoldMember>()
  updateKinfoldInvite = (body: object, inviteId: number) => this.#one(endpoints.kinfold_family_member_invite, inviteId).patch(body)
  inviteKinfoldFamilyMember = checkForFirstOnboardingToDoCompleted(
    ONBOARDING_TODOS.SET_KINFOLD_PERMISSIONS.id,
    (body: object) => this.#changesMembers(this.#one(endpoints.kinfold_family_member_invite).post(body)),
    'inviteKinfoldFamilyMember')
  reInviteKinfoldMember = (inviteId: number, body: object) =>
    this.#changesMembers(this.#one(endpoints.kinfold_re_invite, inviteId).post(body))
  cancelKinfoldMemberInvite = (inviteId: number) => this.#changesMembers(this.#one(endpoints.kinfold_cancel, inviteId).post())
  inviteAcceptUsingToken = (token: string) =>
    this.#changesMembers(this.#one(endpoints.kinfold_invite_accept).post<{ inviter?: { first_name?: string, last_name?: string } }>({ token }))
  declineAcceptUsingToken = (token: string) => this.#one(endpoints.kinfold_invite_decline).post({ token })
  addParentAttestation = checkForFirstOnboardingToDoCompleted(
    ONBOARDING_TODOS.SET_KINFOLD_PERMISSIONS.id,
    (body: object) => this.#changesMembers(this.#one(endpoints.kinfold_add_parent_attestation).post(body)),
    'addParentAttestation')
  removeFamilySuggestion = (body: { username: string } | { email: string }) =>
    this.#changesMembers(this.#one(endpoints.kinfold_remove_suggestion).post(body))
  viewBirthdayModal = (id: number) => this.#one(endpoints.kinfold_birthday_modal, id).put()
  addKinfoldEmail = (body: object) => this.#changesMembers(this.#one(endpoints.kinfold_email_add).put(body))
  sendAccountSetupReminder = (body: object) => this.#changesMembers(this.#one(endpoints.send_account_setup_reminder).post(body))
  requestProxyAccess = (body: object) => this.#one(endpoints.request_proxy_access).post(body)
  kfDuplicateAlert = () => this.#part(endpoints.kf_duplicate_alert).get<{ duplicate_kinfold?: unknown }>()

  getActivityList = <T>(username_list: string[]) => this.#list<T>(endpoints.kinfold_activity_list, { username_list })
  removeActivity = (id: number) => this.#one(endpoints.kinfold_activity_list, id).remove()
  acknowledgeActivity = (id: number) => this.#one(endpoints.activity_acknowledgement, id).put()
  getKinfoldInviteUpdatesCount = <T>(query: object) => this.#part(endpoints.kinfold_invite_updates).get<T>(query)
  resetKinfoldInviteUpdatesCount = (query: object) => this.#one(endpoints.kinfold_invite_updates).put({}, query)

  switchKinfold = (body: { username: string }) => this.#one(endpoints.kinfold_switch).post<LoginResponse>(body)
  /** Sets up the session of the member who is acted for from now on. */
  processAfterKinfoldSwitch = (answer: LoginResponse, stateName?: string, params?: RouteParams | string) =>
    this.services.loginFactory.processAfterLogin(answer, stateName, params, false, true)
  isOriginalUser = () => this.services.appStorage.get<UserInfo>('user_info')?.is_original_user ?? true
  getOriginalUserUsername(): string | undefined {
    return kinfoldMembers.get()?.find(({ relationship }) => relationship === 'self')?.username
  }
  /** A switch clears the stored members, so they may have to be loaded first. */
  findOriginalUserUsername = async () => this.getOriginalUserUsername()
    ?? this.getKinfoldSwitchChoices().then(() => this.getOriginalUserUsername(), () => undefined)

  /** Requested at sign-in and cached, unless it failed. */
  kinfoldPermissions(refresh = false): Promise<KinfoldPermissionSet> {
    if (refresh) this.#permissions = undefined
    const asked = this.#permissions ??= this.#part(endpoints.kinfold_permissions).get<KinfoldPermissionSet>()
    return asked.catch((failed: unknown) => {
      if (this.#permissions === asked) this.#permissions = undefined
      throw failed
    })
  }
  setHasCompleteAccess(flag: boolean) { this.#hasCompleteAccess = flag }
  setHasNotificationSectionAccess(flag: boolean) { this.hasNotificationSectionAccess = flag }
  setPermissions(sections: NonNullable<KinfoldPermissionSet['normal_sections']>) {
    this.#grants = Object.fromEntries(sections.map(({ section, permission }) => [section, permission]))
    const rights = sectionPermissions(this.#grants, this.#hasCompleteAccess)
    Object.assign(this.#sections, rights)
    Orvia.rootScope.kinfoldSectionPermissions = rights
  }
  /** The rights as the platform sent them. Undefined until they are loaded. */
  getPermissions = () => this.#grants
  getKinfoldSectionPermissions = () => this.#sections
  /** Clears all rights of the last member. The next change of screen loads new ones. */
  removePermissions() {
    this.#grants = undefined
    this.#sections = {}
    this.#permissions = undefined
    this.#switchChoices = undefined
    this.#hasCompleteAccess = false
    this.hasNotificationSectionAccess = false
    Orvia.rootScope.hasKFCompleteAccess = false
  }

  async getKinfoldTerm(): Promise<string> {
    const known = kinfoldTerm.get()
    if (known) return known
    const { appStorage, dynamicSettingsService } = this.services
    const isSignedIn = !!appStorage.get('auth_token')
    const term = isSignedIn
      ? (await dynamicSettingsService.memberDynamicSettings()).client_info?.kinfold_term
      : (await dynamicSettingsService.anonymousDynamicSettings()).kinfold_term
    this.setKinfoldTerm(term, isSignedIn)
    return term || OV_CONSTANTS.DEFAULT_KINFOLD_TERM
  }
  setKinfoldTerm(term?: string, overwrite = false) {
    if (overwrite || !kinfoldTerm.get()) kinfoldTerm.set(term || OV_CONSTANTS.DEFAULT_KINFOLD_TERM)
  }

  async getAgeOfConsent(): Promise<number | undefined> {
    const { appStorage, dynamicSettingsService } = this.services
    if (!appStorage.get('auth_token')) return (await dynamicSettingsService.anonymousDynamicSettings()).age_of_consent
    const { general_settings } = await dynamicSettingsService.clientFeatures()
    return general_settings?.age_of_consent || OV_CONSTANTS.MINIMUM_REGISTRATION_AGE
  }

  showLearnMoreModal() {
    this.services.modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.kinfoldLearnMoreModal })
  }
  showDidYouKnowKFModal = () => this.services.userInteractionService.openExplainerModal(
    OV_CONSTANTS.USER_INTERACTIONS.SHOW_DID_YOU_KNOW_KF_EXPLAINER_MODAL,
    { templateUrl: OV_CONSTANTS.templateUrls.kinfoldIntroModal })

  resetKinfold() {
    kinfoldMembers.remove()
    kinfoldTerm.remove()
    this.#switchChoices = undefined
    this.clearKinfoldPromises()
  }
  clearKinfoldPromises() { this.#members.clear() }
  membersChanged() {
    this.clearKinfoldPromises()
    askAgain(() => this.refreshKinfoldSwitchChoices(), true).catch(() => {})
  }
}

declare module '@/core/orvia' {
  interface Services { kinfoldService: KinfoldService }
  interface RootScope { kinfoldSectionPermissions?: KinfoldSectionPermissions }
  interface AppEvents {
    updateKinfoldSwitchData: [data: { username?: string, kinfoldData: KinfoldSwitchChoice[] }]
  }
}
Orvia.service('kinfoldService', (services) => new KinfoldService(services))
forgetWithMember({
  forget() {
    const { kinfoldService } = Orvia.services
    kinfoldService.removePermissions()
    kinfoldService.resetKinfold()
  },
})
