import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/services'
import '../commonUtils/later'
import { profilePhoto } from './profilePhoto'

const { commonUtils, profileService } = Orvia.services
const [before, now] = ['before', 'now'].map((name) => new File([name], `${name}.jpg`))

test('"Please refresh" goes on with the picture that was chosen last', async () => {
  const config = { url: '', method: 'POST', params: {} }
  const save = vi.spyOn(profileService, 'updateProfileImage').mockRejectedValueOnce(new ApiError(500, { status: 500, data: {}, config })).mockResolvedValue({})
  const choose = vi.spyOn(commonUtils, 'validateAndUploadImage').mockImplementation((file) => Promise.resolve({ data: '', file: file! }))
  const photo = profilePhoto()
  await photo.change(before)
  choose.mockRejectedValueOnce({ errorMessage: 'The limits could not be read.' })
  await photo.change(now)
  expect(photo.saving.failure).toBe('The limits could not be read.')
  await photo.again()
  expect(save.mock.calls.map(([form]) => (form.get('profile_photo') as File).name)).toEqual(['before.jpg', 'now.jpg'])
  expect(photo.saving.failure).toBeUndefined()
})
