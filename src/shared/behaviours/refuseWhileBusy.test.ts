/*
 * Checks that a button marked busy by its first press ignores the next two, which are stopped
 * before they reach its own listener.
 */
import { expect, test, vi } from 'vitest'
import { refuseWhileBusy } from './refuseWhileBusy'

test('a button does nothing more while its work goes on', () => {
  refuseWhileBusy()
  const begin = vi.fn()
  document.body.innerHTML = '<button><span>Cancel appointment</span></button>'
  const button = document.querySelector('button')!
  button.addEventListener('click', () => {
    begin()
    button.setAttribute('aria-busy', 'true')
  })
  for (let press = 0; press < 3; press++) button.querySelector('span')!.click()
  expect(begin).toHaveBeenCalledOnce()
})
