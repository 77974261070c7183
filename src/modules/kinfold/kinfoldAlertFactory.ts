import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { sameSession } from '@/core/storage/sameSession'

export interface DuplicateAlert { viewMembers(): void, close(): void }

export class KinfoldAlertFactory {
  constructor(private services: Services) {}

  /** Members may appear twice once the patient portal has brought its own. */
  async checkAndShowKfDuplicateAlertModal(): Promise<void> {
    const isStillHere = sameSession()
    const answer = await this.services.kinfoldService.kfDuplicateAlert().catch(() => undefined)
    if (answer?.duplicate_kinfold && isStillHere()) this.#open()
  }

  #open() {
    const { mixPanelService, modalService, profileService } = this.services
    const track = (action: string) => mixPanelService.trackEvent(OV_CONSTANTS.KF_DUPLICATE_ALERT_SHOWN_TEXT, { action })
    track('Modal Shown to user')
    const modal = modalService.open<void>({
      templateUrl: OV_CONSTANTS.templateUrls.kfDuplicateAlertModal, size: 'SIZE_400', windowClass: 'animate-bottom',
      resolve: {
        viewMembers() {
          track('View Member Button Clicked')
          void router.stateService.go('kinfold', { tab: 'family' })
          profileService.updateMemberPreferences({ modal_flags: { new_kinfold: false } }).catch(() => {})
          modal.close()
        },
        close() {
          track('Modal Closed')
          modal.close()
        },
      } satisfies DuplicateAlert,
    })
  }
}

declare module '@/core/orvia' {
  interface Services { kinfoldAlertFactory: KinfoldAlertFactory }
}
Orvia.service('kinfoldAlertFactory', (services) => new KinfoldAlertFactory(services))
