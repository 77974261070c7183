import { reactive } from 'vue'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

const failure = () => translate('Error in sending email.')

/** For members who have yet to confirm their e-mail address: sends the link again. */
export function emailUnclaimedCtrl(services: Services, { params }: ScreenInputs) {
  const { accountAccessService, loginFactory } = services
  const vm = reactive({
    user_email: String(params.email ?? ''),
    isSent: false,
    sending: sending(failure, { mayRepeat: true }),
    sendNow,
    getSupport: () => loginFactory.liveChat(),
    goToLogin: () => { void leaveFor('login') },
  })

  function sendNow() {
    return vm.sending.send(() => accountAccessService.sendVerificationEmail({ email: vm.user_email }), () => { vm.isSent = true })
  }

  // Without an e-mail address this page is of no use. Replace it, as "Back" would only lead here again.
  if (!vm.user_email) void leaveFor('login', {}, { replace: true })
  return vm
}
export type emailUnclaimedCtrl = ReturnType<typeof emailUnclaimedCtrl>
