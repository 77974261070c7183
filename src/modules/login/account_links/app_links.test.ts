/*
 * Mounts the links page as the phone app would show it, clicks each link that opens a new window
 * and compares the calls to window.open with the links' own addresses, in page order.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import AppLinks from './app_links.vue'

test('on the phone the stores and social sites open outside the app, where a store can install', async () => {
  Orvia.service('deviceService', () => ({ isMobileApp: true }) as never)
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const page = mount(AppLinks, {
    props: { appStore: 'https://apple.test/', playStore: 'https://google.test/' },
    global: {
      mocks: { $t: (text: string) => text, $rootScope: { imagesUrls: {} } }, directives: { 'safe-link': {}, 'fade-in': {} },
    },
  })
  const links = page.findAll('a[target="_blank"]')
  for (const link of links) await link.trigger('click')
  expect(open.mock.calls.map(([address, target]) => [address, target])).toEqual(links.map((link) => [link.attributes('href'), '_system']))
  // Without this a page with no links would pass, as [] equals [].
  expect(links.length).toBeGreaterThan(2)
})
