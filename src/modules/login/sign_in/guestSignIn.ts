/*
 * Signs a visitor in as a guest. The request runs through `entering`, which carries the failure
 * text for the screen, while `enter` reports success as a boolean. Old journey data and the chat
 * go first, then the login is completed, and only then is the first screen opened.
 */
import { invitationIn } from '@/core/guard/invitation'
import { Orvia } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import type { RouteParams } from '@/core/routes'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { saidHere } from '@/shared/commonUtils/errors/expectedStatuses'
import { hideChat } from '../liveChat'
import { somethingWentWrong } from '../loginResponse'
import { loginSuccessHandling } from '../session/commitmentForm'
import { processAfterLogin } from '../session/processAfterLogin'

/**
 * Being offline outranks the platform's own answer. Otherwise the first refusal text is shown, or
 * a general one if there is none.
 */
const failure = (error: unknown) => !Orvia.services.networkService.online
  ? translate('Please check your internet connection and try again')
  : Object.values(refusalsOf(error))[0] ?? translate('Guest access is not available right now.')

export function useGuestSignIn() {
  const { $mixPanel, accountsService, appStorage } = Orvia.services
  const entering = sending(failure, { mayRepeat: true, outcomes: saidHere(failure) })

  /** Signs in as a guest and opens the wanted screen. Returns whether the sign-in succeeded. */
  async function enter(next?: string, params?: RouteParams | string) {
    let isIn = false
    await entering.send(accountsService.guestLogin, async (answer) => {
      if (!answer?.auth_token) return void (entering.failure = somethingWentWrong())
      appStorage.remove('my_health_journey_id')
      hideChat()
      // A rejection here becomes `false`, so `enter` stops without opening a screen.
      isIn = await loginSuccessHandling(answer).then(() => true, () => false)
      if (!isIn) return
      $mixPanel.addSuperProperties({ guest_user: true })
      $mixPanel.registerBasicSuperProperties()
      // Drop an invitation, which would lead guests back to sign-in. They still have the e-mail with its link.
      if (invitationIn(next, params)) next = params = undefined
      // Not awaited, so `enter` can return true while the next screen is still opening.
      void processAfterLogin(answer, next, params)
    })
    return isIn
  }
  return { entering, enter }
}
