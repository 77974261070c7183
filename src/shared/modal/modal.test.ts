import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import type { PlainOptions } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { provideFiles } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import '@/core/storage/appStorage'
import '../commonUtils/later'
import '@/core/modal/modalService'
import ModalHost from './modal_host.vue'

const LOST = 'views/modals/lost'
const Template = defineComponent({ props: ['vm'], render() { return this.vm.text && h('h2', this.vm.text) } })
provideFiles({
  template: (path) => async () => path === LOST ? Promise.reject(new Error('offline')) : { default: Template },
  controller: () => undefined,
})

const { modalService, commonUtils } = Orvia.services
const waiting = vi.fn()
Orvia.listen('waitForAnotherModal', waiting)
const isLocked = () => document.documentElement.classList.contains('modal-open')
const veils = () => [...document.querySelectorAll('.modal')]

const plain = (templateUrl: string, options = {}) => ({ templateUrl, ...options }) as PlainOptions
async function open(text: string, options = {}) {
  const modal = modalService.open<unknown>(plain(text, { resolve: { text }, ...options }))
  await flushPromises()
  return modal
}
function drag(from: Element, to: Element) {
  from.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
  to.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }))
  const target = from === to ? from : from.closest('.modal')!
  target.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  return flushPromises()
}

enableAutoUnmount(afterEach)
beforeEach(() => {
  document.body.innerHTML = '<div id="app"><button id="opener"></button></div>'
  mount(ModalHost, { attachTo: '#app', global: { mocks: { $t: (text: string) => text } } })
  waiting.mockClear()
})
afterEach(async () => {
  modalService.dismissAll()
  await flushPromises()
})

test('the page is locked until the last dialog has closed, and what opened a dialog gets the focus back', async () => {
  document.getElementById('opener')!.focus()
  const lower = await open('lower')
  const upper = await open('upper')
  expect(document.activeElement?.textContent).toBe('upper')

  upper.close()
  await flushPromises()
  expect([isLocked(), waiting.mock.lastCall]).toEqual([true, [true]])
  expect(document.activeElement?.textContent).toBe('lower')

  lower.close()
  await flushPromises()
  expect([isLocked(), waiting.mock.lastCall]).toEqual([false, [false]])
  expect(document.activeElement?.id).toBe('opener')
})

test('a dialog that stays gets the focus when all above it close at once', async () => {
  await open('stays', { controller: () => ({ text: 'stays', nonDismissable: true }) })
  await open('middle')
  await open('upper')
  modalService.dismissAll()
  await flushPromises()
  expect(document.activeElement?.textContent).toBe('stays')
  modalService.stack[0]!.instance.close()
})

test('only a press that starts and ends beside a dialog closes it, and only as its own options say', async () => {
  await open('lower')
  const upper = await open('upper', { backdrop: 'static' })
  const [, veil] = veils()
  await drag(veils()[0]!.querySelector('h2')!, veil!)
  await drag(veil!, veil!)
  expect(modalService.stack).toHaveLength(2)

  upper.close()
  await flushPromises()
  const [lower] = veils()
  await drag(lower!.querySelector('h2')!, lower!)
  await drag(lower!, lower!.querySelector('h2')!)
  expect(modalService.stack).toHaveLength(1)
  await drag(lower!, lower!)
  expect(modalService.stack).toHaveLength(0)
})

test('a heading that comes late names its dialog all the same', async () => {
  const vm = reactive({ text: '' })
  await open('reasons', { controller: () => vm })
  vm.text = 'Why?'
  await flushPromises()
  const dialog = document.querySelector('[role=dialog]')!
  expect(document.getElementById(dialog.getAttribute('aria-labelledby')!)?.textContent).toBe('Why?')
})

test('a dialog that must stay is closed by its own controller alone', async () => {
  const modal = await open('merge', { controller: () => ({ nonDismissable: true }) })
  modalService.dismissTop()
  modalService.dismissAll()
  expect(modalService.stack).toHaveLength(1)
  modal.close('done')
  await expect(modal.result).resolves.toBe('done')
})

test.each([
  ['Escape', () => document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))],
  ['the phone\'s Back', () => modalService.leaveTop()],
])('%s asks before something typed is lost, and waits while it is on its way', async (_, leave) => {
  let arrive!: () => void
  await open('form', {
    controller: (_: object, { modalInstance }: { modalInstance: object }) => {
      askToLeave(() => true, modalInstance)
      void sending(() => '').send(() => new Promise<void>((done) => { arrive = done }))
      return { text: 'form' }
    }, resolve: undefined,
  })
  const dialogsAfterLeaving = async () => {
    void leave()
    await flushPromises()
    return modalService.stack.length
  }
  expect(await dialogsAfterLeaving()).toBe(1)
  arrive()
  await flushPromises()
  expect(await dialogsAfterLeaving()).toBe(2)
})

test('a dialog whose files do not arrive ends, and the member is told', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { result } = await open(LOST)
  await expect(result).rejects.toThrow('offline')
  expect(modalService.stack[0]?.options.templateUrl).toBe(OV_CONSTANTS.templateUrls.errorModalTemplate)
})

test('its address keys go once it shows, others stay', async () => {
  location.hash = '#/dashboard/?a=1&b=2'
  await open('agreement', { triggerParams: ['b', 'c'] })
  expect(location.hash).toBe('#/dashboard/?a=1')
})

test('deferred dialogs follow one another in their order, but no member to the next', async () => {
  vi.useFakeTimers()
  const first = modalService.open(plain('first'))
  const shown = () => modalService.stack.map(({ options }) => options.templateUrl)
  void commonUtils.asyncModal(plain('second'))
  vi.advanceTimersByTime(400)
  for (const later of ['third', 'fourth']) void commonUtils.asyncModal(plain(later))

  vi.advanceTimersByTime(2_000)
  expect(shown()).toEqual(['first'])
  first.dismiss()
  vi.advanceTimersByTime(500)
  expect(shown()).toEqual(['second'])

  Orvia.services.appStorage.set('auth_token', 'of the next')
  modalService.dismissAll()
  void commonUtils.asyncModal(plain('of the next'))
  vi.advanceTimersByTime(500)
  expect(shown()).toEqual(['of the next'])
  vi.useRealTimers()
})
