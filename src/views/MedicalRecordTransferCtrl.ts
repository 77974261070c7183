import { reactive } from 'vue'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import type { Sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { saidHere } from '@/shared/commonUtils/errors/expectedStatuses'
import { forgetParams } from '@/shared/commonUtils/navigation/forgetParams'

/** What the page shows to which insurers lead back. */
export interface InsurerReturn {
  transferring?: Sending
  /** The claims are on their way. */
  isConnected?: boolean
  error?: Markup
  goToDashboard(): void
}

/** A code serves once. */
const USED_CODE = 'invalid_grant'

/** An insurer has let the member in, and the platform gets the code with which it may collect the claims. */
export function MedicalRecordTransferCtrl(
  { claimsFinancialsService, commonUtils, insurancePayorsService, profileService }: Services, { params }: ScreenInputs,
): InsurerReturn {
  const code = String(params.code ?? '')
  const state = String(params.state ?? '')
  Orvia.rootScope.pageTitle = translate('Claims')
  forgetParams(['code', 'state'])

  const failure = () => translateMarkup('An error occurred while loading claims and financials. Please contact us at [[email]].')
  // Nobody else has the code for a second try.
  const transferring = sending(({ response }) => {
    const { data } = (response?.data ?? {}) as { data?: { error?: string } }
    return data?.error === USED_CODE ? undefined : failure()
  }, { mayRepeat: true, outcomes: saidHere(failure) })
  const vm: InsurerReturn = reactive({ transferring, isConnected: false, error: undefined, goToDashboard: () => void leadOn('dashboard') })

  function transfer() {
    const sent = readState()
    if (!sent || !insurancePayorsService.endSignIn(state)) {
      vm.error = failure()
      return
    }
    const { nonce, payor_slug } = sent
    void transferring.send(async () => {
      await claimsFinancialsService.getMedicalClaims({ code, state, ...payor_slug && { payor_slug }, ...nonce && { nonce } })
      profileService.refreshProfileCache().catch(() => {})
    }, () => { vm.isConnected = true })
  }
  function readState() {
    try {
      return Object(JSON.parse(decodeURIComponent(state))) as { payor_slug?: string, nonce?: string }
    } catch (error) {
      commonUtils.captureException(error, { state })
    }
  }

  if (params.error) {
    vm.error = translateMarkup('You didn’t finish signing in, so nothing was connected. You can try again at any time. If you need help, please contact us at [[email]].')
    // Loaded again, there is none: the code has served.
  } else if (code) transfer()
  return vm
}
