import { OV_CONSTANTS } from '@/core/constants/first'
import { mayChange } from '@/core/guard/mayChange'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { fetchAreas } from '@/core/screens'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { sameSession } from '@/core/storage/sameSession'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { applyProfile } from './applyProfile'

const { endpoints } = OV_CONSTANTS.APIUrls

/** The signed-in member's profile, and the account calls that belong to no other area. */
export class ProfileService {
  constructor(private services: Services) {}
  memberProfile: MemberProfile | null = null
  #insurerSignInStarted = false
  #questions = 0
  #lastApplied = 0

  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  #post = <T = unknown>(path: string, body?: object) => this.#one(path).post<T>(body)
  /** For requests whose failure the page shows itself. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  async getProfile(useCache = true): Promise<MemberProfile> {
    const profile = await this.#read(useCache)
    if (!useCache) this.#syncLanguage(profile)
    this.#startInsurerSignIn(profile)
    return profile
  }

  async #read(useCache: boolean): Promise<MemberProfile> {
    const question = ++this.#questions
    const isHere = sameSession()
    const profile = await this.services.cacheService.cacheApiCall<MemberProfile>(
      endpoints.profile, endpoints.profile, OV_CONSTANTS.SERVICE_CACHE_TIME.profile, useCache)
    // Meanwhile a newer profile was applied, or the cache cleared. Callers rely on what `applyProfile` has set, so return the newer one.
    if (question <= this.#lastApplied) return isHere() ? this.#read(true) : profile
    this.#lastApplied = question
    applyProfile(profile)
    return this.memberProfile = profile
  }

  #syncLanguage({ is_admin_impersonation, user }: MemberProfile) {
    const { appStorage, commonUtils, kinfoldService } = this.services
    const language = commonUtils.getCurrentLanguageCode()
    const isOwner = appStorage.get<UserInfo>('user_info')?.is_original_user
    if (is_admin_impersonation || !isOwner || user?.language === language) return
    this.setUserLanguage(language).then(() => kinfoldService.refreshKinfoldSwitchChoices()).catch(() => {})
  }

  /** Signs in at the insurer at most once in a session, however often the profile is read. */
  #startInsurerSignIn({ member_payor }: MemberProfile) {
    if (this.#insurerSignInStarted || !member_payor?.is_tfa_active) return
    this.#insurerSignInStarted = true
    // The insurance service may load later than the profile, so wait for it.
    fetchAreas().then(() => this.services.insurancePayorsService.scraperLogin()).catch(() => {})
  }

