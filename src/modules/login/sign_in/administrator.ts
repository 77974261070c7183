/*
 * Lets an administrator enter a member's session. The handed-over login data passes local checks
 * first, then its token is tried on the profile endpoint, and only after that is anything stored
 * or a screen opened.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { belongTo } from '@/core/storage/owners'
import { processAfterLogin } from '../session/processAfterLogin'

const { APIUrls: { endpoints }, numericConstants: { SESSION_COOKIE_AGE } } = OV_CONSTANTS

belongTo('signedIn', 'isAdminImpersonation')

/** Takes over a member's session from an administrator's page. Does nothing if any part of it is invalid. */
export async function takeOverSession(loginData: string, next?: string, params?: string) {
  const { appStorage, Divurodarez, loginService } = Orvia.services
  const record = loginService.isValidReferrer() && loginService.validateLoginData(loginData)
  if (!record) return
  try {
    // The token travels in this request's own header, since no session holds it yet.
    await Divurodarez.one(endpoints.profile).withHeaders({ authorization: `Token ${record.auth_token}` })
      .get({ ignore_error: true })
  } catch {
    return
  }
  // Lasts as long as the session entries that setCookies stores.
  appStorage.set('isAdminImpersonation', true, { expires: SESSION_COOKIE_AGE, expirationUnit: 'seconds' })
  await processAfterLogin(record, next, params)
}
