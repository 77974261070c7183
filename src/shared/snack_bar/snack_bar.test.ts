import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { behaviours } from '../behaviours'
import { showSnackBar } from './showSnackBar'
import SnackBar from './snack_bar.vue'

test('a step counts when its time is over or the next one comes, unless it is taken back', async () => {
  vi.useFakeTimers()
  const bar = mount(SnackBar, { global: { plugins: [behaviours] } })
  const heard: string[] = []
  const remove = (name: string) => showSnackBar(`${name} removed.`, {
    actionText: 'UNDO', onUndo: () => heard.push(`${name} is back`), onTimeout: () => heard.push(`${name} is gone`),
  })

  remove('A')
  remove('B')
  expect(heard).toEqual(['A is gone'])
  vi.runAllTimers()
  remove('C')
  await bar.vm.$nextTick()
  await bar.get('button').trigger('click')
  vi.runAllTimers()
  expect(heard).toEqual(['A is gone', 'B is gone', 'C is back'])
  vi.useRealTimers()
})
