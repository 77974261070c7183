import { expect, test } from 'vitest'
import moment from '@/core/texts/moment'
import type { FamilyHistoryTree } from '@/modules/settings/family_history/familyMembers'
import { recipientsOf } from './recipients'

test('the dead and minors are not offered, and nobody twice', () => {
  const person = (id: number, first_name: string, more = {}) => ({ id, first_name, last_name: 'Fenwick', date_of_birth: '1960-01-01', ...more })
  const tree = {
    father: person(1, 'Henry'), mother: {}, brother: [person(2, 'Sam', { date_of_birth: moment().subtract(9, 'years').format('YYYY-MM-DD') })],
    sister: null, maternal_grandmother: person(3, 'Edith', { date_of_death: '2009-01-16' }),
  } as unknown as FamilyHistoryTree
  const names = recipientsOf({
    tree, providers: [], family: {
      registered_members: [person(4, 'Ann', { family_subscriber_relation: 2 }), person(5, 'Paul', { family_subscriber_relation: 3 })],
      invited_members: null,
    },
    kinfold: [
      { username: 'ann', status: '', first_name: 'Ann', last_name: 'Fenwick', subscriber_relation_raw: 'Spouse' },
      { username: 'paul', status: '', first_name: 'Paul', last_name: 'Fenwick', subscriber_relation_raw: 'son' },
      { username: 'kid', status: '', first_name: 'Theo', last_name: 'Fenwick', subscriber_relation_raw: 'Son' },
    ],
  }, moment().subtract(13, 'years')).map(({ display_text, relationship }) => [display_text, relationship])
  expect(names).toEqual([
    ['Ann Fenwick', 'Wife'], ['Paul Fenwick', 'Son'], ['Henry Fenwick', 'Father'], ['Theo Fenwick', 'Son'], ['Others', undefined],
  ])
})
