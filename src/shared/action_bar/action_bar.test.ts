/*
 * Mounts the action bar on the real router and checks its label, the event its button reports and
 * the state the button leads to. The states are registered once for all tests. Each test goes to
 * `claim` before it mounts the bar, because the encoded way back travels in that state's `params`.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { useLanguage } from '@/core/texts/texts'
import { encodeParams } from '@/core/wayBack'
import '@/services'
import ActionBar from './action_bar.vue'

for (const name of ['dashboard', 'claims_financials']) router.stateRegistry.register({ name, url: `/${name}` })
router.stateRegistry.register({ name: 'claim', url: '/claim?params' })

test('another language changes the whole label', async () => {
  await router.stateService.go('claim', { params: encodeParams({ back: 'dashboard' }) })
  const bar = mount(ActionBar)
  await useLanguage('es')
  await nextTick()
  expect(bar.text()).toBe('Volver a «Inicio»')
  // The language is shared, and the tests below expect English titles.
  await useLanguage('en')
})

test.each([
  ['back where the member came from', { back: 'claims_financials' }, 'Back to Claims', 'claims_financials', 'dashboard'],
  ['to the dashboard without a way back', undefined, 'Back', 'dashboard'],
  ['to the home of the page without a way back', undefined, 'Back', 'claims_financials', 'claims_financials'],
])('%s', async (_, record, title, state, home?: string) => {
  const trackEvent = vi.spyOn(Orvia.services.mixPanelService, 'trackEvent').mockReturnValue(undefined)
  vi.spyOn(Orvia.services.commonUtils, 'getTranslatedTitle').mockReturnValue('Claims')
  // Without a record the parameter is null, so the bar finds no way back and shows plain "Back".
  await router.stateService.go('claim', { params: record ? encodeParams(record) : null })
  const bar = mount(ActionBar, { props: { home, mixPanelParentEvent: 'Claims - ' } })
  expect(bar.text()).toBe(title)

  await bar.get('button').trigger('click')
  expect(trackEvent).toHaveBeenLastCalledWith(`Claims - Clicked ${title}`)
  // The router changes state asynchronously, so the click alone doesn't show the result yet.
  await vi.waitFor(() => expect(router.globals.current.name).toBe(state))
  bar.unmount()
  // An unmounted bar must not leave its `pageBack` on the shared root scope.
  expect(Orvia.rootScope.pageBack).toBeUndefined()
})
