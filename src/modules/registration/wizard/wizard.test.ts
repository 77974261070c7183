/*
 * Checks the rules of the registration that need no mounted page: where "Back" leads and when it
 * is offered, the service area message, the limits for birth dates, and the page wanted before
 * sign-in. The places for "Back" are built by `at` from the real page lists of each flow, so a
 * changed order of pages shows up here.
 */
import { expect, test } from 'vitest'
import { registerStates } from '@/core/router'
import moment from '@/core/texts/moment'
import { encodeParams } from '@/core/wayBack'
import { birthDateProblem } from '../fields/birthDate'
import { serviceAreaMessage } from './applySettings'
import { pagesOf, placeOf } from './flows'
import type { Flow, PageName } from './flows'
import { wantedBefore } from './leaveForSignIn'
import type { Wizard } from './useWizard'
import { canGoBack, wayBack } from './wayBack'
import type { Place } from './wayBack'

/**
 * Takes a page by name or by index. `more` is spread last, so a row can override any default, even
 * the derived `hasAccount`.
 */
function at(flow: Flow, page: PageName | number, more: Partial<Place> = {}): Place {
  const { pages } = pagesOf(flow)
  const cursor = typeof page === 'number' ? page : placeOf(pages, page)
  // The account counts as made from the page just before the policies onwards, as `canGoBack`
  // refuses to return from there.
  const hasAccount = cursor >= placeOf(pages, 'privacy') - 1
  return {
    flow, pages, cursor, hasAccount, isInvited: false, ssnSkipped: false, privacyStep: 1, display_commitment_form: false,
    ...more,
  }
}

test.each([
  ['a typed access code leads to sign-in', at('accessCode', 'accessCode'), 'login'],
  ['an invitation to whoever sent it', at('accessCode', 'accessCode', { isInvited: true }), 'out'],
  ['the first page of another flow to whoever opened it', at('dataValidation', 0), 'out'],
  ['the code choice to the digits asked for before', at('dataValidation', 'verifyId'), 1],
  ['or past them', at('dataValidation', 'verifyId', { ssnSkipped: true }), 2],
  ['the policies part by part', at('dataValidation', 'privacy', { privacyStep: 3 }), 'part'],
  ['the form to its explanation', at('accessCode', 'auth-form', { display_commitment_form: true }), 1],
  ['the data choice past the form', at('accessCode', 'opt-out', { display_commitment_form: true }), 2],
] as [string, Place, ReturnType<typeof wayBack>][])('back: %s', (_, place, way) => {
  // Both answers are compared at once, because a direction from `wayBack` is of use only where
  // `canGoBack` allows the step.
  expect([canGoBack(place), wayBack(place)]).toEqual([true, way])
})

// Two of these rest on the defaults of `at`: `privacyStep` 1 has no earlier part to return to, and
// without `display_commitment_form` nothing past the policies leads back.
test.each([
  ['what made the account', at('dataValidation', 8)],
  ['before the policies', at('dataValidation', 'privacy')],
  ['before a data choice without a form', at('accessCode', 'opt-out')],
  ['the view of the identity service, which has its own way', at('identityAssist', 'verifyPhoneMC')],
])('nothing leads back to %s', (_, place) => {
  expect(canGoBack(place)).toBe(false)
})

test.each([
  [['AL'], 'Registrations are limited to the service areas of AL.'],
  [['AL', 'CA', 'NY'], 'Registrations are limited to the service areas of AL, CA and NY.'],
])('names the service areas %o', (codes, message) => {
  expect(serviceAreaMessage(codes)).toBe(message)
})

// Each row sits on or next to a limit: exactly 13 years is old enough, one day less isn't, and
// 12/30/1899 is one day before the earliest date.
test.each([
  ['13 years ago today', moment().startOf('day').subtract(13, 'years'), undefined],
  ['a day later', moment().startOf('day').subtract(13, 'years').add(1, 'day'), 'You must be at least 13 years old'],
  ['tomorrow', moment().add(1, 'day'), 'Oops! Birth date cannot be a future date.'],
  ['long ago', moment('1899-12-30'), 'Oops! Birth date cannot be before 12/31/1899.'],
])('somebody born %s', (_, date, problem) => {
  // Only the start of the message is compared, up to the length of the expected text. With
  // `undefined` expected, `slice` keeps the whole message, so any problem fails the row.
  expect(birthDateProblem(date, 13)?.slice(0, problem?.length)).toBe(problem)
})

test('whoever was on the way to a page before they chose to register gets there by signing in, too', () => {
  registerStates([{ name: 'login', url: '/login/?next&params' }])
  const left = { next: 'labs', params: 'iron' }
  // The first member came through sign-in, so the encoded way back holds the wanted page and is
  // returned as it was. The second has no way back, so `next` and `next_param` are used, the
  // latter renamed to `params`.
  const wanted = [{ params: encodeParams({ back: 'login', params: left }) }, { next: 'support', next_param: 'topic' }]
  expect(wanted.map((params) => wantedBefore({ params } as unknown as Wizard))).toEqual([left, { next: 'support', params: 'topic' }])
})
