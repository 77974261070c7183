import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { useForm } from '../forms/useForm'

interface ShareViaEmail {
  defaultEmail: string
  /** Which document is sent: a value of `OV_CONSTANTS.EMAIL_CONTENT_KEYS`. */
  contentKey: string
  authToken: string
  title: string
  successMsg: string
  /** Prefix of analytics events. Without it sharing and cancelling aren't tracked. */
  mixPanelEventParent: string
}

export function ShareViaEmailModalCtrl(services: Services, inputs: ShareViaEmail & { modalInstance: ModalInstance }) {
  const { commonUtils, mixPanelService, shareViaEmailService } = services
  const { contentKey, authToken, successMsg, mixPanelEventParent, modalInstance } = inputs
  const track = (action: string) => mixPanelService.trackEvent(mixPanelEventParent + action)

  const form = useForm()
  const vm = reactive({
    form,
    title: inputs.title,
    user: { email: inputs.defaultEmail },
    isVelmont: THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.VELMONT,
    sharing: sending(() => translate('An error occurred while sending email.'), { form }),
    crossMixpanelEvent: `${mixPanelEventParent}Clicked X`,

    share() {
      if (mixPanelEventParent) track('Clicked Share')
      const body = { email_id: vm.user.email, content_key: contentKey, language: commonUtils.getCurrentLanguageCode() }
      return vm.sharing.send(() => shareViaEmailService.shareViaEmail(body, authToken), () => {
        modalInstance.close()
        commonUtils.showSuccessToast(successMsg)
      }, { success: successMsg })
    },
    close() {
      if (mixPanelEventParent) track('Clicked Cancel')
      modalInstance.close()
    },
    fieldFocused() { if (vm.isVelmont) track('Clicked Enter the Email you want to share this with') },
    fieldLeft() { if (vm.isVelmont) track('Entered Email') },
  })
  return vm
}
export type ShareViaEmailModalCtrl = ReturnType<typeof ShareViaEmailModalCtrl>
