/*
 * Tests the picture checks and the encryption through the folder's index. The settings and the
 * cropper are replaced by fakes, so each test chooses the limits and the size of the cropped
 * picture, while the helpers themselves run for real.
 */
import { constants, privateDecrypt } from 'node:crypto'
import { beforeEach, expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import '@/core/settings/dynamicSettingsService'
import type { MemberSettings } from '@/core/settings/records'
import { localKeys } from '../../../../build/local_keys'
import * as files from '.'

const MB = 1024 * 1024
/**
 * The capital letters in the default name show that the case of an extension doesn't matter.
 */
const picture = (size: number, name = 'pill.PNG') => new File([new Uint8Array(size)], name, { type: 'image/png' })

let settings: MemberSettings | undefined
/** Like the real service, the stand-in below keeps a failure until `forgetFailures`. */
let hasFailed = false
beforeEach(() => {
  settings = { image_max_size: 1, pill_image_max_size: 1 }
  hasFailed = false
  Orvia.service('dynamicSettingsService', () => ({
    forgetFailures() { hasFailed = false },
    async memberDynamicSettings() {
      // One call without settings makes all later ones fail, even when `settings` is filled again,
      // until `forgetFailures` runs.
      hasFailed ||= !settings
      return hasFailed ? Promise.reject(new Error('no answer')) : settings
    },
  }) as unknown as Services['dynamicSettingsService'])
})

/** Makes the cropper return a picture of `size` bytes. */
function cropTo(size: number) {
  // `btoa` encodes one byte for each "x", so the decoded file has exactly `size` bytes.
  const canvas = { toDataURL: () => `data:image/jpeg;base64,${btoa('x'.repeat(size))}` }
  const modalService = { open: () => ({ result: Promise.resolve(canvas) }) }
  Orvia.service('modalService', () => modalService as unknown as Services['modalService'])
}

test('a cropped picture may be as large as the limit', async () => {
  cropTo(MB)
  // The chosen file has only 9 bytes: what counts is the size after cropping.
  const { data, file } = await files.validateAndUploadImage(picture(9))
  expect(file).toMatchObject({ name: 'profile_pic.jpg', type: 'image/jpeg', size: MB })
  expect(await files.getBase64Data(file)).toBe(data)

  cropTo(MB + 1)
  await expect(files.validateAndUploadImage(picture(9))).rejects
    .toEqual({ errorMessage: 'Maximum Image of size 1 MB is allowed.' })
  // Without settings the limit is unknown, so the picture is refused with a link to refresh.
  settings = undefined
  await expect(files.validateAndUploadImage(picture(9))).rejects.toMatchObject({
    errorMessage: { html: expect.stringContaining('>Please refresh</a>') },
  })

  // The cropper still returns one byte over 1 MB, which fits the new limit of 2 MB. The fake
  // remembers its failure, though, so the upload succeeds only if the click leads to
  // `forgetFailures`.
  settings = { image_max_size: 2 }
  dispatchEvent(new Event('click'))
  await expect(files.validateAndUploadImage(picture(9))).resolves.toMatchObject({ file: { size: MB + 1 } })
})

// The first file has exactly the limit and passes. The second is too large and has a wrong
// extension, and gets the message about its size.
test.each([
  [picture(MB), undefined],
  [picture(MB + 1, 'letter.doc'), 'Maximum Image of size 1 MB is allowed.'],
  [picture(1, 'letter.doc'), 'Please upload a valid image file. Allowed formats are: jpg, jpeg, png, gif'],
])('a picture of a medicine is judged by its size, then by its name', async (file, message) => {
  expect(await files.checkMedicationImage(file)).toBe(message)
})

test('only the platform can read what is encrypted for it', async () => {
  // OAEP mixes random bytes into each encryption, so the same text gives two different results.
  const encrypted = await Promise.all(['contraseña', 'contraseña'].map(files.encryptDataInRSA))
  expect(encrypted[0]).not.toBe(encrypted[1])
  // The hash has to be the one used to encrypt, as Node would otherwise take SHA-1.
  const key = { key: localKeys().privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' }
  expect(privateDecrypt(key, Buffer.from(encrypted[0]!, 'base64')).toString()).toBe('contraseña')
  // One byte too many for a key of 1,024 bits: 128 bytes less two hashes of 32 and 2 more leave
  // 62.
  await expect(files.encryptDataInRSA('x'.repeat(63))).rejects.toThrow()
})
