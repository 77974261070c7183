import { reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { saidHere } from '../commonUtils/errors/expectedStatuses'
import type { ImageRefusal } from '../commonUtils/files/validateAndUploadImage'

const failure = (error: unknown) => refusalsOf(error).profile_photo ?? translateMarkup(
  'An error occurred while updating profile image. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')

/** The member's photograph. A new one is saved as soon as it is cropped. */
export function profilePhoto(event = '') {
  const { commonUtils, profileService } = Orvia.services
  const vm = reactive({
    image: undefined as string | null | undefined,
    saving: sending(failure, { mayRepeat: true, outcomes: saidHere(failure) }),
    /** Retries the same picture from the step that failed. */
    again: (): unknown => undefined,

    async change(picked?: File) {
      vm.saving.failure = undefined
      vm.again = () => vm.change(picked)
      const chosen = await commonUtils.validateAndUploadImage(picked, undefined, event).catch((refusal: ImageRefusal) => {
        vm.saving.failure = refusal.errorMessage ?? refusal.warningMessage
      })
      if (!chosen) return
      vm.again = vm.saving.again
      const form = new FormData()
      form.append('profile_photo', chosen.file, chosen.file.name)
      await vm.saving.send(async () => {
        const before = vm.image
        vm.image = chosen.data
        try { await profileService.updateProfileImage(form) } catch (refused) {
          vm.image = before
          throw refused
        }
        Orvia.broadcast('profileImageUpdate')
      })
    },
  })
  return vm
}
export type ProfilePhoto = ReturnType<typeof profilePhoto>
