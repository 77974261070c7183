import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { latest } from '@/core/latest'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { useForm } from '@/shared/forms/useForm'
import type { SupportEmailCategory } from '../supportService'

/** Writes to the support team. What was typed stays until it has arrived. */
export function SupportEmailCtrl({ commonUtils, mixPanelService, supportService }: Services) {
  const emptyTicket = () => ({ categoryType: undefined as SupportEmailCategory | undefined, subjectName: '', detail: '' })
  const newest = latest()
  const vm = reactive({
    form: useForm(),
    isLoading: true,
    categoryChoices: [] as SupportEmailCategory[],
    supportEmail: emptyTicket(),
    errorMessage: undefined as string | Markup | undefined,
    isBack: !!readWayBack().back,
    send, track,
    goBack() {
      track('Clicked Back')
      void leadBack('support')
    },
  })

  function track(event: string) { if (isVelmont()) mixPanelService.trackEvent(event) }

  function failed(error: unknown) {
    const isRefused = (error as ApiError).status === OV_CONSTANTS.settings.BAD_REQUEST
    vm.errorMessage = isRefused
      ? refusalsOf(error)[''] ?? translate('Incorrect data provided. Please try again with correct data.')
      : translateMarkup('An error occurred for support email. [[startAnchor]] Please refresh. [[endAnchor]] If problem persists, please contact us at [[email]]')
  }

  async function load() {
    try {
      vm.categoryChoices = (await newest(supportService.getSupportEmailCategories())).category_choices
    } catch (error) { failed(error) }
    vm.isLoading = false
  }

  async function send() {
    track('Clicked Send Email')
    vm.errorMessage = undefined
    const { categoryType, detail, subjectName } = vm.supportEmail
    try {
      await newest(supportService.sendSupportEmail({ category: categoryType!.id, subject: subjectName, detail }))
    } catch (error) { return failed(error) }
    vm.supportEmail = emptyTicket()
    vm.form.reset()
    commonUtils.genericInfoModal({
      heading: translate('Thank you!'), image: OV_CONSTANTS.images.mail,
      paragraphs: [translate('We\'ve received your support ticket and will begin working on it as soon as possible! In the meantime, you should receive a confirmation email shortly.')],
      buttons: [{ text: translate('Got it') }],
    })
  }

  if (isVelmont()) commonUtils.updateMixpanelText('Support', 'Email Us')
  void load()
  return vm
}
export type SupportEmailCtrl = ReturnType<typeof SupportEmailCtrl>
