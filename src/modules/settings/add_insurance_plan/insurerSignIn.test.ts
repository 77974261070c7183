/*
 * Checks what `insurerSignIn` makes of the addresses a sign-in leads to. For the phone, `signIn`
 * plays a whole run with a fake in-app browser and reports the parameters given to the router, the
 * failure shown and whether an address closed the browser. The last test does without the phone
 * and controls when the hub's address arrives. The spies are shared by the whole file, so their
 * calls are cleared before they are counted.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { EffectScope } from 'vue'
import '@/services'
import { leaveForSite } from '@/core/native/leaveForSite'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '../insurance/insurancePayorsService'
import type { PayorOption } from '../insurance/payorService'
import '@/shared/commonUtils/later'
import { insurerSignIn } from './insurerSignIn'

// Vitest hoists this above the imports, so the `leaveForSite` imported here is already the mock
// and no test navigates away.
vi.mock('@/core/native/leaveForSite', () => ({ leaveForSite: vi.fn(async () => {}) }))
const { services } = Orvia
const STATE = JSON.stringify({ payor_slug: 'linden', nonce: 'n-1' })
/**
 * The state is JSON, so it must be encoded to fit into the query. `searchParams.get` undoes this
 * once and gives `STATE` back.
 */
const linden: PayorOption = { id: 75, name: 'Linden', oauth_url: `https://linden.test/sign-in?state=${encodeURIComponent(STATE)}` }
const quenby: PayorOption = { id: 74, name: 'Quenby', payor_slug: 'quenby', oauth_url: 'https://quenby.test/' }
const southline: PayorOption = { id: 76, name: 'Southline', connection_hub_id: 'southline', connection_hub_enabled: true }
/**
 * Answers at once. Both the phone and the browser setup spread it in, and the latter then
 * overrides `tokenServices`, which has to come after the spread.
 */
const hub = {
  resourcesService: { getUserJWTToken: async () => ({}) },
  tokenServices: { generateOAuthUrl: async () => ({ url: 'https://hub.test/' }) },
}

const go = vi.spyOn(router.stateService, 'go').mockImplementation(() => undefined as never)
// Any modal counts as confirmed right away, so waiting for its result doesn't hold up a run.
vi.spyOn(services.modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)

/**
 * Kept outside `signIn` so that a `meanwhile` callback can stop the scope in the middle of a run.
 */
let page: EffectScope
/** Signs in on the phone; the insurer's page opens these addresses one after the other. */
async function signIn(payor: PayorOption, leadBack: (ownState: string) => string[], meanwhile = () => {}) {
  go.mockClear()
  services.appStorage.set('auth_token', 'token')
  let openedLast: string | undefined
  const inAppBrowserService = {
    openUntil(address: string, leadsBack: (url: string) => boolean, onReturn: (url: string) => void) {
      // Tries the addresses in order and stops at the first that `leadsBack` accepts. In the hub's
      // case the first one is passed over and the second, with `payor=76`, is taken.
      openedLast = leadBack(new URL(address).searchParams.get('state') ?? '').find(leadsBack)
      // Runs after the address was found but before it is handed over, as if something happened
      // behind the open window.
      meanwhile()
      if (openedLast) onReturn(openedLast)
    },
  }
  const { appStorage, commonUtils, insurancePayorsService, modalService } = services
  const phone = { appStorage, commonUtils, deviceService: { isMobileApp: true }, inAppBrowserService, insurancePayorsService, modalService, ...hub }
  const resetForm = vi.fn()
  // Stands in for the page's component: stopping the scope has the effect of leaving the page.
  page = effectScope()
  const { begin, leaving } = page.run(() => insurerSignIn(phone as never, resetForm))!
  void begin(payor)
  await flushPromises()
  // Only a hub's plan can also be entered by hand; for other insurers the form is reset.
  expect(resetForm).toHaveBeenCalledTimes(payor === southline ? 0 : 1)
  // The router's own `params` are left out of the comparison. If `go` wasn't called, this gives
  // `{}`, which the cases below expect when nothing goes on.
  const { params: _wayBack, ...goesOnWith } = go.mock.lastCall?.[1] ?? {}
  return { goesOnWith, error: leaving.failure, hasClosed: !!openedLast }
}
/**
 * Ends in a second `#`, since this insurer's token comes in a fragment behind the app's own route.
 */
