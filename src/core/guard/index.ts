import type { TargetState, Transition } from '@uirouter/core'
import { shownSince } from '../backBySteps'
import { OV_CONSTANTS } from '../constants/first'
import { THEME_CONSTANTS } from '../edition'
import { configConstant } from '../environment'
import { withWayBack } from '../openPage'
import { Orvia } from '../orvia'
import { plainParams, routeOf, router } from '../router'
import type { RouteParams } from '../routes'
import { stopWaiting } from '../screens'
import { rememberCutOff } from '../sending/sending'
import { isVisitorsPage } from '../storage/sameSession'
import { refreshEmergencyBanner } from './emergencyBanner'
import { isErrorPage } from './errorPages'
import { invitationIn } from './invitation'
import { loadKinfoldPermissions, readKinfoldPermissions } from './kinfoldPermissions'
import { keepPerson } from './personInLink'
import { isGuestDisabledPage, hasStateAccess, isOfRecord, openOnlyWith, openOnlyWithRewards } from './rights'
import { signInAgain, wantedAfter } from './signInAgain'
import { throughOwnAccount } from './throughOwnAccount'
import { setOut, wantedPage } from './wantedPage'
import type { Change } from './wantedPage'
import { forEverybody, forVisitorsOnly } from './withoutSession'

/** Nothing: go on to the next rule. True: the change may happen. False: it is refused. A target: that opens instead. */
type Verdict = TargetState | boolean | void
type Rule = (change: Change) => Verdict | Promise<Verdict>

const open = (state: string, params: RouteParams = {}, options = {}) => router.stateService.target(state, params, options)
const signedIn = () => !!Orvia.services.appStorage.get('auth_token')
const isGuest = () => Orvia.services.appStorage.get('is_guest_session', false)
const onboardingComplete = () => Orvia.services.onboardingService.getCompletedOnboardingStep()
  === OV_CONSTANTS.ONBOARDING_STEPS.MAIN_MENU_INTRO_COMPLETED

/** Error pages open whatever has failed. Where one is reloaded, nothing is there yet to draw the menu beside it. */
const errorPages: Rule = ({ to }) => {
  if (!isErrorPage(to.name)) return
  const { rootScope, services: { kinfoldService } } = Orvia
  if (!rootScope.previousState && signedIn() && !kinfoldService.getPermissions()) readKinfoldPermissions().catch(() => {})
  return true
}

const cookiePolicy: Rule = ({ to }) => {
  if (to.name.startsWith('cookies_policy') && !OV_CONSTANTS.EDITIONS_WITH_COOKIE_PAGE.includes(THEME_CONSTANTS.APP_PORTAL)) {
    return open('dashboard')
  }
}

const plain = (value: unknown) => String(value).replace(/T\d.*$/, '').toLowerCase()
/** Father and son may have one name. The e-mail address may have been corrected on the way, and the birthday is known a moment later. */
const isSamePerson = (user: UserInfo, told: RouteParams) =>
  (['first_name', 'last_name', 'date_of_birth'] as const).every((name) => !user[name] || plain(user[name]) === plain(told[name]))

/**
 * A page for visitors may open by a link while somebody is signed in. Guests are signed out then, for they have no other way to
 * sign-in, and so is a member when the patient portal sends somebody to the registration, unless it has signed in that same
 * person. "jwt_login" knows whom it is for.
 */
const visitorsLink: Rule = ({ from, isByAddress, to, toParams }) => {
  if (!signedIn() || !forVisitorsOnly(to.name)) return
  // "Back" leads to pages that were shown before.
  const isByLink = isByAddress && !shownSince()
  if (to.name === 'jwt_login') return isByLink || !from.name || undefined
  // The portal may not know yet that somebody has just made an account.
  const user = Orvia.services.appStorage.get<UserInfo>('user_info')
  const isKnown = user?.isSamlLogin && isSamePerson(user, toParams)
  if (isByLink && (isGuest() || (toParams.isSSOFlow && !isKnown))) Orvia.services.accountsService.makeWay()
}

/** What a link tells of a person leaves the address before that is shown, kept in the history or told to a later page. */
const personInLink: Rule = ({ to, toParams }) => {
  const params = to.name === 'onboarding' && keepPerson(toParams)
  // Another person may have been known to the same address.
  if (params) return open(to.name, params, { inherit: false, reload: true })
}

const signInFirst: Rule = ({ to, toParams }) => {
  if (signedIn()) return
  if (forEverybody(to.name) || forVisitorsOnly(to.name)) return true
  signInAgain(to.name, toParams)
  return false
}

