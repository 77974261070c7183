/*
 * Tests the error dialog's choice of buttons and the way the legal documents dialog hands back the
 * page's language. The real storage, dialog and shared services are imported, while the others are
 * replaced by nearly empty objects. The language test depends on the order in which dialogs are
 * dismissed and opened.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { provideFiles } from '@/core/screens'
import '@/core/storage/appStorage'
import '@/shared/commonUtils'
import '@/core/modal/modalService'
import { shownLanguage, useLanguage } from '@/core/texts/texts'
import { ErrorModalCtrl } from './ErrorModalCtrl'
import { TermsOfServiceModalCtrl } from './TermsOfServiceModalCtrl'

// Templates are empty, and the one controller provided is the one whose closing is tested.
provideFiles({
  template: () => async () => ({ default: {} }),
  controller: (name) => name === 'TermsOfServiceModalCtrl' ? async () => ({ TermsOfServiceModalCtrl }) : undefined,
})
const { services } = Orvia
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('loginFactory', {})
stand('printerService', {})
stand('mixPanelService', {})
stand('Divurodarez', { setDefaultHeaders() {} })

test.each([
  ['lost connection, signed out', false, { connectionError: true }, ['showRefresh']],
  ['lost connection, signed in', true, { connectionError: true }, []],
  ['a text', false, { errorText: 'No.' }, ['showOk', 'showSupport']],
  ['a text with refresh', true, { errorText: 'No.', errorTextWithRefresh: true }, ['showRefresh']],
  ['an old password link', false, { passwordResetError: true }, ['showSupport']],
])('error dialog for %s', (_, signedIn, error, offered) => {
  // An empty token stands for a member who is signed out.
  services.appStorage.set('auth_token', signedIn ? 't' : '')
  const vm = ErrorModalCtrl(services, error as never)
  // The filter keeps the order of this list, so the expected names have to follow it too.
  expect((['showRefresh', 'showOk', 'showSupport'] as const).filter((name) => vm[name])).toEqual(offered)
})

test.each(['en', 'es-term'])('legal documents give the language back when they close, not when they only open anew: %s', async (below) => {
  await useLanguage(below)
  services.commonUtils.showTermsAndConditions()
  await flushPromises()

  // This imitates a language link. No `await` stands between dismissing and reopening, so the
  // first dialog's close handler runs only afterwards and must leave "en-term" alone.
  await useLanguage('en-term')
  services.modalService.dismissAll()
  services.commonUtils.showTermsAndConditions(true, false)
  await flushPromises()
  expect(shownLanguage()).toBe('en-term')

  services.modalService.dismissTop()
  // Switching back is asynchronous, so the test waits for it.
  await vi.waitFor(() => expect(shownLanguage()).toBe(below))
})
