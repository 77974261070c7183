import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/core/analytics/mixPanelService'
import '../commonUtils'
import TabList from './tab_list.vue'

// Three answers are possible: "yes" shows a tab, "fails" rejects, and any other key refuses.
Orvia.service('conditionalTabService' as never, () => ({
  isTabVisible: async (key: string) => {
    if (key === 'fails') throw new Error()
    return key === 'yes'
  },
}) as never)
router.stateRegistry.register({ name: 'labs', url: '/labs' })

test('a refused tab is not drawn, and every other keeps its place in the list', async () => {
  const action = vi.fn()
  const tabList = [
    { title: 'Home' }, { title: 'Secret', top_visibility: 'no' }, { title: 'Labs', state: ['labs'] },
    { title: 'More', top_visibility: 'yes', action, count: 12 },
    { title: 'Asked in vain', top_visibility: 'fails', count: 0 },
  ]
  const strip = mount(TabList, { props: { tabList, isTranslationRequired: false } })
  await flushPromises()
  // A count of 12 is cut to "9+" and a count of 0 is left out. A failed visibility request leaves
  // its tab visible.
  expect(strip.findAll('button').map((tab) => tab.text())).toEqual(['Home', 'Labs', '9+ More', 'Asked in vain'])
  expect(strip.find('[aria-selected="true"]').text()).toBe('Home')

  await router.stateService.go('labs')
  await flushPromises()
  expect(strip.find('[aria-selected="true"]').text()).toBe('Labs')

  // "More" is drawn third but keeps index 3, because the refused "Secret" still counts in the
  // list.
  await strip.get('#tabs-3').trigger('click')
  expect(action).toHaveBeenCalledOnce()
  expect(strip.emitted('update:currentTab')?.at(-1)).toEqual([3])
  expect(tabList).toHaveLength(5)
})

test('where the first tab is refused, the next one is marked', async () => {
  const tabList = [{ title: 'Secret', top_visibility: 'no' }, { title: 'Notes' }, { title: 'More' }]
  const strip = mount(TabList, { props: { tabList, isTranslationRequired: false } })
  await flushPromises()
  expect(strip.get('[aria-selected="true"]').text()).toBe('Notes')
})
