import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'

const EVENT = 'MRC - Submit Credentials - Let’s Double Check - '

export function UnknownPortalLinkCtrl(
  { commonUtils, doctorsService, mixPanelService }: Services, { modalInstance, practiceId }: { practiceId: number, modalInstance: ModalInstance },
) {
  const told = new Set<string>()
  function tellOnce(action: string) {
    if (!told.has(action)) mixPanelService.trackEvent(EVENT + action)
    told.add(action)
  }
  const vm = reactive({
    form: useForm(), address: '',
    sending: sending(() => translateMarkup('Sorry, an error occurred while loading data. Please contact us at [[email]].'), { mayRepeat: true }),
    clicked: () => tellOnce('Clicked Insert Website Address Here'),
    changed() {
      vm.sending.failure = undefined
      tellOnce('Entered Website Address Here')
    },
    close() {
      mixPanelService.trackEvent(`${EVENT}Clicked X`)
      modalInstance.close()
    },
    send() {
      mixPanelService.trackEvent(`${EVENT}Clicked Continue`)
      // Phones capitalise the first letter: "Https://".
      const address = vm.address.trim().replace(/^https?:/i, (scheme) => scheme.toLowerCase())
      if (/^(https?:\/\/)?$/.test(address)) return modalInstance.close()
      const url = /^https?:/.test(address) ? address : `https://${address}`
      if (commonUtils.patternCheckURL(url)) return vm.form.setError('address', translate('Invalid URL.'))
      return vm.sending.send(
        () => doctorsService.addUserSuggestedUrl({ user_suggested_portal_url: url, practice: practiceId }), () => modalInstance.close())
    },
  })
  return vm
}
export type UnknownPortalLinkCtrl = ReturnType<typeof UnknownPortalLinkCtrl>
