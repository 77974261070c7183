/*
 * Sends the two requests with which a young person takes over an account: one checks the uid and
 * token of a link, the other sets the password with the same pair. Both start from one private
 * helper that opens the path for everybody.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export interface MinorAccount { upcoming_birthday?: string }
interface Link { uid: string, token: string }

const { minor_set_password, verify_minor_token } = OV_CONSTANTS.APIUrls.endpoints

/** For young people who take over the account that a parent has managed for them. */
export class MinorAccountAccessService {
  constructor(private services: Services) {}
  #one = (path: string) => this.services.Divurodarez.one(path).forEverybody()
  verifyUserToken = (link: Link) => this.#one(verify_minor_token).inBackground().ask<MinorAccount | null>(link)
  /** Expects hashed passwords. */
  setPassword = (body: Link & { new_password1: string, new_password2: string }) =>
    this.#one(minor_set_password).post<{ app_store_url?: string, play_store_url?: string }>(body)
}

/**
 * Adds the service to the shared `Services` type. The registration below creates the instance, so
 * the two names must match.
 */
declare module '@/core/orvia' {
  interface Services { minorAccountAccessService: MinorAccountAccessService }
}
Orvia.service('minorAccountAccessService', (services) => new MinorAccountAccessService(services))
