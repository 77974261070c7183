/*
 * Sends the requests that add or delete a touch id and that check a password, each to its own
 * endpoint, and hands the caller what the request returns.
 */
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'

const { touch_id_add, touch_id_delete, validate_password } = OV_CONSTANTS.APIUrls.endpoints

export class TouchIdService {
  constructor(private services: Services) {}

  touchIdAdd = (body: { touch_id: string }) => this.services.Divurodarez.one(touch_id_add).post(body)
  /**
   * Here `body` is the second argument, after an empty object, unlike in the `post` calls.
   */
  touchIdDelete = (body: { touch_id: string }) => this.services.Divurodarez.one(touch_id_delete).remove({}, body)
  /** Expects the hashed password. */
  validatePassword = (body: { password: string }) => this.services.Divurodarez.one(validate_password).post(body)
}

declare module '../orvia' {
  interface Services { touchIdService: TouchIdService }
}
Orvia.service('touchIdService', (services) => new TouchIdService(services))
