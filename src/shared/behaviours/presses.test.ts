/*
 * Sends clicks through the page-wide listeners and the tracking directive and checks which ones
 * count. The listeners of `refuseWhileBusy` and `refuseSecondTap` sit on the window and are not
 * removed, so they also hear the clicks of later tests.
 */
import { createApp, h, withDirectives } from 'vue'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { mixpanelEvent } from './mixpanelEvent'
import { noteTurnedPage, refuseSecondTap } from './refuseSecondTap'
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
  // The clicks start at the inner `span`, so the busy button has to be found among its ancestors.
  for (let press = 0; press < 3; press++) button.querySelector('span')!.click()
  expect(begin).toHaveBeenCalledOnce()
})

test.each(['label', 'input'])('a press on the %s of a field is reported once', (pressed) => {
  const trackEvent = vi.fn()
  Orvia.service('mixPanelService', () => ({ trackEvent }) as never)
  const host = document.body.appendChild(document.createElement('div'))
  const field = () => h('div', [h('label', { for: 'password' }, 'Password'), h('input', { id: 'password' })])
  const app = createApp(() => withDirectives(field(), [[mixpanelEvent, { name: 'Clicked Password' }]]))
  app.mount(host)
  // A click on the label causes a second one on its field. Both bubble to the `div`, and the
  // directive skips the label's.
  host.querySelector<HTMLElement>(pressed)!.click()
  expect(trackEvent).toHaveBeenCalledOnce()
  app.unmount()
  host.remove()
})

refuseSecondTap()
let clock = 0
// The first tap is at x 100, and a second one counts as such within 500 ms and 30 pixels. So 110
// is near, 160 is too far away and 600 ms is too late.
test.each([
  ['another button in its place', 'no', { x: 110, after: 300 }, []],
  ['the same button', 'yes', { x: 110, after: 300 }, ['yes']],
  ['the same button with another meaning', 'yes', { x: 110, after: 300, says: 'Undo' }, []],
  ['the same button on the next page', 'yes', { x: 110, after: 300, turns: true }, []],
  ['the field of a label', 'field', { x: 110, after: 300, first: 'label' }, ['field']],
  ['a button beside it', 'no', { x: 160, after: 300 }, ['no']],
  ['another button a moment later', 'no', { x: 110, after: 600 }, ['no']],
  ['another button by the keyboard', 'no', { x: 110, after: 300, detail: 0 }, ['no']],
])('the second tap on %s', (_, id, { x, after, says, turns, detail = 1, first = 'yes' }: { x: number, after: number, says?: string, turns?: boolean, detail?: number, first?: string }, pressed) => {
  document.body.innerHTML = '<button id="yes">Yes</button><button id="no">No</button><label id="label"><input type="checkbox" id="field"></label>'
  const heard: string[] = []
  const tap = (target: string, clientX: number, timeStamp: number, clicks = 1) => {
    const event = new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY: 100, detail: clicks })
    // An event's `timeStamp` is read-only, so an own property covers it.
    Object.defineProperty(event, 'timeStamp', { value: timeStamp })
    document.getElementById(target)!.dispatchEvent(event)
  }
  // Rows start 10 seconds apart, so a tap from the row before is too old to matter.
  const start = clock += 10_000
  tap(first, 100, start)
  if (says) document.getElementById(id)!.textContent = says
  // This clears the remembered words, so even the same button no longer matches.
  if (turns) noteTurnedPage()
  // Added after the first tap, so that only the second can be heard.
  document.getElementById(id)!.addEventListener('click', () => heard.push(id))
  tap(id, x, start + after, detail)
  expect(heard).toEqual(pressed)
})
