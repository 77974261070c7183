import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

declare global {
  interface MemberProfile {
    accepted_terms?: boolean
    accepted_client_terms?: boolean
    accept_new_terms?: { effective_date?: string, applicable_new_policy_trigger_id?: number } | null
  }
}

export class ProfileService {
  constructor(private services: Services) {}
  memberProfile: MemberProfile | null = null

  async checkAppStatus() {}

  async getProfile() {
    this.memberProfile ??= await this.services.Divurodarez.one(OV_CONSTANTS.APIUrls.endpoints.profile).get<MemberProfile>()
    return this.memberProfile
  }
}

declare module '@/core/orvia' {
  interface Services { profileService: ProfileService }
}
Orvia.service('profileService', (services) => new ProfileService(services))
