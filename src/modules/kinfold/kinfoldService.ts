import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export interface KinfoldPermissionSet {
  has_complete_access: boolean
  notification_section_access: boolean
  normal_sections?: { section: string, permission: string }[]
}
export type KinfoldSectionPermissions = Record<string, { all: boolean, read: boolean }>

export class KinfoldService {
  constructor(private services: Services) {}
  #complete = false
  getPermissions = (): KinfoldSectionPermissions | undefined => Orvia.rootScope.kinfoldSectionPermissions
  kinfoldPermissions = () =>
    this.services.Divurodarez.one(OV_CONSTANTS.APIUrls.endpoints.kinfold_permissions).get<KinfoldPermissionSet>()
  setHasCompleteAccess(flag: boolean) { this.#complete = flag }
  setHasNotificationSectionAccess(_flag: boolean) {}
  setPermissions(_sections: NonNullable<KinfoldPermissionSet['normal_sections']>) {
    const all = { all: this.#complete, read: this.#complete }
    Orvia.rootScope.kinfoldSectionPermissions = new Proxy({}, { get: () => all })
  }
}

declare module '@/core/orvia' {
  interface Services { kinfoldService: KinfoldService }
  interface RootScope { kinfoldSectionPermissions?: KinfoldSectionPermissions }
}
Orvia.service('kinfoldService', (services) => new KinfoldService(services))
