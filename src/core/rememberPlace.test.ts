/*
 * Walks through home, list, row and back with the real router, to check when `rememberPlace`
 * returns what it kept. An effect scope plays the part of the list's component: it is started
 * after the list opens and stopped after it is left.
 */
import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { leadBack, openPage } from './openPage'
import { Orvia } from './orvia'
import { rememberPlace } from './rememberPlace'
import { registerStates, router } from './router'
import '@/services'

test('a list shows as it was to whoever comes back from one of its rows, and to nobody who opens it from the page before', async () => {
  registerStates([
    { name: 'home', url: '/?params' }, { name: 'providers', url: '/providers/?params&search' }, { name: 'provider', url: '/provider/?params' },
  ])
  // `rememberPlace` compares this origin with the page for which the list was left.
  router.transitionService.onSuccess({}, (change) => { Orvia.rootScope.latestStateParams = { fromState: change.from() } as never })
  const open = openPage as (page: string, params?: object) => Promise<unknown>
  let list = effectScope()
  /** Opens the list and returns what it remembers. */
  const enter = () => {
    list = effectScope()
    return list.run(() => rememberPlace('providers', () => 'map'))
  }
  const leave = async (going: unknown) => {
    // Stop the scope only after the navigation: stopping removes the listener that stores the
    // place.
    await going
    list.stop()
  }

  await router.stateService.go('home')
  await open('providers', { search: 'eyes' })
  expect(enter()).toBeUndefined()
  await leave(open('provider'))
  await leadBack('home' as never)
  expect(enter()).toBe('map')
  // Home's way back doesn't name the list, so this departure stores nothing.
  await leave(leadBack('home' as never))
  await open('providers', { search: 'teeth' })
  expect(enter()).toBeUndefined()
})
