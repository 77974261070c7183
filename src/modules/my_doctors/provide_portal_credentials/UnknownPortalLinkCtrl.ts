import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { failureOf } from '../recordsFlow'

const EVENT = 'MRC - Submit Credentials - Let’s Double Check - '

/** Where the member signs in to a portal that nobody knows yet. */
export function UnknownPortalLinkCtrl(
  { commonUtils, doctorsService, mixPanelService }: Services, { modalInstance, practiceId }: { practiceId: number, modalInstance: ModalInstance<void> },
) {
  const told = new Set<string>()
  function tellOnce(action: string) {
    if (!told.has(action)) mixPanelService.trackEvent(EVENT + action)
    told.add(action)
  }
  const vm = reactive({
    form: useForm(), address: '', error: undefined as Markup | undefined,
    clicked: () => tellOnce('Clicked Insert Website Address Here'),
    changed() {
      vm.error = undefined
      tellOnce('Entered Website Address Here')
    },
    close() {
      mixPanelService.trackEvent(`${EVENT}Clicked X`)
      modalInstance.close()
    },
    async send() {
      mixPanelService.trackEvent(`${EVENT}Clicked Continue`)
      vm.error = undefined
      const address = vm.address.trim()
      if (!address) return modalInstance.close()
      const url = address.startsWith('http') ? address : `https://${address}`
      if (commonUtils.patternCheckURL(url)) {
        vm.error = translateMarkup('Invalid URL.')
        return
      }
      try {
        await doctorsService.addUserSuggestedUrl({ user_suggested_portal_url: url, practice: practiceId })
        modalInstance.close()
      } catch (error) {
        vm.error = failureOf(error, 'Sorry, an error occurred while loading data. Please contact us at [[email]].')
      }
    },
  })
  return vm
}
export type UnknownPortalLinkCtrl = ReturnType<typeof UnknownPortalLinkCtrl>
