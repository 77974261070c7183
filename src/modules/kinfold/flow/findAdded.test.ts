/*
 * Checks how `findAdded` recognises a person in the lists after `isRead` has noted who was there
 * before.
 */
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import { findAdded } from './findAdded'

const members: object[] = []
// Hands out a copy each time, so that later changes to `members` can't alter a list that was read
// already.
Orvia.service('kinfoldService', () => ({ getKinfoldMembers: () => Promise.resolve([...members]), membersChanged: () => {} }) as never)

test.each([
  ['as they were given', { first_name: 'Iggy', invitee_date_of_birth: '2020-05-14' }],
  ['in other places', { invitee_first_name: 'Iggy', invitee_date_of_birth: null, date_of_birth: '2020-05-14' }],
  ['written otherwise', { first_name: 'IGGY', invitee_date_of_birth: '2020-05-14T00:00:00Z' }],
])('a child is found whose name and date of birth stand %s', async (_, told) => {
  const child = { status: 'ACTIVE', ...told }
  members.length = 0
  const added = findAdded({ invitee_first_name: 'Iggy', invitee_date_of_birth: '2020-05-14' })
  await added.isRead()
  // The first entry has the same name but another birthday, and must be passed over although it
  // comes first.
  members.push({ ...child, invitee_date_of_birth: '2018-01-02', date_of_birth: undefined }, child)
  expect(await added.find()).toBe(child)
})

test('whose invitation has expired counts as invited only when they stand there anew', async () => {
  const before = { invitee_email: 'ben@sample.test', invite_id: 5, status: 'EXPIRED' }
  // Replaces the whole content but keeps the array, which the stubbed service reads.
  members.splice(0, Infinity, before)
  const added = findAdded({ invitee_email: 'Ben@sample.test' })
  await added.isRead()
  // The draft names no status, so `EXPIRED` alone would count as changed. They are left out
  // because `isRead` saw the same ids and status.
  expect(await added.find()).toBeUndefined()
  const invited = { ...before, status: 'PENDING' }
  members.splice(0, Infinity, invited)
  expect(await added.find()).toBe(invited)
})
