/*
 * Builds the content of the dialog that explains the to-do list. It is usable at once with a
 * general heading, while the profile is requested in the background to add the member's name. The
 * paragraphs are worked out on reading, so they can follow a change of rights.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { whyDoThem } from './todoWords'

export function TodoExplainerModalCtrl({ profileService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const vm: InfoModalContent = reactive({
    heading: translate('To-do List'),
    image: OV_CONSTANTS.images.todoList,
    // A getter, as the text depends on the right to points, which may still be loading.
    get paragraphs() {
      return [whyDoThem(), translate('The suggestions will adapt as we learn more about you, so check back often!')]
    },
    buttons: [{
      id: 'close-modal', text: translate('Let\'s Go'), mixpanel: 'Onboarding - Todo Explainer OK',
      onClick: () => modalInstance.close(),
    }],
  })
  // The general heading stays if the request fails or the profile has no first name.
  profileService.getProfile().then(({ user }) => {
    if (user?.first_name) vm.heading = translate('[[name]]’s To-Do List', { name: user.first_name })
  }, () => {})
  return vm
}
