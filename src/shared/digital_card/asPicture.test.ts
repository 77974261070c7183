/*
 * Encoding turns commas in the drawing into %2C, so splitting at the comma leaves the whole file
 * in the second part.
 */
import { expect, test } from 'vitest'
import { asPicture } from './asPicture'

test('what is drawn for a page can be read as a file of its own', () => {
  const [, file] = asPicture('<svg viewBox="0 0 9 9"><text>Choice PPO</text></svg>').split(',')
  expect(decodeURIComponent(file!)).toBe('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><text>Choice PPO</text></svg>')
})
