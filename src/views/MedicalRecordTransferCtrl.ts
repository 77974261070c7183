import { reactive } from 'vue'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { failureText } from '@/modules/insurance/failureText'
import { forgetParams } from '@/shared/commonUtils/navigation/forgetParams'

/** What the page shows to which insurers lead back. */
export interface InsurerReturn {
  isBusy?: boolean
  /** The claims are on their way. */
  isConnected?: boolean
  error?: Markup
  goToDashboard(): void
}

/** A code serves once. */
const USED_CODE = 'invalid_grant'

/** An insurer has let the member in, and the platform gets the code with which it may collect the claims. */
export function MedicalRecordTransferCtrl(
  { claimsFinancialsService, commonUtils, profileService }: Services, { params }: ScreenInputs,
): InsurerReturn {
  const code = String(params.code ?? '')
  const state = String(params.state ?? '')
  const newest = latest()
  Orvia.rootScope.pageTitle = translate('Claims')
  forgetParams(['code', 'state'])

  const vm: InsurerReturn = reactive({ isBusy: true, isConnected: false, error: undefined, goToDashboard: () => void leadOn('dashboard') })
  const failure = () => translateMarkup('An error occurred while loading claims and financials. Please contact us at [[email]].')

  async function transfer() {
    let sent: { payor_slug?: string, nonce?: string }
    try {
      sent = Object(JSON.parse(decodeURIComponent(state))) as typeof sent
    } catch (error) {
      commonUtils.captureException(error, { state })
      vm.error = failure()
      return
    }
    const { nonce, payor_slug } = sent
    try {
      await newest(claimsFinancialsService.getMedicalClaims({ code, state, ...payor_slug && { payor_slug }, ...nonce && { nonce } }))
      vm.isConnected = true
      profileService.refreshProfileCache().catch(() => {})
    } catch (error) {
      const { data } = ((error as ApiError).response?.data ?? {}) as { data?: { error?: string } }
      if (data && data.error !== USED_CODE) vm.error = failureText(error, failure())
    }
  }
  if (params.error) {
    vm.isBusy = false
    vm.error = translateMarkup('You didn’t finish signing in, so nothing was connected. You can try again at any time. If you need help, please contact us at [[email]].')
  } else if (!code) vm.isBusy = false // Loaded again: the code has served.
  else void transfer().then(() => { vm.isBusy = false })
  return vm
}
