import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import { findAdded } from './findAdded'

const members: object[] = []
Orvia.service('kinfoldService', () => ({ getKinfoldMembers: () => Promise.resolve(members), membersChanged: () => {} }) as never)

test.each([
  ['where it was given', { invitee_date_of_birth: '2020-05-14' }],
  ['in the other place', { invitee_date_of_birth: null, date_of_birth: '2020-05-14' }],
])('a child is found whose date of birth stands %s', async (_, born) => {
  const child = { first_name: 'Iggy', status: 'ACTIVE', ...born }
  members.splice(0, Infinity, { ...child, invitee_date_of_birth: '2018-01-02', date_of_birth: undefined }, child)
  expect(await findAdded({ invitee_first_name: 'Iggy', invitee_date_of_birth: '2020-05-14' })).toBe(child)
})
