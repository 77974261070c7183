import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { behaviours } from '../behaviours'
import type { ResetItem } from './resetItem'
import SwipeAction from './swipe_action.vue'

const capture = HTMLElement.prototype.setPointerCapture = vi.fn()

function swipe(path: number[], props = {}, last = 'pointerup', actions = {}, pointerType = 'touch') {
  const calls: string[] = []
  const tell = (name: string) => (id: unknown) => { calls.push(`${name} ${id}`) }
  const row = mount(SwipeAction, {
    props: {
      swipeItem: 7, onSuccessLeft: tell('left'), onSuccessRight: tell('right'), onSwipe: tell('swipe'), ...props,
    },
    slots: { default: 'Row', ...actions }, attachTo: document.body,
    global: { plugins: [behaviours] },
  })
  const point = (type: string, clientX: number, pointerId = 1) =>
    row.element.dispatchEvent(new PointerEvent(type, { clientX, isPrimary: pointerId === 1, pointerId, pointerType }))
  point('pointerdown', 0)
  for (const x of path) point('pointermove', x)
  point(last, path.at(-1)!)
  return { row, calls, point, shift: () => row.find<HTMLElement>('.swipable-item').element.style.transform }
}

test.each([
  ['far enough to the left', [-20, -200], {}, ['swipe 7', 'left 7']],
  ['far enough to the right', [20, 200], {}, ['swipe 7', 'right 7']],
  ['not far enough', [-20, -100], {}, []],
  ['begun to the left, ended far right', [-20, 200], {}, []],
  ['noticed too late', [-60, -200], {}, []],
  ['in a direction without an action', [20, 200], { onSuccessRight: undefined }, []],
  ['on a row that only tells', [-20, -200], { removeIf: false }, ['swipe 7']],
  ['on a row that is fixed', [-20, -200], { disableSwipe: true }, []],
])('a swipe %s', (_, path, props, expected) => {
  expect(swipe(path, props).calls).toEqual(expected)
})

test('a swipe that the browser takes over does nothing', () => {
  expect(swipe([-20, -200], {}, 'pointercancel').calls).toEqual([])
})

test('a press that was let go outside the row begins no swipe', () => {
  const { calls, point } = swipe([0], {}, 'pointerleave')
  for (const x of [-20, -200]) point('pointermove', x)
  point('pointerup', -200)
  expect(calls).toEqual([])
})

test.each([
  ['behind the row', 'position: absolute', 'mouse', true], ['beside the row', 'position: static', 'mouse', false],
  ['beside the row', 'position: static', 'touch', true], ['nowhere', 'display: none', 'touch', false],
])('where the button lies %s (%s), the %s swipes: %s', (_, style, pointerType, swipes) => {
  const sheet = document.head.appendChild(document.createElement('style'))
  sheet.textContent = `.swipe > button { ${style}; }`
  expect(swipe([-20, -200], {}, 'pointerup', { left: 'Remove' }, pointerType).calls).toEqual(swipes ? ['swipe 7', 'left 7'] : [])
  sheet.remove()
})

test('a press that drifts where the row can\'t go is still one', () => {
  capture.mockClear()
  swipe([20], { onSuccessRight: undefined })
  expect(capture).not.toHaveBeenCalled()
  swipe([-20], { onSuccessRight: undefined })
  expect(capture).toHaveBeenCalled()
})

test('another finger that is lifted from the row neither completes nor ends the swipe', () => {
  const { calls, point } = swipe([-20], {}, 'pointermove')
  point('pointermove', -200)
  point('pointerup', 0, 2)
  point('pointerleave', 0, 2)
  expect(calls).toEqual([])
  point('pointerup', -200)
  expect(calls).toEqual(['swipe 7', 'left 7'])
})

test('a row that slid out acts once, and comes back when the screen keeps it', async () => {
  const resetItem: ResetItem = {}
  const { calls, row, shift } = swipe([-20, -200], { resetItem, resetValue: 80 }, 'pointerup', { left: 'Remove' })
  await nextTick()
  expect(shift()).toBe('translateX(-80%)')
  await row.get('button').trigger('click')
  expect(calls).toEqual(['swipe 7', 'left 7'])
  resetItem.reset!()
  await nextTick()
  expect(shift()).toBe('')
})

test.each(['pointerup', 'pointermove'])('the screen hears that a swipe is over a little later, even when the row has gone after a %s', (last) => {
  vi.useFakeTimers()
  const onIsSwipping = vi.fn()
  swipe([-20, -200], { onIsSwipping }, last).row.unmount()
  expect(onIsSwipping.mock.calls).toEqual([[true]])
  vi.advanceTimersByTime(500)
  expect(onIsSwipping).toHaveBeenLastCalledWith(false)
  vi.useRealTimers()
})
