/*
 * Lets a member sign in with a finger or face instead of a password, by keeping their username and
 * a random token in the phone's secure store. Before credentials are read, written, removed or
 * released, the phone is checked: its sensor is read and the store opened, side by side. What the
 * sensor reported decides which failure the caller gets. Setting up registers the token with the
 * server first and stores it afterwards, and a flag outside the secure store records that this has
 * succeeded.
 */
import { OV_CONSTANTS } from '../constants/first'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { inBrowser } from '../storage/stored'
import { translate } from '../texts/texts'
import type { FingerprintHardware, NativeShell, SecureStore } from './bridge'

/**
 * `token` is the value that the server knows as `touch_id`.
 */
export interface TouchIdCredentials { username: string, token: string }

const { SECURE_STORAGE_KEYS: { TOUCH_USERNAME, TOUCH_UUID }, SECURE_STORAGE_NAMESPACE_NAME } = OV_CONSTANTS
const {
  API_ERROR, ERROR, FINGERPRINT_NOT_ADDED, HARDWARE_NOT_FOUND, STORAGE_NOT_AVAILABLE,
} = OV_CONSTANTS.NOTIFY_MODAL_TEXT_TYPES
/**
 * Set as the last step of setting up, and removed as the first step of forgetting.
 */
const isEnabled = inBrowser<boolean>('touchIdEnabled', 'device')

/** Sign-in with a fingerprint or the face. Failures reject with a value of `NOTIFY_MODAL_TEXT_TYPES`, which decides the text. */
export class SecureStorageService {
  constructor(private services: Services) {}
  /**
   * Outcome of the first check that `touchIdAvailable` started. It is kept for good, so later
   * checks don't change what the getter returns.
   */
  #available?: Promise<void>
  /**
   * The check that is running now, shared by callers who arrive meanwhile.
   */
  #check?: Promise<void>
  #store?: SecureStore
  #hardware?: FingerprintHardware & { authenticationType?: string }

  /** Settles once it is known whether this phone can check a fingerprint or the face. Never settles in a browser. */
  get touchIdAvailable() {
    if (!this.#available) {
      this.#available = this.isServiceAvailable()
      // Keeps a rejection from being reported as unhandled when nobody is listening yet. Callers
      // still get it, as the getter returns the original promise.
      this.#available.catch(() => {})
    }
    return this.#available
  }

  /** "face" for Face ID; any other value means a fingerprint. */
  authenticationType = () => this.#hardware?.authenticationType

  /**
   * Rejects if the phone can't check a fingerprint or the face. Once the secure store
   * is open, the phone isn't checked again, so members can retry after a failure.
   */
  async isServiceAvailable(): Promise<void> {
    const shell = await this.services.deviceService.ready
    // `#openStore` assigns `#store` as soon as the check starts. A second caller during the check
    // therefore skips this line and waits for the same `#check`.
    if (!this.#store) this.#check = this.#checkPhone(shell).finally(() => { this.#check = undefined })
    return this.#check
  }

  async #checkPhone(shell: NativeShell) {
    // Waits for both, even if one fails early. With `Promise.all`, a refused store could be judged
    // before the sensor has answered, and a phone without a sensor would be told that its storage
    // is the problem.
    const outcomes = await Promise.allSettled([this.#readHardware(shell), this.#openStore(shell)])
    const failure = outcomes.find((outcome) => outcome.status === 'rejected')
    if (!failure) return
    const kind = this.#kindOfFailure()
    // A phone without a sensor is an ordinary case and isn't reported. For the other kinds the
    // report gets the original error, while the caller gets just the kind.
    if (kind !== HARDWARE_NOT_FOUND) {
      this.services.commonUtils.captureException(
        failure.reason, { error: 'Touch ID not available' }, 'warning', { feature: 'touchID' })
    }
    throw kind
  }

  async #readHardware({ fingerprint, touchId }: NativeShell) {
    if (fingerprint) {
      this.#hardware = { ...await fingerprint.isAvailable(), authenticationType: 'touch' }
    } else if (touchId) {
      // Set before asking, because `isAvailable` rejects when no finger or face is set up. These
      // values then remain and lead to `FINGERPRINT_NOT_ADDED`.
      this.#hardware = { isAvailable: false, isHardwareDetected: true, hasEnrolledFingerprints: false }
      const authenticationType = await touchId.isAvailable()
      this.#hardware = { ...this.#hardware, authenticationType, isAvailable: true, hasEnrolledFingerprints: true }
    } else {
      // Set before throwing, so that `#kindOfFailure` finds the missing sensor.
      this.#hardware = { isAvailable: false, isHardwareDetected: false, hasEnrolledFingerprints: false }
      throw new Error('This phone knows no fingerprint and no face.')
    }
  }

  async #openStore({ fingerprint, secureStorage, touchId }: NativeShell) {
    // A store is no use here without a way to check the member, so it isn't even created.
    if (!secureStorage || !(fingerprint ?? touchId)) throw new Error('This phone keeps no secrets.')
    this.#store = secureStorage.create(SECURE_STORAGE_NAMESPACE_NAME)
    await this.#store.opened
  }

