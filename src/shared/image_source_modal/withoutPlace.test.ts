/*
 * Runs `withoutPlace` with a mocked `toPictureFile`, so each case decides whether the picture can
 * be drawn, while `clearPlace` does its real work. The table compares name, content and date; the
 * last test follows a location through EXIF bytes.
 */
import { expect, test, vi } from 'vitest'
import { toPictureFile } from './toPictureFile'
import { withoutPlace } from './withoutPlace'

vi.mock('./toPictureFile')

/**
 * `isHeic` skips the first four bytes and finds "ftypheic" in the next eight.
 */
const HEIC = '\0\0\0\x18ftypheic'
const drawn = new File(['drawn'], 'image.jpeg', { type: 'image/jpeg' })
// An undefined name and content stand for a rejection. "as chosen" has no EXIF data, so it also
// passes through `clearPlace` unchanged.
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

test('an iPhone\'s photo that the browser can\'t draw loses the place where it was taken, and nothing else', async () => {
  // A plain error leads on to `clearPlace`. `DrawingRefused` would be thrown again, even for a
  // HEIC photo.
  vi.mocked(toPictureFile).mockRejectedValue(new Error('no picture'))
  /** EXIF data: "II*", then a record that points to the next one, which has the latitude: 33° 31' 12". */
  const pointer = [0x4949, 42, 8, 0, 1, 0x8825, 4, 1, 0, 26, 0, 0, 0]
  // `pointer` leads to byte 26, where this starts: one entry with tag 2, whose three values of 8
  // bytes are at byte 44. Clearing 26 to 40 and 44 to 68 leaves nothing but zeros, as the four
  // bytes between are zero already.
  const latitude = [1, 2, 5, 3, 0, 44, 0, 0, 0, 33, 0, 1, 0, 31, 0, 1, 0, 12, 0, 1, 0]
  const photo = (place: number[]) => new File([HEIC, new Uint16Array([...pointer, ...place]), 'pixels'], 'skin.HEIC', { type: 'image/heic' })
  const sent = await withoutPlace(photo(latitude))
  // Both photos have the same length, so a cleared byte outside the place would show up as a
  // difference.
  expect(await sent.text()).toBe(await photo(latitude.map(() => 0)).text())
})
