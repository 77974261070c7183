import { afterEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import type { SearchForm } from './searchForm'
import { searchVisitor, visitorOf } from './searchVisitor'

const { APP_PORTAL } = window.THEME_CONSTANTS
afterEach(() => { window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL })

test('care is found for the age of whom it is for', () => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  const { rootScope, services } = Orvia
  rootScope.SCHEDULING_FOR_OTHER = true
  const born = (years: number) => `${new Date().getFullYear() - years}-01-01`
  services.appStorage.set('user_info', { uuid: 'ada', first_name: 'Ada', last_name: 'Fenwick', date_of_birth: born(42) })
  const ageOf = (named?: object) => searchVisitor(services, named && services.commonUtils.encodeParams(named)).usual().patientAge
  const other = (dateOfBirth: string) => ({ selectedUserId: 'someone_else', dateOfBirth })
  expect([undefined, { selectedUserId: 'ada', dateOfBirth: '' }, other(born(7)), other('')].map(ageOf)).toEqual([42, 42, 7, undefined])

  // An address from before a switch to another member.
  const visitor = searchVisitor(services, services.commonUtils.encodeParams({ selectedUserId: 'ben', selectedUserName: 'Ben Marsh', dateOfBirth: born(12) }))
  expect(visitor.usual()).toMatchObject({ visit_for: { userData: { id: 'ada', display_text: 'Ada Fenwick' } }, patientAge: 42 })
  const searchFor = (id: string) => ({ search: 'Ortiz', visit_for: { userData: { id, display_text: 'Ben Marsh' } }, patientAge: 12 })
  expect(['ben', 'ada', 'someone_else'].map((id) => visitor.own(searchFor(id))?.patientAge)).toEqual([undefined, 12, 12])
})

test('in every edition a visit is booked for whom the search for care has named', () => {
  const { rootScope, services } = Orvia
  rootScope.SCHEDULING_FOR_OTHER = true
  const bookedFor = (named: object) => visitorOf(searchVisitor(services, services.commonUtils.encodeParams(named)).usual())
  for (const dateOfBirth of ['2015-01-05', '']) {
    const other = { selectedUserId: 'someone_else', selectedUserName: 'Someone Else', dateOfBirth }
    expect(bookedFor(other)).toEqual(other)
  }
})

test('guests say who a visit is for where care depends on age, not after each choice of filters', () => {
  const { services } = Orvia
  services.appStorage.set('user_info', { uuid: 'guest', first_name: 'Guest' })
  const asked = vi.spyOn(services.commonUtils, 'openVisitForModal').mockReturnValue({ result: new Promise(() => {}) } as never)
  const isAsked = (form: SearchForm) => {
    asked.mockClear()
    searchVisitor(services, undefined).ask(form, () => {}, () => {})
    return asked.mock.calls.length > 0
  }
  expect([{ isUrgentCare: true }, { specialityName: 'Cardiology' }].map(isAsked)).toEqual([true, true])
  expect([{ specialityName: [] }, { isEmergencyCare: true, specialityName: 'Emergency Care' }, { isUrgentCare: true, patientAge: 7 }].map(isAsked)).toEqual([false, false, false])
  expect(isAsked({ specialityName: ['Emergency Care'] })).toBe(false)
})
