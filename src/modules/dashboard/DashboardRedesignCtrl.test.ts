/*
 * Checks which dialogs open on arrival at the dashboard, and in which order. Stubbed services
 * write the name of each dialog to `shown`, which the tests compare with the expected list. A test
 * first adjusts `settings`, `details` or the permissions, then calls `arrive`, and lets
 * `answerAll` close one dialog after another until no more come. The shared state is reset before
 * each test.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import type { ModalOptions } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import type { MemberSettings } from '@/core/settings/records'
import type { DialogChain } from '@/shared/menu/arriveOnDashboard'
import type { DashboardApiDetails } from '@/shared/menu/menuSources'
import { DashboardRedesignCtrl } from './DashboardRedesignCtrl'

const { APP_PORTAL } = window.THEME_CONSTANTS
const shown: string[] = []
let settings: () => Promise<MemberSettings>
let details: () => Promise<DashboardApiDetails>
/**
 * Closes the dialog that `asyncModal` opened last. It starts as a no-op, so `answerAll` can call
 * it when nothing is open.
 */
let answer = () => {}

/**
 * The result stays pending until `answer` is called, which holds the controller at that dialog. A
 * dismissal is recorded too, so a dialog that opened too late would show up in the list.
 */
const asyncModal = ({ controller }: ModalOptions) => {
  shown.push(String(controller))
  const result = new Promise<void>((resolve) => { answer = resolve })
  return Promise.resolve({ result, dismiss: () => shown.push('dismissed') })
}
const offers = (name: string) => () => Promise.resolve(void shown.push(name))
/**
 * `settings` and `details` are called through arrow functions, as they have no value yet here and
 * tests replace them later.
 */
const neighbours = {
  appStorage: { get: (_: string, fallback: unknown) => fallback },
  commonUtils: { getCurrentTheme: () => OV_CONSTANTS.THEME_NAME.BROOKHALE, asyncModal, openDashboardMRCModals: offers('connections') },
  dashboardService: { getDashboardDetails: () => details(), clearDashboardCache: () => {} },
  dynamicSettingsService: { memberDynamicSettings: () => settings(), clearMemberDynamicSettingsCache: () => {} },
  iOSHealthService: { updateAppleHealthData: () => Promise.resolve() },
  kinfoldService: { getKinfoldTerm: () => Promise.resolve('Circle') },
  npsUtils: { npsAndAppRatingOnDashboard: () => Promise.resolve() },
  onboardingFactory: { openDemoModal: offers('video') },
}
for (const [name, service] of Object.entries(neighbours)) Orvia.service(name as 'commonUtils', () => service as never)

/**
 * `onLoadComplete` returns nothing to wait for, so tests have to flush promises afterwards.
 * Stopping the returned scope stands for leaving the page.
 */
function arrive(params = {}, isFirstVisit = false) {
  const { vm, scope } = runController(DashboardRedesignCtrl, { params })
  ;(vm as DialogChain).onLoadComplete!(isFirstVisit)
  return scope
}
async function answerAll() {
  // Starting at -1 guarantees a first round even with an empty list. In the first case below,
  // round one brings the video and the agreement, then, once that is answered, the empty portal: 3
  // entries against a count of 0. Round two adds none, so the loop ends.
  for (let count = -1; count < shown.length;) {
    count = shown.length
    await flushPromises()
    answer()
    await flushPromises()
  }
}

beforeEach(() => {
  shown.length = 0
  localStorage.clear()
  // Has to follow `clear`, which would erase it.
  localStorage.setItem('showHealthInformationModal', 'true')
  Orvia.rootScope.kinfoldSectionPermissions = sectionPermissions({}, true)
  settings = () => Promise.resolve({ display_commitment_form: true })
  details = () => Promise.resolve({ member_portal_info: { portal_name: 'Elm Clinic' } })
})
afterEach(() => { window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL })

const HEALTH = 'HealthInformationModalCtrl', INVITES = 'InvitationsModalCtrl', EMPTY = 'NoRecordsModalCtrl'
const AGREEMENT = 'MembershipAgreementModalCtrl'
const signing = { display_commitment_form: true }
const hidden = { ...signing, modal_flags: { hide_health_information_modal: true } }

// Undefined settings stand for a failed request. The default `details` name a portal, so every row
// ends with `EMPTY`. The text 'false' in an address counts as not set.
test.each<[string, object, MemberSettings | undefined, string[]]>([
  ['the video comes first', { openDemoModal: 'true', openInvitesModal: true, showMembershipForm: 'true' }, signing,
    ['video', AGREEMENT, EMPTY]],
  ['then invitations', { openInvitesModal: true }, signing, [INVITES, EMPTY]],
  ['then the way to the records', { openInvitesModal: 'false' }, signing, [HEALTH, EMPTY]],
  ['unless they don’t want to hear of it', {}, hidden, ['connections', EMPTY]],
  ['or have just signed', { onboardingCompleted: 'true' }, signing, ['connections', EMPTY]],
  ['without settings the rest still comes', {}, undefined, ['connections', EMPTY]],
])('%s', async (_, params, found, dialogs) => {
  settings = () => found ? Promise.resolve(found) : Promise.reject(new Error('400'))
  arrive(params)
  await answerAll()
  expect(shown).toEqual(dialogs)
})

test('a helper who may not sign for the records isn\'t asked to', async () => {
  Orvia.rootScope.kinfoldSectionPermissions = sectionPermissions({}, false)
  arrive()
  await answerAll()
  expect(shown).toEqual(['connections', EMPTY])
})

// The first pass shows the video and removes its key, so the second pass gets to the invitations.
// These mark the record dialogs as shown, and 'connections' stays away.
test('who has just signed in hears two of them, and the rest once', async () => {
  arrive({ openDemoModal: 'true', openInvitesModal: true }, true)
  await answerAll()
  expect(shown).toEqual(['video', INVITES, EMPTY])
})

test('Velmont’s members hear of none of these', async () => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  // Without a portal name `EMPTY` can't open; the edition alone wouldn't prevent it.
  details = () => Promise.reject(new Error('400'))
  arrive({ openInvitesModal: true })
  await answerAll()
  expect(shown).toEqual([])
})

test('each waits for the answer to the one before, and for the member to come back', async () => {
  const visit = arrive()
  await flushPromises()
  expect(shown).toEqual([HEALTH])
  // Answering `HEALTH` now lets the controller continue, but it finds that the member has left and
  // opens nothing more.
  visit.stop()
  await answerAll()
  expect(shown).toEqual([HEALTH])

  // `HEALTH` stopped being due when it was shown, so the second visit moves on to 'connections'.
  // `shown` still holds the entry from the first visit.
  arrive()
  await answerAll()
  expect(shown).toEqual([HEALTH, 'connections', EMPTY])
})
