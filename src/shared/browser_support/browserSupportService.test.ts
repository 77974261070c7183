/*
 * Feeds user agent strings to the registered service through a mocked `navigator.userAgent` and
 * checks which are refused. The Edge rows stand on both sides of the limit: 18 is refused, 19 is
 * not.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import './browserSupportService'

test.each([
  ['Mozilla/5.0 (compatible; MSIE 10.0; Windows NT 6.2; Trident/6.0)', true],
  ['Mozilla/5.0 (Windows NT 10.0; Trident/7.0; rv:11.0) like Gecko', true],
  ['Mozilla/5.0 (Windows NT 10.0) Chrome/64.0 Safari/537.36 Edge/18.17763', true],
  ['Mozilla/5.0 (Windows NT 10.0) Chrome/70.0 Safari/537.36 Edge/19.0', false],
  ['Mozilla/5.0 (Windows NT 10.0) Chrome/120.0 Safari/537.36 Edg/120.0', false],
])('%s is refused: %s', (userAgent, refused) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  expect(Orvia.services.browserSupportService.isUnSupportedBrowser()).toBe(refused)
})
