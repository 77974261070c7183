import { mount, shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { endlessList } from '@/core/loading/endlessList'
import '@/core/storage/appStorage'
import EndlessList from './endless_list.vue'
import { goOnAtAdded } from './goOnAtNewRows'

/**
 * Fails in a later task, as a real request would, not at once.
 */
const refuse = () => new Promise<never>((_, fail) => setTimeout(() => fail(new Error('out of order'))))

test('what was taken out of the list stays out as it goes on', async () => {
  // Page 1 brings 1 and 10, page 2 brings 2 and 20. The first arrives without a call of `more`.
  const list = endlessList((page) => Promise.resolve({ results: [page, page * 10], next: true }))
  await vi.waitFor(() => expect(list.rows).toEqual([1, 10]))
  list.remove((row) => row === 1)
  await list.more()
  expect(list.rows).toEqual([10, 2, 20])
})

test('what the platform leaves out of a list takes nothing else along', async () => {
  // Gaps of three kinds: an empty row, a page without results and, after page 3, no answer at all.
  // Only the last ends the list, and it counts as no error.
  const pages = [[null, 'first'], null, ['last']]
  const list = endlessList(async (page) => page > 3 ? null : { results: pages[page - 1], next: true })
  await vi.waitFor(() => expect(list.isLoading).toBe(false))
  for (const _ of pages) await list.more()
  expect([list.rows, list.error, list.isComplete]).toEqual([['first', 'last'], undefined, true])
})

test('a list that shows as a whole goes on by itself, keeps what is there when a page fails, and ends where nothing new comes', async () => {
  const held: number[] = []
  let isCut = true
  const list = endlessList(async (page) => {
    held.push(list?.rows.length ?? 0)
    if (page === 3 && isCut) return refuse()
    // From page 4 on the id is 4, so page 5 brings nothing new and ends the list, although `next`
    // is still true.
    return { results: [{ id: Math.min(page, 4) }], next: true }
  }, { isWhole: true })
  await vi.waitFor(() => expect(list.error).toBeTruthy())
  expect([list.rows.length, list.isComplete]).toEqual([2, false])
  isCut = false
  await list.more()
  // `held` has the number of rows at each request. The second 2 is page 3 again, after its
  // failure; this single `more` then goes on through pages 4 and 5.
  expect([list.rows.length, list.isComplete, held]).toEqual([4, true, [0, 1, 2, 2, 3, 4]])
})

test('a page that fails is asked for again by the member alone', async () => {
  // Makes elements count as displayed for code that looks at their `offsetParent`. It is not
  // reset, so it holds for the next test, too.
  Object.defineProperty(HTMLElement.prototype, 'offsetParent', { get: () => document.body })
  const ask = vi.fn(refuse)
  shallowMount(EndlessList, { props: { of: endlessList(ask) } })
  // Leaves time for the failure to arrive and for a repeated request to show itself.
  await new Promise((done) => setTimeout(done, 50))
  dispatchEvent(new Event('scroll'))
  expect(ask).toHaveBeenCalledOnce()
})

test('"Show all" leads to the first that it has brought, and "Show less" keeps the focus', async () => {
  const count = ref(2)
  const press = (event: Event) => {
    // Has to come before `goOnAtAdded`: Vue then has its update queued, and the `nextTick` in
    // there runs after the new rows are drawn.
    count.value = count.value === 2 ? 4 : 2
    goOnAtAdded(event)
  }
  // The keys keep the first two elements in place, so only `row-2` and `row-3` count as added.
  const rows = () => Array.from({ length: count.value }, (_, at) => h('li', { key: at, id: `row-${at}` }))
  // Only elements in the document can take the focus, hence `attachTo`.
  const part = mount(() => h('section', [h('ul', rows()), h('button', { id: 'more', onClick: press })]), { attachTo: document.body })
  const button = part.get<HTMLElement>('button')
  for (const goesOn of ['row-2', 'more']) {
    // A triggered click doesn't move the focus, and after the first round it is on `row-2`.
    button.element.focus()
    await button.trigger('click')
    await nextTick()
    expect(document.activeElement!.id).toBe(goesOn)
  }
})
