/*
 * Tests the dialogs through `commonUtils` and the real modal service, whose `stack` shows what is
 * open. Screens are replaced by empty ones, so the tests press buttons by calling the functions in
 * the content of the topmost dialog. Services such as analytics and network are replaced by small
 * fakes. The dialogs share one stack and one root scope, so each test ends with all dialogs
 * dismissed.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { provideFiles } from '@/core/screens'
import '@/core/modal/modalService'
import '@/core/storage/appStorage'
import type { InfoModalContent } from './general/genericInfoModal'
import '../later'

// Every template resolves to an empty component and no controller is found, so a dialog's `vm` can
// be checked without its real screen.
provideFiles({ template: () => async () => ({ default: {} }), controller: () => undefined })
const { rootScope, services: { commonUtils, modalService } } = Orvia
const trackEvent = vi.fn()
Orvia.service('mixPanelService', () => ({ trackEvent }) as never)

/**
 * Opening involves promises, so they are flushed before the topmost dialog is read. The type
 * parameter is only a cast, and an empty stack throws here.
 */
async function top<Content>() {
  await flushPromises()
  return modalService.stack.at(-1)!.vm as Content
}
afterEach(() => modalService.dismissAll())

// Statuses 503 and 0 count as expected and open nothing. An undefined status skips that check, so
// the dialog opens as it does for 500.
test.each([
  [503, 0], [0, 0], [500, 1], [undefined, 1],
])('a failure with status %s opens %i error dialogs', (status, count) => {
  commonUtils.openErrorModal(false, true, false, undefined, false, status)
  expect(modalService.stack).toHaveLength(count)
})

test('the no-connection dialog has not ended before the connection is back', async () => {
  Orvia.service('deviceService', () => ({ isMobileApp: true }) as never)
  // The same object is handed out throughout, so setting `online` later changes what the dialog
  // sees.
  const networkService = { online: false }
  Orvia.service('networkService', () => networkService as never)
  const { result } = commonUtils.openNoConnectionModal()
  const tryAgain = async () => {
    (await top<InfoModalContent>()).buttons![0]!.onClick!()
    await flushPromises()
    // One dialog after a failed attempt means that it was reopened, not stacked on the old one.
    return [modalService.stack.length, rootScope.isNoConnectionModalOpen]
  }

  expect(await tryAgain()).toEqual([1, true])
  expect(await tryAgain()).toEqual([1, true])
  networkService.online = true
  expect(await tryAgain()).toEqual([0, false])
  // Would hang until the timeout if `result` stayed pending after the connection is back.
  await result
})

test('a button of the information dialog closes it unless it must stay, then the callbacks hear of it', async () => {
  const heard: string[] = []
  commonUtils.genericInfoModal({
    heading: 'Invite',
    buttons: [{ text: 'Copy', shouldNotCloseModal: true, mixPanelEvent: 'Copied' }, { text: 'Done' }],
    closeCallback: () => heard.push('closed'),
    dismissCallback: () => heard.push('dismissed'),
    finallyCallback: () => heard.push('ended'),
  })
  const { actionButton } = await top<InfoModalContent>()
  // Index 0 is "Copy", which must stay open: its event is tracked, but no callback has run yet.
  actionButton!(0)
  await flushPromises()
  expect([modalService.stack.length, heard, trackEvent.mock.lastCall?.[0]]).toEqual([1, [], 'Copied'])
  actionButton!(1)
  await flushPromises()
  expect(heard).toEqual(['closed', 'ended'])
})

test('whoever dismisses a dialog is led on, but not when it goes with their session', async () => {
  const leadOn = vi.fn()
  const dismissAfter = async (change: () => void) => {
    commonUtils.openFacilityCreateSuccessModal('Elm Clinic', 'facility', leadOn)
    change()
    modalService.dismissAll()
    await flushPromises()
    return leadOn.mock.calls.length
  }
  expect(await dismissAfter(() => {})).toBe(1)
  // The token changes between opening and dismissal, so `leadOn` isn't called again and the count
  // stays at 1.
  expect(await dismissAfter(() => Orvia.services.appStorage.set('auth_token', 'of the next'))).toBe(1)
})

test('toast events wait for dialogs and keep their order, the newest payload of each counting', async () => {
  const shown: unknown[] = []
  const events = ['languageChanged', 'showHideMenu'] as const
  const stops = events.map((name) => Orvia.listen(name, (payload: unknown) => { shown.push(payload) }))
  // An open dialog makes the toast events wait.
  const { dismiss } = modalService.open({ templateUrl: 'views/modals/retry_modal' })
  commonUtils.handleToasterModals('languageChanged', 'first')
  commonUtils.handleToasterModals('showHideMenu', 'second')
  // Replaces the payload "first" but keeps the place in the queue, so "newest" is still shown
  // before "second".
  commonUtils.handleToasterModals('languageChanged', 'newest')
  expect(shown).toEqual([])

  dismiss()
  // Dismissing the dialog releases one event only; the other waits for the next broadcast.
  expect([shown, rootScope.toasterAlreadyOpen]).toEqual([['newest'], true])
  commonUtils.broadcastWaitingToasterEvents()
  commonUtils.broadcastWaitingToasterEvents()
  expect([shown, rootScope.toasterAlreadyOpen]).toEqual([['newest', 'second'], false])
  for (const stop of stops) stop()
})

test('unsaved changes: leaving clears them and fulfils the question, staying rejects it', async () => {
  const resetAllData = vi.fn()
  Orvia.service('checkUnsavedForms', () => ({ resetAllData }) as never)
  const answer = async (index: number) => {
    const { result } = commonUtils.openNavigationModal()
    const { buttons } = await top<InfoModalContent>()
    buttons![index]!.onClick!()
    return result.then(() => 'left', () => 'stayed')
  }
  // Staying comes first, so that the count of 0 proves that only leaving resets the data.
  expect([await answer(1), resetAllData.mock.calls.length]).toEqual(['stayed', 0])
  expect([await answer(0), resetAllData.mock.calls.length]).toEqual(['left', 1])
})
