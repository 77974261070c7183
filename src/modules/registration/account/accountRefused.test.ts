/*
 * Checks that `accountRefused` opens the page with the refused field in three flows, and returns a
 * general text when no page fits. Every case starts on the privacy page, so the cursor shows
 * whether the refusal moved the wizard.
 */
import { expect, test } from 'vitest'
import { ApiError } from '@/core/rest/client'
import '@/services'
import { pagesOf } from '../wizard/flows'
import type { Flow, PageName } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import { accountRefused } from './accountRefused'

const WRONG = ['Please check this.']

// The first case refuses both an e-mail and a city, and expects the account page to win.
test.each<[string, Flow, object, PageName | undefined]>([
  ['an e-mail', 'contactFirst', { user: { email: WRONG }, city: WRONG }, 'createAccount'],
  ['a sex', 'accessCode', { user: { gender: WRONG } }, 'addPersonalInfo'],
  ['a city', 'accessCode', { city: WRONG }, 'addPersonalInfo2'],
  ['a ZIP code', 'accessCode', { zipcode: WRONG }, 'addPersonalInfo2'],
  ['a ZIP code beside the name', 'dataValidation', { zipcode: WRONG }, 'addPersonalInfo'],
  ['a street on the only page', 'contactFirst', { address_line_1: WRONG }, 'addPersonalInfo'],
  ['nothing that was asked for', 'accessCode', { plan: WRONG, user: { nickname: WRONG } }, undefined],
])('%s that is refused leads back to its field (%s)', async (_, flow, data, page) => {
  const wizard = useWizard({})
  // The flag has to match the flow, because `pagesFor` reads it to place the ZIP code.
  Object.assign(wizard, { flow, pages: pagesOf(flow).pages, noAccessCodeRegistrationFlow: flow === 'dataValidation' })
  const start = wizard.pages.findIndex(({ name }) => name === 'privacy')
  wizard.cursor = start
  const general = accountRefused(wizard, new ApiError(400, { status: 400, data, config: { url: '', method: 'POST', params: {} } }), false)
  await Promise.resolve()
  expect(wizard.pages[wizard.cursor]!.name).toBe(page ?? 'privacy')
  expect(!!general).toBe(!page)
})