const app = 'https://app.test/#/callback/quenby#'

// A state encoded twice is still encoded after one decoding; it is accepted and passed on in that
// form. For the token, the state passed on names the insurer and isn't the one that came back. A
// hub's `failed` status is passed on too, not shown as a failure in the form.
test.each([
  ['the code for this attempt', linden, (state: string) => [`https://app.test/?code=5&state=${encodeURIComponent(state)}`], { code: '5', state: STATE }],
  ['its state encoded once more', linden, (state: string) => [`https://app.test/?code=5&state=${encodeURIComponent(encodeURIComponent(state))}`], { code: '5', state: encodeURIComponent(STATE) }],
  ['a token for this attempt', quenby, (state: string) => [`${app}access_token=t&state=${state}`], { code: 't', state: '{"payor_slug":"quenby"}' }],
  [
    'what a hub says', southline, () => ['https://hub.test/#/', 'https://app.test/#/back/?payor=76&status_code=failed'],
    { domain: 'connection_hub_insurance', app_type: 'mobile', payor: '76', status_code: 'failed' },
  ],
])('the phone goes on with %s', async (_, payor, leadBack, params) => {
  expect(await signIn(payor, leadBack)).toEqual({ goesOnWith: params, error: undefined, hasClosed: true })
})

test.each([
  ['the session has ended', () => forgetMember('expiry')],
  ['a message has opened another page', () => page.stop()],
])('what the insurer answers counts although %s behind its window', async (_, meanwhile) => {
  const { goesOnWith } = await signIn(linden, (state) => [`https://app.test/?code=5&state=${encodeURIComponent(state)}`], meanwhile)
  expect(goesOnWith).toEqual({ code: '5', state: STATE })
  expect(go).toHaveBeenCalledOnce()
})

// Such addresses aren't taken as the way back, so there is neither a result nor an error. A token
// without any state is treated the same.
test.each([
  ['a code for another attempt', linden, () => ['https://app.test/?code=5&state=other']],
  ['a token for another attempt', quenby, () => [`${app}access_token=t&state=other`, `${app}access_token=t`]],
])('the browser stays open for %s', async (_, payor, leadBack) => {
  expect(await signIn(payor, leadBack)).toEqual({ goesOnWith: {}, error: undefined, hasClosed: false })
})

// In the second row the error decides: the same code and foreign state without it would leave the
// browser open.
test.each([
  ['a refusal', linden, () => ['https://app.test/?error=access_denied']],
  ['a failure that brings a code of its own', linden, () => ['https://app.test/?error=x&code=5&state=other']],
  ['the insurer\'s own error page', quenby, () => ['https://quenby.test/oauth/error']],
])('the form says so after %s', async (_, payor, leadBack) => {
  expect(await signIn(payor, leadBack)).toEqual({ goesOnWith: {}, error: 'Please check the data you have entered', hasClosed: true })
})

test.each([
  ['leads to the insurer from its own page', false, 1],
  ['leads nobody away who has gone elsewhere', true, 0],
])('an address that comes late %s', async (_, hasLeft, times) => {
  vi.mocked(leaveForSite).mockClear()
  const { insurancePayorsService, modalService } = services
  // Holds the resolver of the hub's promise, so the test decides when the address arrives. It is
  // set once `generateOAuthUrl` has been called, which is why the promises are flushed before
  // `answer` is used.
  let answer!: (value: object) => void
  const browser = {
    ...hub, insurancePayorsService, modalService, deviceService: {},
    tokenServices: { generateOAuthUrl: () => new Promise((resolve) => { answer = resolve }) },
  }
  const page = effectScope()
  const { begin } = page.run(() => insurerSignIn(browser as never, () => {}))!
  void begin(southline)
  await flushPromises()
  // Must come before `answer`, so that the address finds the page already left.
  if (hasLeft) page.stop()
  answer({ url: 'https://hub.test/' })
  await flushPromises()
  expect(leaveForSite).toHaveBeenCalledTimes(times)
})
