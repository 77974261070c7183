import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'
import { isMinor } from './birth'
import { getKinfoldInviteData, setKinfoldInviteData } from './inviteDraft'
import { draftOf, kinfoldProfileRedirect, roadOf } from './openMember'

const aged = (years: number, daysMore = 0) => moment().subtract(years, 'years').subtract(daysMore, 'days').format('YYYY-MM-DD')
const child = { relation_category: 'Children', invitee_date_of_birth: aged(15) }
const known = { email: 'eve@sample.test', subscriber_relation_raw: 'sister' }

test.each<[string, Partial<KinfoldMember>, string]>([
  ['a child whose account is being handed over', { ...child, status: 'PENDING_TRANSFER', kinfold_id: 5 }, 'child'],
  ['a child who has been invited without an account', { ...child, status: 'PENDING', username: null }, 'child'],
  ['one who has come of age', { ...child, status: 'PENDING_TRANSFER', kinfold_id: 5, invitee_date_of_birth: aged(18) }, 'profile'],
  ['a child whose date of birth stands in the other place',
    { ...child, status: 'PENDING_TRANSFER', kinfold_id: 5, invitee_date_of_birth: null as never, date_of_birth: aged(15) }, 'child'],
  ['an established member', { ...known, status: 'ACTIVE', kinfold_id: 5 }, 'profile'],
  ['somebody who is well known', { ...known, status: 'SUGGESTION', invitee_date_of_birth: aged(13) }, 'permissions'],
  ['somebody below the age of consent', { ...known, status: 'SUGGESTION', invitee_date_of_birth: aged(13, -1) }, 'form'],
  ['somebody without an address', { ...known, email: '', status: 'SUGGESTION', invitee_date_of_birth: aged(40) }, 'form'],
])('where the card leads of %s', (_, member, road) => { expect(roadOf(member, 13)).toBe(road) })

test('whom the platform knows by an invitation alone is invited with their name, address and relation', () => {
  const invitee = { invitee_first_name: 'Ona', invitee_last_name: 'Reed', invitee_email: 'ona@sample.test', relationship: 'sister' }
  expect(draftOf({ first_name: null as never, email: '', subscriber_relation: null as never, ...invitee })).toMatchObject(invitee)
})

test('whoever turns 18 today is no minor any more', () => {
  expect([aged(18), aged(18, -1)].map((invitee_date_of_birth) => isMinor({ invitee_date_of_birth }))).toEqual([false, true])
})

test('the question about a child leaves what was typed about somebody who is being added', async () => {
  const open = vi.fn()
  Orvia.service('kinfoldService', () => ({ getAgeOfConsent: () => Promise.resolve(13) }) as never)
  Orvia.service('modalService', () => ({ open }) as never)
  setKinfoldInviteData({ invitee_first_name: 'Zed' })
  await kinfoldProfileRedirect({ ...child, status: 'PENDING_TRANSFER', kinfold_id: 5 })
  expect([open.mock.calls.length, getKinfoldInviteData()]).toEqual([1, { invitee_first_name: 'Zed' }])
})
