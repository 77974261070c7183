/*
 * Compares the width at which pictures are drawn with the width expected for their size.
 */
import { expect, test } from 'vitest'
import { drawnScale } from './toPictureFile'

// The screenshot has 17,280,000 points for a limit of 12,582,912: the root of their ratio is about
// 0.853, and 1080 becomes 922.
test.each([
  ['a small picture', 800, 600, 800],
  ['a phone\'s photo', 5712, 4284, 4096],
  ['a long screenshot', 1080, 16000, 922],
])('%s goes out wide enough to be read', (_, naturalWidth, naturalHeight, width) => {
  expect(Math.round(naturalWidth * drawnScale({ naturalWidth, naturalHeight }))).toBe(width)
})
