/*
 * Keeps values in the phone's own storage, and on top of that the remembered user name and the
 * lists of members who share health data. Every access first waits for `deviceService.ready`, so
 * callers needn't wait for the shell themselves. A list is one array of member ids under one key,
 * read whole through `#members` and written back whole.
 */
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import type { StorageError } from './bridge'

const {
  HEALTHKIT_PERMISSION_IDS, HISTORICAL_HEALTHKIT_PERMISSION_IDS, numericConstants, SAVE_USER_ID_EXPIRY_KEY,
  SAVE_USER_ID_KEY,
} = OV_CONSTANTS
/**
 * `#members` takes this code for an empty list and passes other errors on.
 */
const NOT_FOUND = 2

/** In the phone's own time, such as "2027-01-05T09:30:00". */
const localTime = (date: Date) => new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 19)

export class NativeStorageService {
  constructor(private services: Services) {}
  #storage = async () => (await this.services.deviceService.ready).nativeStorage
  /**
   * Looked up at each call, so it follows a change of member. Without stored user info it is an
   * empty string.
   */
  #memberId = () => this.services.appStorage.get<UserInfo>('user_info')?.uuid ?? ''

  getItem = async <T>(key: string) => (await this.#storage()).getItem(key) as Promise<T>
  setItem = async (key: string, value: unknown) => (await this.#storage()).setItem(key, value)
  keys = async () => (await this.#storage()).keys()
  remove = async (key: string) => (await this.#storage()).remove(key)
  clear = async () => (await this.#storage()).clear()

  async storeUsername(email: string) {
    // The age is in seconds: 3600 at 09:30 gives an expiry of 10:30 on the phone's clock, with no
    // time zone in the text.
    const expiry = localTime(new Date(Date.now() + numericConstants.USERNAME_COOKIE_AGE * 1_000))
    await Promise.all([this.setItem(SAVE_USER_ID_KEY, email), this.setItem(SAVE_USER_ID_EXPIRY_KEY, expiry)])
  }

  async deleteUsername() {
    await Promise.all([this.remove(SAVE_USER_ID_KEY), this.remove(SAVE_USER_ID_EXPIRY_KEY)])
  }

  /** Notes that this member shares the phone's health data with us. */
  async updateAppleHealthPermissionUsers(listKey: string) {
    // Storage errors are reported here and don't reach the caller, unlike those of
    // `removeAppleHealthPermissionUser`.
    try {
      const members = await this.#members(listKey)
      const id = this.#memberId()
      // Adds the id once, however often the member agrees.
      if (!members.includes(id)) await this.setItem(listKey, [...members, id])
    } catch (error) {
      const { code } = error as StorageError
      this.services.commonUtils.captureException(
        `nativeStorageService.updateAppleHealthPermissionUsers: errorCode: ${code}`)
    }
  }

  async removeAppleHealthPermissionUser() {
    const members = await this.#members(HEALTHKIT_PERMISSION_IDS)
    // Leaves the historical list alone, so a member found there still counts as having shared
    // once. If no list was stored, this stores an empty one.
    await this.setItem(HEALTHKIT_PERMISSION_IDS, members.filter((id) => id !== this.#memberId()))
  }

  /** Resolves if this member shares the phone's health data now, or, with `historical`, if they ever did. */
  async isUserSyncing(historical = false) {
    const members = await this.#members(historical ? HISTORICAL_HEALTHKIT_PERMISSION_IDS : HEALTHKIT_PERMISSION_IDS)
    if (!members.includes(this.#memberId())) throw new Error('This member does not share health data.')
  }

  async #members(listKey: string): Promise<string[]> {
    try {
      // The `await` matters: without it a rejected read would skip the `catch` below, and a
      // missing list would fail.
      return await this.getItem<string[]>(listKey)
    } catch (error) {
      if ((error as StorageError).code === NOT_FOUND) return []
      throw error
    }
  }
}

declare module '../orvia' {
  interface Services { nativeStorageService: NativeStorageService }
}
Orvia.service('nativeStorageService', (services) => new NativeStorageService(services))
