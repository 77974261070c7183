import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import type { RouteState } from '@/core/routes'
import { translate } from '@/core/texts/texts'
import '@/core/analytics/mixPanelService'
import '@/core/native/deviceService'
import '@/core/storage/appStorage'
import { behaviours } from '../behaviours'
import '../commonUtils'
import BottomTabList from './bottom_tab_list.vue'
import './conditionalTabService'

const rights = { medication: { read: true }, pharmacies: { read: true } }
Orvia.service('kinfoldService', () => ({ getKinfoldSectionPermissions: () => rights }) as never)
const openModal = vi.fn().mockReturnValue({ result: new Promise(() => {}) })
Orvia.service('modalService', () => ({ open: openModal }) as never)
Orvia.service('clientConfigService', () => ({ isEnabled: () => true }) as never)

function open(name: string, bottomTabKey?: RouteState['bottomTabKey']) {
  const change = { toState: { name, url: '', bottomTabKey }, toParams: {}, fromState: { name: '', url: '' } }
  Orvia.rootScope.latestStateParams = change
  Orvia.broadcast('bottomTabSettingUpdated', Orvia.rootScope.latestStateParams)
}

let bar: ReturnType<typeof mount>
const tabs = () => bar.findAll('button').map((tab) => tab.text())
const current = () => bar.find('[aria-current]').text()
beforeEach(() => {
  rights.pharmacies.read = true
  Orvia.rootScope.latestStateParams = undefined
  bar?.unmount()
  bar = mount(BottomTabList, { global: { mocks: { $t: translate }, plugins: [behaviours] } })
})

test('tabs beyond the fifth move behind "More", which is current on their pages', async () => {
  open('pharmacies_list', 'MEDICATION_TABS')
  await flushPromises()
  expect(tabs()).toEqual(['Cabinet', 'Reminders', 'Alerts', 'Pricing', 'More'])
  expect(current()).toBe('More')

  await bar.findAll('button').at(-1)!.trigger('click')
  expect(openModal.mock.calls[0]![0].resolve.buttonsInfo.map(({ tab_id }: { tab_id: string }) => tab_id))
    .toEqual(['formulary', 'pharmacies'])
})

test('another member\'s rights count at once, on the same page too', async () => {
  open('medications', 'MEDICATION_TABS')
  await flushPromises()
  rights.pharmacies.read = false
  open('medications', 'MEDICATION_TABS')
  await flushPromises()
  expect(tabs()).toEqual(['Cabinet', 'Reminders', 'Alerts', 'Pricing', 'Formulary'])
})

test('tabs of the patient portal wait for the profile that names them', async () => {
  const getProfile = async () => {
    await Promise.resolve()
    Object.assign(Orvia.rootScope, { showMyChartTiles: true, mychartAllowedDataTiles: { accountsummary: true } })
  }
  Orvia.service('profileService', () => ({ getProfile }) as never)
  Orvia.service('dynamicSettingsService', () => ({ memberDynamicSettings: () => Promise.reject(new Error()) }) as never)
  open('claims_list', 'CLAIMS_TABS')
  await flushPromises()
  expect(tabs()).toContain('Billing')
})

test('a page that was left meanwhile leaves no tabs behind', async () => {
  open('medications', 'MEDICATION_TABS')
  open('support')
  await flushPromises()
  expect([tabs(), Orvia.rootScope.HAS_TABS]).toEqual([[], false])
})
