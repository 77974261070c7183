import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { ApiError } from '../rest/client'
import { forgetWithMember } from '../storage/forgetWithMember'
import { applyAnonymousSettings, forgetOldThrottleSettings } from './anonymousSettings'
import { applyMemberSettings, keepMemberSettings } from './memberSettings'
import type { AboutUs, AnonymousSettings, ClientConfigurations, ClientFeatures, MemberSettings } from './records'

export type * from './records'

const { endpoints } = OV_CONSTANTS.APIUrls

interface Asked {
  anonymous?: Promise<AnonymousSettings>
  member?: Promise<MemberSettings>
  features?: Promise<ClientFeatures>
  configurations?: Promise<ClientConfigurations>
}

/** The server's settings. Each record is fetched once and shared until it is cleared. */
export class DynamicSettingsService {
  constructor(private services: Services) {}
  anonymousData: AnonymousSettings | null = null
  memberSettings: MemberSettings | null = null
  clientFeaturesData: ClientFeatures | null = null
  clientConfigurationsData: ClientConfigurations | null = null
  readonly #asked: Asked = {}
  readonly #failed = new WeakSet<Promise<unknown>>()

  #ask = (path: string) => this.services.Divurodarez.one(path).inBackground()

  #get<T>(path: string): Promise<T> {
    const asked = this.#ask(path).get<T>()
    asked.catch(() => { this.#failed.add(asked) })
    return asked
  }

  /** Failures are cached, so that screens don't repeat the request endlessly. Each click and change of page clears them. */
  forgetFailures() {
    if (this.clientFeaturesData?.status !== undefined) this.clearClientFeaturesCache()
    for (const name of ['member', 'configurations'] as const) {
      const asked = this.#asked[name]
      if (asked && this.#failed.has(asked)) delete this.#asked[name]
    }
  }

  /** A failed request is not cached: the next call sends a new one. */
  async anonymousDynamicSettings(): Promise<AnonymousSettings> {
    const asked = this.#asked.anonymous ??= this.#ask(endpoints.anonymous_settings).forEverybody().get<AnonymousSettings>()
    const settings = await asked.catch((error: unknown) => {
      if (this.#asked.anonymous === asked) delete this.#asked.anonymous
      forgetOldThrottleSettings()
      throw error
    })
    this.anonymousData = settings
    // The member's settings take precedence for these names, and the client's configuration for the chat switch.
    if (!this.memberSettings) {
      const { app_name: appName, kinfold_term, parent_company_name: parentCompanyName } = settings
      Object.assign(Orvia.rootScope, { appName, kinfold_term, parentCompanyName })
    }
    Orvia.rootScope.liveChatDisabled = this.clientConfigurationsData?.live_chat_disabled ?? settings.live_chat_disabled
    applyAnonymousSettings(settings)
    return settings
  }

  async memberDynamicSettings(): Promise<MemberSettings> {
    const asked = this.#asked.member ??= this.#get<MemberSettings>(endpoints.member_settings)
    const settings = await asked
    settings.member_permissions ??= {}
    // After sign-out or a switch to another member, don't keep the late answer.
    if (this.#asked.member !== asked) return settings
    if (this.memberSettings !== settings) keepMemberSettings(settings)
    this.memberSettings = settings
    applyMemberSettings(settings)
    return settings
  }

  /** Never rejects: a failure resolves with its `status` alone. */
  async clientFeatures(): Promise<ClientFeatures> {
    const asked = this.#asked.features ??= this.#get<ClientFeatures>(endpoints.client_features)
      .catch((error: unknown) => ({ status: (error as ApiError).status }))
    const features = await asked
    if (this.#asked.features === asked) this.clientFeaturesData = features
    return features
  }

  async clientConfigurations(): Promise<ClientConfigurations> {
    const asked = this.#asked.configurations ??= this.#get<ClientConfigurations>(endpoints.client_configurations)
    const configurations = await asked
    if (this.#asked.configurations !== asked) return configurations
    this.clientConfigurationsData = configurations
    Orvia.rootScope.liveChatDisabled = configurations.live_chat_disabled ?? this.anonymousData?.live_chat_disabled
    return configurations
  }

  /** Not cached, as it depends on the client and the member's language. */
  getAboutUsContent = () => this.#ask(endpoints.about_us).get<AboutUs>()

  /** The next call loads the settings again. Until then, screens keep the old values. */
  clearAnonymousSettingsCache() { delete this.#asked.anonymous }
  clearMemberDynamicSettingsCache() {
    delete this.#asked.member
    this.memberSettings = null
  }
  clearClientFeaturesCache() {
    delete this.#asked.features
    this.clientFeaturesData = null
  }
  clearClientConfigurationsCache() {
    delete this.#asked.configurations
    this.clientConfigurationsData = null
  }
  refreshMemberDynamicSettingsCache() {
    this.clearMemberDynamicSettingsCache()
    return this.memberDynamicSettings()
  }
  refreshClientFeatures() {
    this.clearClientFeaturesCache()
    return this.clientFeatures()
  }
}

declare module '../orvia' {
  interface Services { dynamicSettingsService: DynamicSettingsService }
}
Orvia.service('dynamicSettingsService', (services) => new DynamicSettingsService(services))
// Capture the click, so that failures are cleared before its handlers send requests.
addEventListener('click', () => Orvia.services.dynamicSettingsService.forgetFailures(), true)
forgetWithMember({
  forget() {
    const { rootScope, services: { dynamicSettingsService } } = Orvia
    dynamicSettingsService.clearMemberDynamicSettingsCache()
    dynamicSettingsService.clearClientFeaturesCache()
    dynamicSettingsService.clearClientConfigurationsCache()
    Object.assign(rootScope, {
      allowedExternalCalendarServices: undefined, journeyPermission: false, memberPermissions: undefined, primaryCareCall: null,
    })
  },
})
