/*
 * Checks how a relation is found in the stored list, when the claims section opens, and that lab
 * values are cleared between members. The two services registered here answer for the whole file,
 * with `ben` as the acting user.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { deleteOrviavalues } from './deleteOrviavalues'
import { findUserRelation, getUserRelation } from './getUserRelation'
import { hasClaimsSectionPermission } from './hasClaimsSectionPermission'

const getKinfoldSwitchChoices = vi.fn(async () => [])
Orvia.service('kinfoldService', () => ({ getKinfoldSwitchChoices }) as never)
Orvia.service('appStorage', () => ({ get: () => ({ uuid: 'ben' }) }) as never)
beforeEach(() => localStorage.clear())

test('the relation comes from the stored members, which are fetched when there are none yet', () => {
  // The fetch is started but not awaited, so this first call has no relation to give.
  expect(getUserRelation()).toBeUndefined()
  expect(getKinfoldSwitchChoices).toHaveBeenCalledOnce()
  localStorage.kinfold_members = '[{"username":"alma","relationship":"self"},{"username":"ben","relationship":"son"}]'
  expect(getUserRelation()).toBe('son')
  expect(findUserRelation(localStorage.kinfold_members, { uuid: 'alma' } as UserInfo)).toBe('self')
})

test('what is no list of members counts as none', () => {
  // This is valid JSON, but an object has no `find`, so the lookup must not get it.
  localStorage.kinfold_members = '{"username":"ben"}'
  expect(getUserRelation()).toBeUndefined()
})

// The middle row has a readable section and still stays closed, because the feature is off.
test.each([
  [{ myPolicy: { all: false, read: true } }, true, true],
  [{ myPolicy: { all: false, read: true } }, false, false],
  [{ claims: { all: false, read: false } }, true, false],
])('claims section %#', (rights, enabled, open) => expect(hasClaimsSectionPermission(rights, enabled)).toBe(open))

test('no lab results of one member are left for the next', () => {
  const { orviaValues } = Orvia.services
  // `isMobileView` is set to show that it outlives the reset, unlike the lab values.
  Object.assign(orviaValues, { testResults: [1], originalResults: [1], labConnections: { a: 1 }, isMobileView: true })
  deleteOrviavalues()
  expect(orviaValues).toMatchObject({ testResults: [], originalResults: undefined, labConnections: {}, isMobileView: true })
})
