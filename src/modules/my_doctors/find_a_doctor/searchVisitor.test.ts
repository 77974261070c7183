import { afterEach, expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { searchVisitor } from './searchVisitor'

const { APP_PORTAL } = window.THEME_CONSTANTS
afterEach(() => { window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL })

test('care is found for the age of whom it is for', () => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  const { rootScope, services } = Orvia
  rootScope.SCHEDULING_FOR_OTHER = true
  const born = (years: number) => `${new Date().getFullYear() - years}-01-01`
  services.appStorage.set('user_info', { uuid: 'ada', first_name: 'Ada', last_name: 'Fenwick', date_of_birth: born(42) })
  const ageOf = (named?: object) => searchVisitor(services, named && services.commonUtils.encodeParams(named)).usual().patientAge
  expect([undefined, { selectedUserId: 'ada', dateOfBirth: '' }, { selectedUserId: 'someone_else', dateOfBirth: born(7) }].map(ageOf)).toEqual([42, 42, 7])
})
