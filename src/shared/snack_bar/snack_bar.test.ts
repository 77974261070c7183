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
  bar.unmount()
  vi.useRealTimers()
})

test('the Tab key leads to the button and on from where it came, as does a press on it, and the time waits for whoever is there', async () => {
  vi.useFakeTimers()
  document.body.innerHTML = '<input id="here"><div id="end"></div>'
  const bar = mount(SnackBar, { attachTo: '#end', global: { plugins: [behaviours] } })
  const here = document.querySelector<HTMLElement>('#here')!
  const tab = () => document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true }))
  const onTimeout = vi.fn()

  here.focus()
  showSnackBar('Removed.', { actionText: 'UNDO', onTimeout })
  await bar.vm.$nextTick()
  expect([tab(), document.activeElement]).toEqual([false, bar.get('button').element])
  vi.advanceTimersByTime(60_000)
  expect(onTimeout).not.toHaveBeenCalled()
  // The next Tab returns the focus to the field, and from there the browser moves it on.
  expect([tab(), document.activeElement]).toEqual([true, here])
  vi.advanceTimersByTime(60_000)
  expect(onTimeout).toHaveBeenCalledOnce()

  showSnackBar('Removed.', { actionText: 'UNDO' })
  await bar.vm.$nextTick()
  tab()
  await bar.get('button').trigger('click')
  expect(document.activeElement).toBe(here)
  bar.unmount()
  vi.useRealTimers()
})
