import { Orvia } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'
import type { ImageRefusal } from '../commonUtils/files/validateAndUploadImage'

/** Crops, checks and saves a new photograph of the member. Answers with its address, or with what is wrong with it. */
export async function saveProfilePhoto(picked: File | undefined, event = ''): Promise<{ photo?: string, problem?: string | Markup }> {
  const { commonUtils, profileService } = Orvia.services
  let chosen: Awaited<ReturnType<typeof commonUtils.validateAndUploadImage>>
  try {
    chosen = await commonUtils.validateAndUploadImage(picked, event)
  } catch (refusal) {
    const { errorMessage, warningMessage } = refusal as ImageRefusal
    return { problem: errorMessage ?? warningMessage }
  }
  const form = new FormData()
  form.append('profile_photo', chosen.file, chosen.file.name)
  try {
    await profileService.updateProfileImage(form)
  } catch (error) {
    return {
      problem: refusalsOf(error).profile_photo ?? translateMarkup(
        'An error occurred while updating profile image. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    }
  }
  Orvia.broadcast('profileImageUpdate')
  return { photo: chosen.data }
}
