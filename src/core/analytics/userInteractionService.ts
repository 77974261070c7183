import type { ModalInstance, ModalOptions } from '@/shared/modal/modalService'
import { OV_CONSTANTS } from '../constants'
import { latestTarget } from '../guard'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'

export interface MemberInteraction { interaction: string }

const { memberInteraction } = OV_CONSTANTS.APIUrls.endpoints

/** Screens introduce themselves once to each member, whatever device they use. */
export class UserInteractionService {
  constructor(private services: Services) {}
  /** Whoever was asked about in this run counts as met, even when the server can't be reached. */
  readonly #met = new Set<string>()
  /** The support screen tries its introduction once in a run. */
  openedSupportHelpModal = false

  async hasUserAlreadyInteracted(key: string, remember = false): Promise<boolean> {
    if (this.#met.has(key)) return true
    if (remember) this.#met.add(key)
    return (await this.#interactions(true).catch(() => [])).some(({ interaction }) => interaction === key)
  }

  /** Opens the introduction, or answers null when the member has had it. */
  async openExplainerModal<Result = unknown>(
    key: string, modalOptions: ModalOptions,
  ): Promise<ModalInstance<Result> | null> {
    const { appStorage, modalService } = this.services
    const page = latestTarget
    if (appStorage.get('isAdminImpersonation') || await this.hasUserAlreadyInteracted(key, true)) return null
    // Whoever has gone on meanwhile meets it the next time.
    if (latestTarget !== page) {
      this.#met.delete(key)
      return null
    }
    const modal = modalService.open<Result>(modalOptions)
    void this.#record(key)
    return modal
  }

  /** For a member who has met the thing without its introduction. Answers whether it was the first time. */
  async markInteractionComplete(key: string): Promise<boolean> {
    if (await this.hasUserAlreadyInteracted(key, true)) return false
    await this.#record(key)
    return true
  }

  /** The next member starts anew. */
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
