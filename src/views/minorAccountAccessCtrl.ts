import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'

const { ACCESS_PAGE, dateFormats: [, , , , DATE_FORMAT], settings: { BAD_REQUEST } } = OV_CONSTANTS

/** Opened by the link of a letter: somebody who has come of age chooses a password and has the account from then on. */
export function minorAccountAccessCtrl(services: Services, { params }: ScreenInputs) {
  const { $crypto, commonUtils, minorAccountAccessService } = services
  const link = { uid: String(params.uid), token: String(params.token) }
  const vm = reactive({
    form: useForm(),
    ajaxLoading: true,
    tokenError: false,
    isSuccess: false,
    /** The next birthday; until then the link is good. */
    expiresOn: undefined as string | undefined,
    newPassword: '',
    confirmPassword: '',
    isCommonPassword: true,
    appStoreUrl: '',
    playStoreUrl: '',
    apiError: undefined as Markup | undefined,
    submitData,
    goHome: () => { void commonUtils.goToState('login') },
  })

  function fail(error: unknown) {
    if (commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
    vm.apiError = translateMarkup('An error occurred. Please contact us at [[email]].')
  }

  async function checkLink() {
    try {
      const { upcoming_birthday } = await minorAccountAccessService.verifyUserToken(link)
      vm.expiresOn = toDay(upcoming_birthday)?.format(DATE_FORMAT)
    } catch (error) {
      if ((error as ApiError).status === BAD_REQUEST) vm.tokenError = true
      else fail(error)
    }
    vm.ajaxLoading = false
  }

  async function submitData() {
    if (vm.isCommonPassword) return
    vm.apiError = undefined
    try {
      const [new_password1, new_password2] = await Promise.all(
        [vm.newPassword, vm.confirmPassword].map((password) => $crypto.hash(password)))
      const { app_store_url, play_store_url } = await minorAccountAccessService.setPassword(
        { ...link, new_password1: new_password1!, new_password2: new_password2! })
      Object.assign(vm, { appStoreUrl: app_store_url, playStoreUrl: play_store_url, isSuccess: true })
    } catch (error) {
      fail(error)
    }
  }

  if (params.page === ACCESS_PAGE.TAKE_ACCESS_PAGE) void checkLink()
  else vm.goHome()
  return vm
}
export type minorAccountAccessCtrl = ReturnType<typeof minorAccountAccessCtrl>
