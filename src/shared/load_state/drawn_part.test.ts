import { mount } from '@vue/test-utils'
import { h, nextTick, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import type { Loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import '@/core/settings/dynamicSettingsService'
import DrawnPart from './drawn_part.vue'
import LoadState from './load_state.vue'

const captureException = vi.fn()
Orvia.service('commonUtils', () => ({ captureException }) as never)
const forgetFailures = vi.fn()
Orvia.service('dynamicSettingsService', () => ({ forgetFailures }) as never)
/**
 * `$t` returns its key, so the tests expect the English texts.
 */
const global = { mocks: { $t: (text: string) => text }, directives: { noStickyHover: {} } }

interface Visit { place?: { name: string } }
const visits: Visit[] = [{ place: { name: 'Main St' } }, {}, { place: { name: 'Oak St' } }]

test('a record without what the page shows of it leaves the others, and says so', async () => {
  const list = mount({ render: () => visits.map((visit) => h(DrawnPart, () => visit.place!.name)) }, { global })
  await nextTick()
  expect(list.text()).toBe('Main StThis entry can’t be shown.Oak St')
  // One broken record among three makes one report, not one for each entry.
  expect(captureException).toHaveBeenCalledOnce()
})

test('what can’t be drawn is no empty page: it can be asked for again, with the settings that have failed', async () => {
  // `load` assigns through `part`, the reactive object, as a change to the plain one would not
  // draw the page again. There is no `error` here, so "Try Again" can only come from the failed
  // drawing.
  const part = reactive({ data: visits[1], isLoading: false, load: async () => { part.data = visits[0] } }) as Loading<Visit>
  const page = mount(LoadState, { attachTo: document.body, props: { of: part }, slots: { default: ({ data }) => (data as Visit).place!.name }, global })
  await nextTick()
  expect(page.text()).toMatch('Try Again')
  await page.get('button').trigger('click')
  expect(forgetFailures).toHaveBeenCalledOnce()
  // The whole text is compared, so the message and its button must be gone as well.
  expect(page.text()).toBe('Main St')
})
