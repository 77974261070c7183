import { getCurrentScope, onScopeDispose } from 'vue'
import { OV_CONSTANTS } from '@/core/constants/first'
import type { TouchIdCredentials } from '@/core/native/secureStorageService'
import { Orvia } from '@/core/orvia'
import { after } from '@/core/timers'

type Outcome = TouchIdCredentials | 'none' | 'refused'

const PAUSE = 500
/** The phone asks for the fingerprint by itself only once per start of the app. */
let hasAsked = false
/** The phone's open prompt. If a link reloads sign-in meanwhile, the new screen takes its answer. */
let asking: Promise<Outcome> | undefined

/** Runs `ask` without a press: half a second after the first screen, or at once if the last sign-out has set `triggerTouchIdLogin`. */
export function askByItself(ask: () => void) {
  const { rootScope } = Orvia
  if (hasAsked) {
    if (asking || rootScope.triggerTouchIdLogin) ask()
    rootScope.triggerTouchIdLogin = false
    return
  }
  const scope = getCurrentScope()!
  const askSoon = () => scope.run(() => after(PAUSE, () => {
    hasAsked = true
    ask()
  }))
  if (document.readyState === 'complete') return void askSoon()
  window.addEventListener('load', askSoon, { once: true })
  onScopeDispose(() => window.removeEventListener('load', askSoon))
}

/** The stored credentials, once the member has shown the finger or the face. A press on the button asks anew: the phone may have lost its prompt. */
export function readCredentials(isWanted: boolean): Promise<Outcome> {
  if (asking && !isWanted) return asking
  const own = asking = askPhone().finally(() => { if (asking === own) asking = undefined })
  return own
}

async function askPhone(): Promise<Outcome> {
  const { secureStorageService } = Orvia.services
  const stored = await secureStorageService.touchIdAvailable.then(() => secureStorageService.getCredentials()).catch(() => undefined)
  if (!stored) return 'none'
  return secureStorageService.checkToken(stored.username, stored.token).catch(() => 'refused' as const)
}

/** Offers to set up the fingerprint. Returns whether the next sign-in sets it up. */
export async function offerSetUp(): Promise<boolean> {
  const { commonUtils, secureStorageService } = Orvia.services
  try {
    await commonUtils.openTouchIdTermAndConditionModal()
    await commonUtils.openToggleTouchIdModal(true, secureStorageService.authenticationType())
    return true
  } catch {
    return false
  }
}

/** The platform no longer knows this phone's token, so the phone forgets it, too. */
export function resetBiometrics() {
  const { modalService, secureStorageService } = Orvia.services
  secureStorageService.removeCredentials(false).catch(() => {})
  modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.invalid_touch_id_modal })
}