  /**
   * The most basic lack wins. With a sensor, no finger and a refused store, the first test fails,
   * the second matches, and the member is told to add a finger.
   */
  #kindOfFailure() {
    if (this.#hardware?.isHardwareDetected === false) return HARDWARE_NOT_FOUND
    if (this.#hardware?.hasEnrolledFingerprints === false) return FINGERPRINT_NOT_ADDED
    return STORAGE_NOT_AVAILABLE
  }

  async #openedStore() {
    await this.isServiceAvailable()
    // Set by now: a check that succeeds has created the store.
    return this.#store!
  }

  async getCredentials(): Promise<TouchIdCredentials> {
    const store = await this.#openedStore()
    // Any key in this namespace counts as set up. The rejection is a plain text, not one of the
    // kinds above.
    if (!(await store.keys()).length) throw 'Touch Id not setup'
    const [username, token] = await Promise.all([store.get(TOUCH_USERNAME), store.get(TOUCH_UUID)])
    return { username, token }
  }

  /** Returns the credentials once the phone has recognised the member's finger or face. */
  async checkToken(username: string, token: string): Promise<TouchIdCredentials> {
    await this.isServiceAvailable()
    const { fingerprint, touchId } = await this.services.deviceService.ready
    if (touchId) await touchId.verifyFingerprintWithCustomPasswordFallback(translate('Scan your fingerprint please'))
    else {
      // `fingerprint` exists here: a phone with neither plugin has been rejected above. Only the
      // way of unlocking matters, so the rest of the answer is ignored.
      const answer = await fingerprint!.encrypt({ clientId: THEME_CONSTANTS.CLIENT_NAME, disableBackup: true })
      if (!answer.withFingerprint) throw ERROR
    }
    return { username, token }
  }

  /** Makes up a token that stands for the member's password on this phone. */
  async setTouchSignUpCredentials(username: string): Promise<TouchIdCredentials> {
    const store = await this.#openedStore()
    const token = crypto.randomUUID()
    try {
      // The server comes first: if it refuses, nothing has been written yet. Its own error is
      // replaced by the kind that callers expect.
      await this.services.touchIdService.touchIdAdd({ touch_id: token }).catch(() => { throw API_ERROR })
      await Promise.all([store.set(TOUCH_UUID, token), store.set(TOUCH_USERNAME, username)])
    } catch (error) {
      // One of the two values may have been written before the other failed, so both go, along
      // with any from an earlier set-up. A failure to clear up is swallowed, so that the caller
      // learns the first cause.
      await this.#forget(store).catch(() => {})
      throw error
    }
    isEnabled.set(true)
    return { username, token }
  }

  async removeCredentials(alsoOnServer = true): Promise<void> {
    const store = await this.#openedStore()
    // Read before `#forget` deletes it, since the server needs it to know which token to drop.
    const token = await store.get(TOUCH_UUID)
    // Not awaited, so a slow or failing server doesn't hold up the removal on the phone.
    if (alsoOnServer) this.services.touchIdService.touchIdDelete({ touch_id: token }).catch(() => {})
    await this.#forget(store)
  }

  async #forget(store: SecureStore) {
    isEnabled.remove()
    await Promise.all([store.remove(TOUCH_UUID), store.remove(TOUCH_USERNAME)])
  }
}

declare module '../orvia' {
  interface Services { secureStorageService: SecureStorageService }
}
Orvia.service('secureStorageService', (services) => new SecureStorageService(services))
