/*
 * Checks when `mayLeave` asks and when it lets the member go. The faked dialog always rejects,
 * which means the member stays, and an effect scope stands for the page that owns the entries.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { askAtClosing, askToLeave, isAtStake, mayLeave } from './askToLeave'
import { Orvia } from './orvia'
import { router } from './router'
import { sending } from './sending/sending'

test('a page asks before what was typed is lost, but neither while it is on its way nor once the next page is', async () => {
  const ask = vi.spyOn(Orvia.services.commonUtils, 'openNavigationModal')
    .mockImplementation(() => ({ result: Promise.reject(new Error()) }) as never)
  let arrive!: () => void
  const page = effectScope()
  page.run(() => {
    askToLeave(() => true)
    void sending(() => '').send(() => new Promise<void>((done) => { arrive = done }))
  })
  // Compared without `await`: nothing is asked while the page's own request is under way.
  expect(mayLeave()).toBe(true)
  arrive()
  await flushPromises()
  expect(await mayLeave()).toBe(false)
  router.globals.transition = { to: () => ({ name: 'next' }) } as never
  expect(mayLeave()).toBe(true)
  expect(ask).toHaveBeenCalledOnce()
  // Entries live in a module-wide set; stopping the scope removes this one before the next test.
  page.stop()
})

test('what waits in the tab is lost with the session, and not by a look elsewhere', async () => {
  router.globals.transition = undefined as never
  vi.spyOn(Orvia.services.commonUtils, 'openNavigationModal').mockImplementation(() => ({ result: Promise.reject(new Error()) }) as never)
  const page = effectScope()
  page.run(() => askAtClosing(() => true))
  // A draft counts only when leaving for good, but always for `isAtStake`.
  expect([mayLeave(), await mayLeave(undefined, true), isAtStake()]).toEqual([true, false, true])
  page.stop()
  expect([mayLeave(undefined, true), isAtStake()]).toEqual([true, false])
})
