import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { askToLeave, mayLeave } from './askToLeave'
import { Orvia } from './orvia'
import { sending } from './sending/sending'

test('a page asks before what was typed is lost, but not while it is on its way', async () => {
  const ask = vi.spyOn(Orvia.services.commonUtils, 'openNavigationModal')
    .mockImplementation(() => ({ result: Promise.reject(new Error()) }) as never)
  let arrive!: () => void
  effectScope().run(() => {
    askToLeave(() => true)
    void sending(() => '').send(() => new Promise<void>((done) => { arrive = done }))
  })
  expect(mayLeave()).toBe(true)
  arrive()
  await flushPromises()
  expect(await mayLeave()).toBe(false)
  expect(ask).toHaveBeenCalledOnce()
})
