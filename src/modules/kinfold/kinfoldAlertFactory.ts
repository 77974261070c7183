import { leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sendQuietly } from '@/core/sending/sending'

const { kfDuplicateAlertModal } = OV_CONSTANTS.templateUrls

export interface DuplicateAlert { viewMembers(): void, close(): void }

export class KinfoldAlertFactory {
  constructor(private services: Services) {}

  /** Warns of duplicates: the patient portal may add people who are in the Kinfold already. */
  async checkAndShowKfDuplicateAlertModal(): Promise<void> {
    const answer = await this.services.kinfoldService.kfDuplicateAlert().catch(() => undefined)
    if (answer?.duplicate_kinfold && !this.#isOpen()) this.#open()
  }

  /** Whether the warning is open: sign-in and the return from the patient portal may both check at once. */
  #isOpen = () => this.services.modalService.stack.some(({ options }) => options.templateUrl === kfDuplicateAlertModal)

  #open() {
    const { mixPanelService, modalService, profileService } = this.services
    const track = (action: string) => mixPanelService.trackEvent(OV_CONSTANTS.KF_DUPLICATE_ALERT_SHOWN_TEXT, { action })
    track('Modal Shown to user')
    const modal = modalService.open({
      templateUrl: kfDuplicateAlertModal, size: 'SIZE_400',
      resolve: {
        viewMembers() {
          track('View Member Button Clicked')
          void leavePage(() => leaveFor('kinfold', { tab: 'family' }))
          sendQuietly(profileService.updateMemberPreferences({ modal_flags: { new_kinfold: false } }))
          modal.close()
        },
        close() {
          track('Modal Closed')
          modal.close()
        },
      },
    })
  }
}

declare module '@/core/orvia' {
  interface Services { kinfoldAlertFactory: KinfoldAlertFactory }
}
Orvia.service('kinfoldAlertFactory', (services) => new KinfoldAlertFactory(services))
