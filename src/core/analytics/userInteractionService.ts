import { OV_CONSTANTS } from '../constants/first'
import type { AnyController } from '../controllers'
import { latestTarget } from '../guard/wantedPage'
import type { ControlledModal, ModalInstance, ModalOptions, PlainOptions, ResultOf } from '../modal/modalService'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { recordsOf } from '../rest/recordsOf'
import { router } from '../router'
import { forgetWithMember } from '../storage/forgetWithMember'

export interface MemberInteraction { interaction: string }

const { memberInteraction } = OV_CONSTANTS.APIUrls.endpoints

/** Shows each introduction once to a member, whatever device they use. */
export class UserInteractionService {
  constructor(private services: Services) {}
  /** Introductions requested in this run. They count as seen, even if the server can't be reached. */
  readonly #met = new Set<string>()
  /** Whether the support screen has tried to show its introduction. */
  openedSupportHelpModal = false

  async hasUserAlreadyInteracted(key: string, remember = false): Promise<boolean> {
    if (this.#met.has(key)) return true
    if (remember) this.#met.add(key)
    return this.#interactions(true).then((met) => recordsOf(met).some(({ interaction }) => interaction === key)).catch(() => false)
  }

  /** Opens the introduction, or returns null when the member has had it. */
  openExplainerModal<C extends AnyController>(key: string, options: ControlledModal<C>): Promise<ModalInstance<ResultOf<C>> | null>
  openExplainerModal(key: string, options: PlainOptions): Promise<ModalInstance | null>
  async openExplainerModal(key: string, options: ModalOptions): Promise<ModalInstance | null> {
    const { appStorage, modalService } = this.services
    const page = router.globals.current.name
    if (appStorage.get('isAdminImpersonation') || await this.hasUserAlreadyInteracted(key, true)) return null
    // The member has left the page: the introduction waits for the next visit.
    if (latestTarget !== page) {
      this.#met.delete(key)
      return null
    }
    const modal = modalService.open(options as PlainOptions)
    void this.#record(key)
    return modal
  }

  /** Marks an introduction as seen without showing it. Returns whether it was new. */
  async markInteractionComplete(key: string): Promise<boolean> {
    const isAdministrator = this.services.appStorage.get('isAdminImpersonation')
    if (isAdministrator || await this.hasUserAlreadyInteracted(key, true)) return false
    await this.#record(key)
    return true
  }

  clearInterationsList() { this.#met.clear() }

  #interactions = (useCache: boolean) => this.services.cacheService.cacheApiCall<MemberInteraction[]>(
    memberInteraction, memberInteraction, OV_CONSTANTS.SERVICE_CACHE_TIME.user_interactions, useCache)

  async #record(interaction: string) {
    try {
      await this.services.Divurodarez.one(memberInteraction).inBackground().post({ interaction })
      await this.#interactions(false)
    } catch { /* The introduction comes once more in a later run. */ }
  }
}

declare module '../orvia' {
  interface Services { userInteractionService: UserInteractionService }
}
Orvia.service('userInteractionService', (services) => new UserInteractionService(services))
forgetWithMember({ survivesSwitch: true, forget: () => Orvia.services.userInteractionService.clearInterationsList() })
