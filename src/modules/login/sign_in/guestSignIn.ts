import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { RouteParams } from '@/core/routes'
import { translate } from '@/core/texts/texts'
import { hideChat } from '../liveChat'
import type { LoginResponse } from '../loginResponse'
import { loginSuccessHandling } from '../session/commitmentForm'
import { processAfterLogin } from '../session/processAfterLogin'

/** What the platform says to somebody it turns away. */
export const refusalOf = (data: unknown) => (data as { error_message?: string[] } | undefined)?.error_message?.[0]

/** Opens a guest session and the wanted screen. A text comes back when that was not possible: what to tell the guest. */
export async function guestSignIn(next?: string, params?: RouteParams | string): Promise<string | undefined> {
  const { $mixPanel, accountsService, appStorage, commonUtils, networkService } = Orvia.services
  let answer: LoginResponse
  try {
    answer = await accountsService.guestLogin()
  } catch (error) {
    const { status, response } = error as ApiError
    if (status !== OV_CONSTANTS.settings.BAD_REQUEST && !networkService.online) commonUtils.openErrorModal(true, false)
    return refusalOf(response.data) ?? translate('Guest access is not available right now.')
  }
  appStorage.remove('my_health_journey_id')
  hideChat()
  try { await loginSuccessHandling(answer) } catch { return '' }
  $mixPanel.addSuperProperties({ guest_user: true })
  $mixPanel.registerBasicSuperProperties()
  void processAfterLogin(answer, next, params)
}