  clearProfileCache() {
    this.services.cacheService.clearCache(endpoints.profile)
    this.memberProfile = null
    // Ignore answers that are still under way, too: they are outdated, or for the last member.
    this.#lastApplied = this.#questions
  }
  refreshProfileCache() {
    this.clearProfileCache()
    return this.getProfile()
  }
  getPayor = () => this.services.appStorage.get<boolean>('payor_connected')
  setPayor(connected: boolean) { this.services.appStorage.set('payor_connected', connected) }
  setScraperFlag() { this.#insurerSignInStarted = true }
  resetScraperLogin() { this.#insurerSignInStarted = false }

  // Editing, and what the member prefers
  prePopulateProfile = <T>() => this.#part(endpoints.update_profile).get<T>()
  /** Clears the cached profile after a failure, too: the change may have arrived. */
  updateProfile = (body: object) => this.#one(endpoints.update_profile).put(body)
    .finally(() => this.services.cacheService.clearCache(endpoints.profile))
  updateProfileImage = (form: FormData) => this.#one(endpoints.update_profile_image).post(form)
  verifyEmailUpdate = (uid: string, token: string) =>
    this.#one(endpoints.email_update.base, uid, token, endpoints.email_update.verify).post()
  /** The platform also writes to the member in this language, so a helper who may only read doesn't change it. */
  async setUserLanguage(language: string) {
    if (!this.services.kinfoldService.isOriginalUser() && !mayChange('profileSettings')) return
    await this.#one(endpoints.change_language).put({ language })
  }
  updateClientSharing = (isShared: boolean) =>
    this.#one(endpoints.update_client_data_sharing_settings).put({ is_data_shared_with_client: isShared })
  updateMemberPreferences = (body: { display_sensitive_data: boolean } | { modal_flags: Record<string, boolean> }) =>
    this.#one(endpoints.update_member_preferences).put(body)
  /** The session may not be set up yet, so the request brings its own token. */
  createClientDocument = (body: { document_type: number | string, signature: string }, authToken: string) =>
    this.#one(endpoints.client_document).withHeaders({ authorization: `Token ${authToken}` }).post(body)
  getClientMemberDetails = <T>() => this.#part(endpoints.client_member_details).get<T>()
  submitClientMemberDetails = (body: object) => this.#one(endpoints.client_member_details).post<{ id: number }>(body)
  getFamilyMemberTeladocDetail = <T>(id: number) => this.#part(endpoints.family_member_teladoc_detail, id).get<T>()

  checkAppStatus = () => this.#part(endpoints.check_app_status).get()
  completeDemo = () => this.#post(endpoints.complete_demo)
  rollbackDemoUser = () => this.#one(endpoints.rollback_demo_account).post()
  myChartStatusCheck = () => this.#one(endpoints.mychart.status_check).inBackground().post()
  myChartRefreshAccessToken = () =>
    this.#one(endpoints.mychart.refresh_access_token).inBackground()
      .post<{ access_token: string, access_token_expiry: string }>()
  disconnectMychart = () => this.#one(endpoints.disconnect_mychart).post()

  // Registration
  validateEmail = (email: string) => this.#part(endpoints.validate_email).ask({ email })
  validateEmailPhoneRegistrationCode = (body: object) => this.#post(endpoints.onboarding_first_page_validate, body)
  verifySignupAllowed = <T>(body: object) => this.#post<T>(endpoints.verify_signup_allowed, body)
  companyCodeCheck = <T>(body: object) => this.#post<T>(endpoints.client_code_check, body)
  validateAddress = (body: object) => this.#post(endpoints.validate_address, body)
  register = <T extends LoginResponse>(body: object) => this.#post<T>(endpoints.register, body)
  acceptTermsAndCondition = (body: object) => this.#one(endpoints.terms_conditions).post(body)
  getGenderChoices = () => this.services.accountsService.getGenderChoices()
  verifySSN = (body: object) => this.#post(endpoints.verify_ssn, body)
  sendSMSRequestConfirmPhone = <T>(body: object) => this.#post<T>(endpoints.sendSMSRequest, body)
  verifySmsOtp = <T>(body: object) => this.#post<T>(endpoints.verifySMSOtp, body)
  getUserIdentities = <T>(body: object) => this.#post<T>(endpoints.userIdentities, body)
  saveUserData = (body: object) => this.#post(endpoints.saveUserData, body)
  twoFactorGenerationRegistration = <T>(body: object) => this.#post<T>(endpoints.two_factor_generation_registration, body)
  twoFactorAuhenticationRegistration = <T extends LoginResponse>(body: object) =>
    this.#post<T>(endpoints.two_factor_authentication_registration, body)
  registrationPostProcess = <T>(body: object) => this.#post<T>(endpoints.registration_post_processing, body)
}

declare module '@/core/orvia' {
  interface Services { profileService: ProfileService }
}
Orvia.service('profileService', (services) => new ProfileService(services))
forgetWithMember({
  forget() {
    Orvia.services.profileService.clearProfileCache()
    Object.assign(Orvia.rootScope, { externalServiceIdDict: undefined, mychartAllowedDataTiles: undefined })
  },
})
// Another tab may have changed the profile meanwhile, so clear the cached one.
document.addEventListener('visibilitychange', () => {
  if (!document.hidden) Orvia.services.cacheService.clearCache(endpoints.profile)
})
forgetWithMember({ survivesSwitch: true, forget: () => Orvia.services.profileService.resetScraperLogin() })
