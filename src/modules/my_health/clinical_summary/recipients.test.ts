import { expect, test } from 'vitest'
import moment from '@/core/texts/moment'
import type { FamilyHistoryTree } from '@/modules/settings/family_history/familyMembers'
import { recipientsOf } from './recipients'

test('two friends of one name are two people, and so are two doctors; what tells them apart stands below', () => {
  const friend = (email: string) => ({ username: email, status: '', first_name: 'Maria', last_name: 'Lopez', email, subscriber_relation_raw: 'friend' })
  const doctor = (id: number, name: string) => ({ id, user: { full_name: '', first_name: 'Ines', last_name: 'Falk' }, specialities: [{ name }] })
  const people = recipientsOf({
    tree: {}, family: {} as never, kinfold: [friend('m@sample.test'), friend('lopez@sample.test')],
    providers: [doctor(1, 'Cardiology'), doctor(2, 'Dermatology')] as never,
  }, moment())
  expect(people.map(({ display_text, lines }) => [display_text, ...lines ?? []].join(', '))).toEqual([
    'Maria Lopez, m@sample.test', 'Maria Lopez, lopez@sample.test', 'Ines Falk, Cardiology', 'Ines Falk, Dermatology', 'Others',
  ])
})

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
