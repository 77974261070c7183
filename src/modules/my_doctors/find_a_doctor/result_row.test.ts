/*
 * Mounts a row for platform results and checks the place it shows: the address for a facility, the
 * practice name for a provider.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import '@/core/settings/dynamicSettingsService'
import type { ProviderSearchResult } from '@/shared/records/providerRecords'
import '../doctorFactory'
import { platformResult } from './careResult'
import ResultRow from './result_row.vue'

const hospital = { id: 3, name: 'Harborview Hospital' }
const address = { address_line_1: '700 18th Street South', city: 'Birmingham', state: 'AL', zipcode: '35233' }

// The second facility has no nearest address, so its text must come from the list of locations.
// The provider has a full address too, which must give way to the practice name.
test.each<[string, ProviderSearchResult, string]>([
  ['a facility', { is_practice: true, result_object: hospital, nearest_address: address }, '700 18th Street South Birmingham AL 35233'],
  ['a facility whose places alone are told', { is_practice: true, result_object: hospital, location_list: [address] }, '700 18th Street South Birmingham AL 35233'],
  ['a provider', {
    is_practice: false, result_object: { id: 7, user: { full_name: 'Lena Ortiz' } }, nearest_address: { ...address, practice_name: 'Elm Street Clinic' },
  }, 'Elm Street Clinic'],
])('%s shows where it is', (_, found, place) => {
  // The stub renders nothing of the card but its place slot, so the row's text can be compared
  // with the place alone.
  const row = mount(ResultRow, {
    props: { result: platformResult(found, { locationText: '' }), onOpen() {} },
    global: { mocks: { $t: String }, directives: { fadeIn: {} }, stubs: { CareCard: { template: '<div><slot name="place" /></div>' } } },
  })
  expect(row.text()).toBe(place)
})
