/*
 * Runs the toast host against fake timers: messages go in through the notification stream, time is
 * moved by hand, and the headings on screen are read back. Each test starts with a freshly mounted
 * host, which is unmounted afterwards. The tests cover the stagger and the limit of three, what
 * happens to waiting messages at a change of member, and where a press on a toast leads.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { forgetMember } from '@/core/storage/forgetWithMember'
import type { ToastMessage } from '@/core/toasts'
import { translate } from '@/core/texts/texts'
import '@/core/analytics/mixPanelService'
import '@/core/modal/modalService'
import { behaviours } from '../behaviours'
import '../commonUtils'
import ToastHost from './toast_host.vue'

const { TIME_FOR_CLOSING_TOAST, TOASTS_TYPES } = OV_CONSTANTS
/**
 * Raises all headings in the same tick, so the controller has to space them out. The success type
 * leaves a heading as it is given.
 */
const raise = (...headings: string[]) => {
  for (const heading of headings) Orvia.rootScope.notification.next({ type: TOASTS_TYPES.success, heading })
}

const open = () => mount(ToastHost, { global: { mocks: { $t: translate }, plugins: [behaviours] } })
let host: ReturnType<typeof open>
const shown = () => host.findAll('.toast b').map((heading) => heading.text())
/**
 * Moving the clock only changes the state; the tick afterwards lets Vue draw it before the test
 * reads the page.
 */
const later = async (ms: number) => {
  vi.advanceTimersByTime(ms)
  await nextTick()
}

// The fake clock has to be in place before mounting, so that no timer of the host runs on real
// time.
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(Orvia.services.mixPanelService, 'trackEvent').mockReturnValue(undefined)
  host = open()
})
afterEach(() => {
  host.unmount()
  vi.useRealTimers()
})

test('messages come one second apart, three at a time, and the rest as there is room', async () => {
  const waits = vi.fn()
  const stop = Orvia.listen('waitForAnotherModal', waits)
  raise('1', '2', '3', '4', '5')
  await later(0)
  expect(shown()).toEqual(['1'])
  // By now the timers of "4" and "5" have fired at 3 and 4 seconds, but found three toasts on
  // screen and did nothing.
  await later(4_000)
  expect(shown()).toEqual(['1', '2', '3'])
  await later(1_500)
  // "1" has closed, and its removal brought in "4". "2" came a second after "1", so it is still
  // there.
  expect(shown()).toEqual(['2', '3', '4'])
  // The broadcast goes out only when a toast is removed and none is left waiting; "5" still waits
  // here.
  expect(waits).not.toHaveBeenCalled()
  await later(3 * TIME_FOR_CLOSING_TOAST)
  expect(shown()).toEqual([])
  expect(waits).toHaveBeenLastCalledWith(false)
  stop()
})

test('a message that came up early, because another was closed, takes no second place', async () => {
  // With room for three, a place lost in each round would leave none for the last message.
  for (let round = 0; round < 4; round++) {
    raise('first', 'second')
    await later(0)
    // Closing "first" shows "second" at once. The timer set for "second" at one second then finds
    // it already shown.
    await host.get('.toast__close').trigger('click')
    expect(shown()).toEqual(['second'])
    await later(1_000)
    expect(shown()).toEqual(['second'])
    // Once "second" closes as well, the stagger starts again from zero, so "first" of the next
    // round shows without delay.
    await later(TIME_FOR_CLOSING_TOAST)
  }
  raise('still heard')
  await later(0)
  expect(shown()).toEqual(['still heard'])
})

test('what was raised before anything could show it waits', async () => {
  host.unmount()
  raise('early')
  host = open()
  await later(0)
  expect(shown()).toEqual(['early'])
})

test('the next member reads nothing of the last one, not even what still waited', async () => {
  raise('1', '2')
  await later(0)
  forgetMember('sign-out')
  // The timer of "2" still fires, but its toast is no longer in the list, so nothing is drawn.
  await later(1_000)
  expect(shown()).toEqual([])
  raise('for the next')
  // The stagger was reset too. With the two earlier messages still counted, this one would come
  // two seconds later.
  await later(0)
  expect(shown()).toEqual(['for the next'])
})

test('a badge opens again soon after another message was swiped away', async () => {
  // The pointer in this test is synthetic, so there is no active one to capture.
  HTMLElement.prototype.setPointerCapture = () => {}
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  raise('swiped away')
  Orvia.rootScope.notification.next({ type: TOASTS_TYPES.badge, title: 'Walker', id: 3 })
  // The badge is second in line, so it takes a full second until both toasts are on screen.
  await later(1_000)
  const { element } = host.get('.toast')
  for (const [type, clientX] of [['pointerdown', 0], ['pointermove', 20], ['pointermove', 200], ['pointerup', 200]] as const) {
    element.dispatchEvent(new PointerEvent(type, { clientX, isPrimary: true, pointerId: 1 }))
  }
  await nextTick()
  expect(shown()).toEqual(['You earned the Walker badge!'])
  // The swipe still counts as going on right after the pointer is lifted, so this press is
  // ignored; half a second later the same press works.
  await host.get('.toast__text').trigger('click')
  expect(go).not.toHaveBeenCalled()
  await later(500)
  await host.get('.toast__text').trigger('click')
  expect(go.mock.lastCall?.[0]).toBe('badge_details')
})

test('no dialog of the page that is left covers the one a message leads to; while the app stands still it leads nowhere', async () => {
  vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  const dismissAll = vi.spyOn(Orvia.services.modalService, 'dismissAll')
  Orvia.rootScope.notification.next({ type: TOASTS_TYPES.badge, title: 'Walker', id: 3 })
  await later(0)
  // The press is dropped before dialogs are dismissed, so both the page and its dialogs stay.
  Orvia.rootScope.isAppFreezeModalOpened = true
  await host.get('.toast__text').trigger('click')
  expect(dismissAll).not.toHaveBeenCalled()

  Orvia.rootScope.isAppFreezeModalOpened = false
  await host.get('.toast__text').trigger('click')
  expect(dismissAll).toHaveBeenCalledOnce()
})

const challenge: ToastMessage = { type: TOASTS_TYPES.challenge, name: 'Walk a mile', points: 50 }
// Points are named only if they aren't 0 and the member may see them. A first challenge has its
// own heading, which falls back to "Great job!" without points.
test.each([
  ['names the points', {}, true, /completed a challenge! ?50 pts - Walk a mile$/],
  ['with no points', { points: 0 }, true, /completed a challenge! ?Walk a mile$/],
  ['to members without points', {}, false, /completed a challenge! ?Walk a mile$/],
  ['the first', { firstChallenge: true }, true, /just earned 50 points!You completed the first/],
  ['the first, without points', { firstChallenge: true }, false, /^Great job!You completed the first/],
])('a finished challenge %s', async (_, more, points_permission, text) => {
  Orvia.rootScope.memberPermissions = { points_permission }
  Orvia.rootScope.notification.next({ ...challenge, ...more })
  await later(0)
  // Runs of whitespace are folded into one space, so the layout of the template doesn't affect the
  // match.
  expect(host.get('.toast__text').text().replace(/\s+/g, ' ')).toMatch(text)
})
