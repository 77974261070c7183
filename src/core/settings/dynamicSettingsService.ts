import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'

export interface AppUrls { app_store_url?: string, play_store_url?: string, webapp_domain?: string, onboarding_video_url?: string }
export interface AnonymousSettings {
  app_name?: string
  parent_company_name?: string
  app_urls?: AppUrls
  support_email?: string
  enable_mixpanel?: boolean
  enable_analytics_service?: boolean
  send_events_to_mixpanel?: boolean
  send_events_to_analytics?: boolean
  analytics_service_base_url?: string
  mobile_app_banner_enabled?: boolean
  solv_registration_mrn?: string
}
export interface MemberSettings {
  member_permissions?: { rewards_permission?: boolean, journey_permission?: boolean, [name: string]: unknown } | null
}
export interface ClientFeatures {
  status?: number
  general_settings?: { enable_emergency_banner?: boolean }
  appointments?: { enable_scheduling_for_others?: boolean }
  guest_user_settings?: { disabled_pages?: string[] }
}
export interface ClientConfigurations {
  emergency_banner_settings?: { enable_emergency_banner?: boolean, text?: string, spanish_text?: string }
}

export class DynamicSettingsService {
  constructor(private services: Services) {}
  #kept = new Map<string, Promise<unknown>>()
  #once<T>(path: string): Promise<T> {
    if (!this.#kept.has(path)) this.#kept.set(path, this.services.Divurodarez.one(path).get<T>())
    return this.#kept.get(path) as Promise<T>
  }

  anonymousDynamicSettings = () => this.#once<AnonymousSettings>(OV_CONSTANTS.APIUrls.endpoints.anonymous_settings)
  memberDynamicSettings = () => this.#once<MemberSettings>(OV_CONSTANTS.APIUrls.endpoints.member_settings)
  clientFeatures = () => this.#once<ClientFeatures>(OV_CONSTANTS.APIUrls.endpoints.client_features)
  clientConfigurations = () => this.#once<ClientConfigurations>(OV_CONSTANTS.APIUrls.endpoints.client_configurations)
}

declare module '../orvia' {
  interface Services { dynamicSettingsService: DynamicSettingsService }
  interface RootScope {
    APP_URLS?: AppUrls
    appName?: string
    memberPermissions?: NonNullable<MemberSettings['member_permissions']>
    expected_exception_status_codes?: number[]
  }
}
Orvia.service('dynamicSettingsService', (services) => new DynamicSettingsService(services))
