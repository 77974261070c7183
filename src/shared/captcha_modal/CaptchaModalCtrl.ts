/*
 * Holds the state of the captcha dialog and the handlers for its events. A solved captcha yields a
 * token, which `solved` has the accounts service verify; the outcome lands in `recaptchaSuccess`.
 * `ajaxLoading` is true until `created` or `failed` runs, and again during verification.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'

interface Inputs { pageName?: string, modalInstance: ModalInstance }

export function CaptchaModalCtrl(services: Services, { pageName, modalInstance }: Inputs) {
  const { accountsService, commonUtils, mixPanelService } = services
  const track = (event: string) => mixPanelService.trackEvent(event, {}, false, pageName, 'reCAPTCHA Modal')

  const vm = reactive({
    recaptchaPublicKey: configConstant.RECAPTCHA_PUBLIC_KEY,
    ajaxLoading: true,
    recaptchaSuccess: false,
    /** A failed captcha can't be ticked again, so each attempt draws a new one. */
    attempt: 1,
    error: '',

    created() { vm.ajaxLoading = false },
    failed() {
      vm.ajaxLoading = false
      vm.error = verificationError()
    },
    focused: () => track("Clicked I'm not a robot"),
    async solved(token: string) {
      vm.error = ''
      vm.ajaxLoading = true
      try {
        vm.recaptchaSuccess = (await accountsService.recaptchaVerification({ token })).success
        if (!vm.recaptchaSuccess) vm.error = verificationError()
      } catch (error) {
        // Statuses on the expected list leave `error` empty here; other API errors and failures of
        // another kind show the message.
        const expected = commonUtils.getExpectedExceptionStatusCodes()
        if (!(error instanceof ApiError && expected.includes(error.status))) vm.error = verificationError()
      }
      vm.ajaxLoading = false
      if (!vm.recaptchaSuccess) vm.attempt++
    },
    // A captcha that has run out no longer counts, so an earlier success is taken back.
    expired() {
      track('reCaptcha expired')
      vm.recaptchaSuccess = false
    },
    continueAsGuest() {
      track('Clicked continue as guest')
      modalInstance.close()
    },
  })
  return vm
}
export type CaptchaModalCtrl = ReturnType<typeof CaptchaModalCtrl>

/**
 * A function and not a fixed text, so it is translated when the error occurs.
 */
const verificationError = () =>
  `${translate('An error occurred while verifying recaptcha.')} ${translate(OV_CONSTANTS.API_ERROR_WITH_EMAIL).trim()}`
