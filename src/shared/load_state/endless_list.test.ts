import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { endlessList } from '@/core/loading/endlessList'
import '@/core/storage/appStorage'
import EndlessList from './endless_list.vue'

const refuse = () => new Promise<never>((_, fail) => setTimeout(() => fail(new Error('out of order'))))

test('a page that fails is asked for again by the member alone', async () => {
  Object.defineProperty(HTMLElement.prototype, 'offsetParent', { get: () => document.body })
  const ask = vi.fn(refuse)
  shallowMount(EndlessList, { props: { of: endlessList(ask) } })
  await new Promise((done) => setTimeout(done, 50))
  dispatchEvent(new Event('scroll'))
  expect(ask).toHaveBeenCalledOnce()
})
