import { expect, test, vi } from 'vitest'
import { toPictureFile } from './toPictureFile'
import { withoutPlace } from './withoutPlace'

vi.mock('./toPictureFile')

const HEIC = '\0\0\0\x18ftypheic'
const drawn = new File(['drawn'], 'image.jpeg', { type: 'image/jpeg' })
test.each([
  ['a photo', 'image/jpeg', 'skin.jpg', true, 'skin.jpg', 'drawn'],
  ['a photo of an iPhone', 'image/heic', 'skin.HEIC', true, 'skin.jpg', 'drawn'],
  ['the same, where the browser can\'t draw it', 'image/heic', 'skin.HEIC', false, 'skin.HEIC', 'as chosen'],
  ['the same, called a JPEG', 'image/jpeg', 'skin.jpg', false, 'skin.jpg', HEIC, HEIC],
  ['a text that is called a photo', 'image/jpeg', 'letter.jpg', false, undefined, undefined],
  ['a drawing, which may be see-through', 'image/png', 'plan.png', true, 'plan.png', 'as chosen'],
  ['a document', 'application/pdf', 'letter.pdf', true, 'letter.pdf', 'as chosen'],
])('%s', async (_, type, chosen, canBeDrawn, name, content, source: string = 'as chosen') => {
  vi.mocked(toPictureFile).mockImplementation(() => canBeDrawn ? Promise.resolve(drawn) : Promise.reject(new Error('no picture')))
  const file = await withoutPlace(new File([source], chosen, { type, lastModified: 7 })).catch(() => undefined)
  expect([file?.name, await file?.text(), file?.lastModified]).toEqual([name, content, file && 7])
})