/** An invitation to Kinfold, which its page accepts at once. */
const isInvitation = ({ name }: Change['to'], params: RouteParams) => name === 'kinfold' && !!params.acceptInviteToken

/**
 * Guests have no record, and nothing can be shared with them: by a link to either they sign in or register first, like other
 * visitors. What they open themselves stays theirs.
 */
const needsAccount: Rule = ({ from, to, toParams }) => {
  if (!isGuest()) return
  const isFromOutside = !from.name && !shownSince() && !document.referrer.startsWith(location.origin)
  if (!isInvitation(to, toParams) && !(isFromOutside && isOfRecord(to) && !forEverybody(to.name))) return
  Orvia.services.accountsService.logout(false, null, wantedAfter(to.name, toParams))
  return false
}

/** An invitation is for whoever has signed in, not for whom they act for. */
const invitationToOneself: Rule = async ({ to, toParams }) => {
  const { kinfoldService } = Orvia.services
  if (!isInvitation(to, toParams) || kinfoldService.isOriginalUser()) return
  const way = await throughOwnAccount({ name: to.name, params: toParams })
  return way && open('kinfold_switch', way)
}

/** An administrator has chosen another member, whose session takes the place of the last one. */
const handOver: Rule = ({ to, toParams }) => {
  if (to.name !== 'login' || !toParams.loginData || !Orvia.services.loginService.isValidReferrer()) return
  Orvia.services.accountsService.logout(true, null, toParams)
  return false
}

const onboardingIsOver: Rule = ({ to, toParams }) => {
  if (!onboardingComplete() || !OV_CONSTANTS.ONBOARDING_FLOW_STATES.includes(to.name)) return
  const invitation = invitationIn(to.name, toParams)
  return invitation ? open('kinfold', invitation) : open('dashboard')
}

/** What is open to everybody may be for somebody else, who can't accept the member's terms. They are asked on their own next page. */
const skipsTermsCheck = ({ to, toParams }: Change) => forEverybody(to.name) || !!(to.name === 'onboarding' && toParams.showPrivacyPage)
  || ['documents_update', 'onboarding_todo_list', 'introduction'].includes(to.name)

/** The profile arrives later and may then move the member on to the documents. */
const termsAccepted: Rule = async (change) => {
  if (skipsTermsCheck(change)) return
  const { commonUtils, profileService } = Orvia.services
  const checked = profileService.getProfile().then(
    (profile) => commonUtils.checkPrivacyPolicyAcceptance(profile, change.to.name, change.toParams), () => {})
  // An invitation is accepted as its page opens, which nobody does before the terms.
  if (invitationIn(change.to.name, change.toParams)) await checked
}

const knowsRights = () => !!Orvia.services.kinfoldService.getPermissions() || loadKinfoldPermissions()

const visitorPages: Rule = async ({ isByAddress, to, toParams }) => {
  if (!forVisitorsOnly(to.name)) return
  const { appStorage, commonUtils, deviceService } = Orvia.services
  // The policy page of the registration is also where a member accepts the terms.
  const isOriginal = appStorage.get<UserInfo>('user_info')?.is_original_user
  if (isOriginal && to.name === 'onboarding' && (toParams.registrationPageId || toParams.showPrivacyPage)) return true
  // The session may have ended meanwhile, and then the page opens.
  if (!await knowsRights()) return false

  if (isByAddress && !deviceService.isMobileApp && Orvia.rootScope.fromState?.name) {
    history.back()
    return false
  }
  const [state, params] = onboardingComplete() ? [] : commonUtils.getNextOnboardingStateConfig(to.name, toParams)
  return state ? open(state, params) : open('dashboard')
}

const kinfoldRights: Rule = async (change) => {
  if (!await knowsRights()) return false

  const { profileService } = Orvia.services
  const { isLedOn, to, toParams, from, fromParams } = change
  if (!profileService.memberProfile) profileService.getProfile().catch(() => {})
  if (!hasStateAccess(to, toParams) || (isGuest() && await isGuestDisabledPage(to))) {
    // One refusal after another has one way back, to the page before them.
    if (from.name === 'kinfold_no_access') return open(from.name, fromParams, { reload: true })
    return open('kinfold_no_access', isLedOn ? toParams : withWayBack('kinfold_no_access', toParams, { back: from.name, params: fromParams }))
  }
}

