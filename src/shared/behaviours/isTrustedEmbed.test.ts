/*
 * Checks which addresses an iframe may show.
 */
import { expect, test } from 'vitest'
import { isTrustedEmbed } from './isTrustedEmbed'

test.each([
  ['/videos/welcome', true], ['https://player.vimeo.com/video/1', true],
  ['https://player.vimeo.com.elsewhere.example/video/1', false], ['http://player.vimeo.com/video/1', false],
  ['//elsewhere.example/', false], ['javascript:alert(1)', false], ['https://[', false],
])('%s: %s', (address, isTrusted) => {
  expect(isTrustedEmbed(address)).toBe(isTrusted)
})
