/*
 * Offers the password calls as one service. Checking a link and resetting a password are passed on
 * to `accountsService`, while changing a known password is posted from here.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

/**
 * Both types are derived from `accountsService`, so a change to its parameters shows up here as a
 * type error or is followed.
 */
type ResetLink = Parameters<Services['accountsService']['resetConfirmUser']>[0]
type NewPassword = Parameters<Services['accountsService']['resetPassword']>[0]

export class ResetPasswordService {
  constructor(private services: Services) {}

  resetConfirmUser = (link: ResetLink) => this.services.accountsService.resetConfirmUser(link)
  resetPassword = (body: NewPassword) => this.services.accountsService.resetPassword(body)
  /** Expects both passwords hashed. */
  updatePassword = (body: { current_password: string, new_password: string }) =>
    this.services.Divurodarez.one(OV_CONSTANTS.APIUrls.endpoints.update_password).post(body)
}

declare module '@/core/orvia' {
  interface Services { resetPasswordService: ResetPasswordService }
}
Orvia.service('resetPasswordService', (services) => new ResetPasswordService(services))
