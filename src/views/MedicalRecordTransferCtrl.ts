import { reactive } from 'vue'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { endsSession } from '@/core/rest/endsSession'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import type { Sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { InsurerAnswer } from '@/modules/settings/insurance/insurancePayorsService'
import { saidHere } from '@/shared/commonUtils/errors/expectedStatuses'
import { forgetParams } from '@/shared/commonUtils/navigation/forgetParams'

/** State of the page that opens when a member comes back from signing in at an insurer. */
export interface InsurerReturn {
  transferring?: Sending
  /** The claims are on their way. */
  isConnected?: boolean
  error?: Markup
  goToDashboard(): void
}

/** The platform's error for a code that was used before. */
const USED_CODE = 'invalid_grant'

/** After sign-in at an insurer: hands its code to the platform, which may then collect the claims. */
export function MedicalRecordTransferCtrl(
  { claimsFinancialsService, commonUtils, insurancePayorsService, profileService }: Services, { params }: ScreenInputs,
): InsurerReturn {
  const answer = params.code ? { code: String(params.code), state: String(params.state ?? '') } : insurancePayorsService.keptAnswer()
  Orvia.rootScope.pageTitle = translate('Claims')
  forgetParams(['code', 'state'])

  const failure = () => translateMarkup('An error occurred while loading claims and financials. Please contact us at [[email]].')
  // Members can retry here. After an expired session the page opens again behind sign-in and retries by itself.
  const transferring = sending((error) => {
    const { data } = (error.response?.data ?? {}) as { data?: { error?: string } }
    return data?.error === USED_CODE || endsSession(error) ? undefined : failure()
  }, { mayRepeat: true, outcomes: saidHere(failure) })
  const vm: InsurerReturn = reactive({ transferring, isConnected: false, error: undefined, goToDashboard: () => void leadOn('dashboard') })

  function transfer(answer: InsurerAnswer) {
    const sent = readState(answer.state)
    if (!sent || !insurancePayorsService.isOwnSignIn(answer.state)) {
      vm.error = failure()
      return
    }
    const { nonce, payor_slug } = sent
    void transferring.send(async () => {
      await insurancePayorsService.bringAnswer(answer, () => claimsFinancialsService.getMedicalClaims(
        { ...answer, ...payor_slug && { payor_slug }, ...nonce && { nonce } }))
      profileService.refreshProfileCache().catch(() => {})
    }, () => { vm.isConnected = true })
  }
  function readState(state: string) {
    try {
      return Object(JSON.parse(decodeURIComponent(state))) as { payor_slug?: string, nonce?: string }
    } catch (error) {
      commonUtils.captureException(error, { state })
    }
  }

  if (params.error) {
    vm.error = translateMarkup('The sign-in wasn’t completed, so nothing was connected. You can try again at any time. If you need help, please contact us at [[email]].')
    // After a reload, `answer` is missing if its code was used already.
  } else if (answer?.code) transfer(answer)
  return vm
}
