/*
 * Asks the member to confirm switching biometric sign-in on or off. The message depends on the
 * direction and, when switching on, on whether an auth token is stored. Everything shown is worked
 * out once, when the dialog opens, from the device type passed in.
 */
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { biometricMethod } from './biometricMethod'

interface Inputs { enabled: boolean, deviceAuthenticationType?: string, modalInstance: ModalInstance }

/**
 * As a function, this checks the edition and translates at each opening, not once at import. Only
 * the first variant contains a link; the other just emphasises the word.
 */
const loginMessage = () => isVelmont()
  ? translateMarkup(
    'You can disable this feature from your settings at any time. '
    + 'Please [[aTag]] Login [[aTagEnd]] to activate this feature.',
    { aTag: markup`<a id="goto-login" href="" data-action="login">`, aTagEnd: markup`</a>` })
  : translateMarkup('Please [[spanTag]] Login [[spanTagEnd]] to activate this feature.',
    { spanTag: markup`<strong class="themed">`, spanTagEnd: markup`</strong>` })

export function TouchIdToggleModalCtrl({ appStorage }: Services, inputs: Inputs) {
  const { enabled, deviceAuthenticationType, modalInstance } = inputs
  const method = biometricMethod(deviceAuthenticationType)
  const name = translate(method.name)
  // An empty token counts as signed out, just like a missing one.
  const loggedIn = !!appStorage.get('auth_token')

  return {
    method,
    heading: translate(enabled ? 'Enable [[method]]' : 'Disable [[method]]', { method: name }),
    message: !enabled
      ? translate('You will need your password the next time you log in.')
      : loggedIn
        ? translate('You can disable this feature from your settings at any time.')
        : loginMessage(),
    confirm: () => modalInstance.close(),
    /** The "Login" link also confirms, and opens the sign-in screen unless that is open already. */
    login() {
      modalInstance.close()
      // Both names stand for a sign-in screen. A member who is on either one stays there.
      if (!['login', 'fblogin'].includes(router.globals.current.name!)) void leaveFor('login')
    },
    cancel: () => modalInstance.dismiss(),
  }
}
export type TouchIdToggleModalCtrl = ReturnType<typeof TouchIdToggleModalCtrl>