const nextOnboardingStep: Rule = ({ isFirst, to, toParams }) => {
  const staysOpen = [
    ...OV_CONSTANTS.PRE_ONBOARDING_STATES, ...OV_CONSTANTS.ONBOARDING_FLOW_STATES, ...OV_CONSTANTS.POLICY_DOCUMENTS,
  ]
  // The app may lead to some pages before their time, but no visit begins there.
  if ((to.memberPermissions && !isFirst) || staysOpen.includes(to.name) || onboardingComplete()) return
  const [state, params, options] = Orvia.services.commonUtils.getNextOnboardingStateConfig(to.name, toParams)
  if (state && state !== to.name) return open(state, params, options)
}

/** These two ask the settings and move the member on when the answer says so; the change does not wait. */
const memberPermissions: Rule = ({ to }) => { if (to.memberPermissions) openOnlyWith(to.memberPermissions, to) }
const rewards: Rule = (change) => openOnlyWithRewards(change)

// In this order; the first rule that decides ends the guard.
const rules: Rule[] = [
  errorPages, cookiePolicy, visitorsLink, personInLink, signInFirst, needsAccount, invitationToOneself, handOver, onboardingIsOver,
  termsAccepted, visitorPages, kinfoldRights, memberPermissions, nextOnboardingStep, rewards,
]

/** The change that began last. */
let latest: Transition | undefined

/** Views of outside packages read the app's records and tokens from the message bus. */
function tellViewPackages() {
  const { appStorage, commonUtils } = Orvia.services
  commonUtils.publish('THEME_CONSTANTS', THEME_CONSTANTS)
  commonUtils.publish('OV_CONSTANTS', OV_CONSTANTS)
  commonUtils.publish('CONFIG_CONSTANTS', configConstant)
  commonUtils.publish('auth_token', appStorage.get('auth_token'))
  commonUtils.publish('fhirToken', appStorage.get('fhirToken'))
}

function prepare({ to, toParams }: Change, transition: Transition) {
  const { rootScope, services } = Orvia
  tellViewPackages()
  if (isErrorPage(to.name)) rootScope.previousState = wantedPage()
  latest = transition
  setOut(to.name, toParams)
  services.dynamicSettingsService.forgetFailures()

  const token = services.appStorage.get<string>('auth_token')
  if (token) {
    services.Divurodarez.setConfigurationAuthHeader(`Token ${token}`)
    services.npsV2Service.setNpsClientHeaders(token)
    refreshEmergencyBanner()
  }
  rootScope.currentUserRelation = token ? services.commonUtils.getUserRelation() : undefined
}

/** In another tab somebody has signed in, but all that this page holds is the last member's, or a visitor's. */
function isOfLastMember() {
  const { appStorage, Divurodarez: { headers } } = Orvia.services
  const token = appStorage.get('auth_token')
  return !!token && !!router.globals.current.name && headers.authorization !== `Token ${token}`
}
export function reloadForNextMember() {
  if (!isOfLastMember()) return false
  if (!isVisitorsPage()) rememberCutOff()
  location.reload()
  return true
}

async function guardStateChange(transition: Transition) {
  // While the app stands still, the browser's own buttons lead nowhere.
  if (Orvia.rootScope.isAppFreezeModalOpened && transition.options().source === 'url') return false
  if (reloadForNextMember()) return false
  const change: Change = {
    to: routeOf(transition.to()), toParams: plainParams(transition.params('to')),
    from: routeOf(transition.from()), fromParams: plainParams(transition.params('from')),
    isByAddress: transition.options().source === 'url', isLedOn: transition.options().location === 'replace',
    isFirst: !Orvia.services.kinfoldService.getPermissions(),
  }
  prepare(change, transition)
  for (const rule of rules) {
    const verdict = await rule(change)
    if (verdict !== undefined) return verdict
  }
}

/** The member stays where they were. */
function changeFailed(transition: Transition) {
  if (transition !== latest) return
  latest = undefined
  setOut(transition.from().name, plainParams(transition.params('from')))
}

/** The member went back before the next page was there: it must not open any more. */
export function endChange(transition: Transition) {
  transition.abort()
  changeFailed(transition)
  stopWaiting()
}

/** Every change of screen passes here first. */
export function installGuard() {
  router.transitionService.onStart({}, guardStateChange, { priority: 100 })
  router.transitionService.onError({}, changeFailed)
}

declare module '../orvia' {
  interface RootScope {
    currentUserRelation?: string
    isAppFreezeModalOpened?: boolean
  }
}
