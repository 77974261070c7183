import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { belongTo } from '../storage/owners'
import { inBrowser } from '../storage/stored'

const { APP_STORAGE_KEYS, numericConstants, SAVE_USER_ID_EXPIRY_KEY, SAVE_USER_ID_KEY } = OV_CONSTANTS
belongTo('device', SAVE_USER_ID_KEY)
const ownersEmail = inBrowser<string>(APP_STORAGE_KEYS.ORIGINAL_USER_EMAIL, 'signedIn')

/** Two e-mail addresses: the one that sign-in remembers, and that of the account's owner, also while they act for another member. */
export class EmailStoreService {
  constructor(private services: Services) {}

  /** Returns the remembered address. Never settles if there is none. */
  async getEmail(): Promise<string> {
    const { appStorage, deviceService } = this.services
    const email = deviceService.isMobileApp
      ? await this.#emailOnPhone().catch(() => undefined)
      : appStorage.get<string>(SAVE_USER_ID_KEY)
    return email || new Promise<never>(() => {})
  }

  async #emailOnPhone() {
    await this.services.deviceService.ready
    const { nativeStorageService } = this.services
    const [email, expiry] = await Promise.all([
      nativeStorageService.getItem<string>(SAVE_USER_ID_KEY),
      nativeStorageService.getItem<string>(SAVE_USER_ID_EXPIRY_KEY),
    ])
    if (new Date() < new Date(expiry)) return email
    await nativeStorageService.deleteUsername()
  }

  async saveEmail(email: string) {
    const { appStorage, deviceService } = this.services
    if (deviceService.isMobileApp) return this.services.nativeStorageService.storeUsername(email)
    const expires = numericConstants.USERNAME_COOKIE_AGE
    appStorage.set(SAVE_USER_ID_KEY, email, { expires, expirationUnit: 'seconds' })
  }

  async removeEmail() {
    const { appStorage, deviceService } = this.services
    if (deviceService.isMobileApp) return this.services.nativeStorageService.deleteUsername()
    appStorage.remove(SAVE_USER_ID_KEY)
  }

  setOriginalUserEmail(email: string) { ownersEmail.set(email) }
  getOriginalUserEmail() { return ownersEmail.get() }
  clearSavedOriginalUserEmail() { ownersEmail.remove() }
}

declare module '../orvia' {
  interface Services { emailStoreService: EmailStoreService }
}
Orvia.service('emailStoreService', (services) => new EmailStoreService(services))
