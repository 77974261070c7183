import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { endlessList } from '@/core/loading/endlessList'
import '@/core/storage/appStorage'
import EndlessList from './endless_list.vue'

const refuse = () => new Promise<never>((_, fail) => setTimeout(() => fail(new Error('out of order'))))

test('what was taken out of the list stays out as it goes on', async () => {
  const list = endlessList((page) => Promise.resolve({ results: [page, page * 10], next: true }))
  await vi.waitFor(() => expect(list.rows).toEqual([1, 10]))
  list.remove((row) => row === 1)
  await list.more()
  expect(list.rows).toEqual([10, 2, 20])
})

test('what the platform leaves out of a list takes nothing else along', async () => {
  const pages = [[null, 'first'], null, ['last']]
  const list = endlessList(async (page) => page > 3 ? null : { results: pages[page - 1], next: true })
  await vi.waitFor(() => expect(list.isLoading).toBe(false))
  for (const _ of pages) await list.more()
  expect([list.rows, list.error, list.isComplete]).toEqual([['first', 'last'], undefined, true])
})

test('a page that fails is asked for again by the member alone', async () => {
  Object.defineProperty(HTMLElement.prototype, 'offsetParent', { get: () => document.body })
  const ask = vi.fn(refuse)
  shallowMount(EndlessList, { props: { of: endlessList(ask) } })
  await new Promise((done) => setTimeout(done, 50))
  dispatchEvent(new Event('scroll'))
  expect(ask).toHaveBeenCalledOnce()
})
