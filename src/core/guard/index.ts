import type { TargetState, Transition } from '@uirouter/core'
import { isAtStake } from '../askToLeave'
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

/**
 * What a rule returns. Nothing: the next rule decides. True: the change
 * may happen. False: it is refused. A target: that page opens instead.
 */
type Verdict = TargetState | boolean | void
type Rule = (change: Change) => Verdict | Promise<Verdict>

const open = (state: string, params: RouteParams = {}, options = {}) => router.stateService.target(state, params, options)
const signedIn = () => !!Orvia.services.appStorage.get('auth_token')
const isGuest = () => Orvia.services.appStorage.get('is_guest_session', false)
const onboardingComplete = () => Orvia.services.onboardingService.getCompletedOnboardingStep()
  === OV_CONSTANTS.ONBOARDING_STEPS.MAIN_MENU_INTRO_COMPLETED

/** Error pages always open. After a reload of one, fetch the permissions that the menu beside it needs. */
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
/**
 * Whether the link is about the signed-in member. The birthday counts, too, as father
 * and son may share a name. The e-mail doesn't, as it may have been corrected.
 */
const isSamePerson = (user: UserInfo, told: RouteParams) =>
  (['first_name', 'last_name', 'date_of_birth'] as const).every((name) => !user[name] || plain(user[name]) === plain(told[name]))

/**
 * While somebody is signed in, links to sign-in or registration sign out guests, but members only if the
 * patient portal sends somebody else to register. `jwt_login` signs out by itself, once its token is accepted.
 */
const visitorsLink: Rule = ({ from, isByAddress, to, toParams }) => {
  if (!signedIn() || !forVisitorsOnly(to.name)) return
  // If the address was shown before, "Back" has opened it, not a link.
  const isByLink = isByAddress && !shownSince()
  if (to.name === 'jwt_login') return isByLink || !from.name || undefined
  // The patient portal may send a member who has just registered here again. They stay signed in.
  const user = Orvia.services.appStorage.get<UserInfo>('user_info')
  const isKnown = user?.isSamlLogin && isSamePerson(user, toParams)
  if (isByLink && (isGuest() || (toParams.isSSOFlow && !isKnown))) Orvia.services.accountsService.makeWay()
}

/** Takes personal data out of a registration link before it shows in the address or gets into the history. */
const personInLink: Rule = ({ to, toParams }) => {
  const params = to.name === 'onboarding' && keepPerson(toParams)
  // Without that data, links for two people have the same address, so reload the page.
  if (params) return open(to.name, params, { inherit: false, reload: true })
}

const signInFirst: Rule = ({ to, toParams }) => {
  if (signedIn()) return
  if (forEverybody(to.name) || forVisitorsOnly(to.name)) return true
  signInAgain(to.name, toParams)
  return false
}

/** Whether a link is an invitation to Kinfold, which the Kinfold page accepts at once. */
const isInvitation = ({ name }: Change['to'], params: RouteParams) => name === 'kinfold' && !!params.acceptInviteToken

/** Guests have no account, so invitations and outside links to records lead them to sign-in. */
const needsAccount: Rule = ({ from, to, toParams }) => {
  if (!isGuest()) return
  const isFromOutside = !from.name && !shownSince() && !document.referrer.startsWith(location.origin)
  if (!isInvitation(to, toParams) && !(isFromOutside && isOfRecord(to) && !forEverybody(to.name))) return
  Orvia.services.accountsService.logout(false, null, wantedAfter(to.name, toParams))
  return false
}

/** Invitations are for the signed-in member: a helper switches to their own account first. */
const invitationToOneself: Rule = async ({ to, toParams }) => {
  const { kinfoldService } = Orvia.services
  if (!isInvitation(to, toParams) || kinfoldService.isOriginalUser()) return
  const way = await throughOwnAccount({ name: to.name, params: toParams })
  return way && open('kinfold_switch', way)
}

/** An administrator opens the app as another member (`loginData`): end the old session first. */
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

/**
 * Whether a page opens without a check that the terms are accepted. Pages open to
 * everybody may be meant for somebody else, so the check waits for the next page.
 */
const skipsTermsCheck = ({ to, toParams }: Change) => forEverybody(to.name) || !!(to.name === 'onboarding' && toParams.showPrivacyPage)
  || ['documents_update', 'onboarding_todo_list', 'introduction'].includes(to.name)

/** Lets the page open before the profile has arrived. If the profile then says that terms aren't accepted yet, the documents open. */
const termsAccepted: Rule = async (change) => {
  if (skipsTermsCheck(change)) return
  const { commonUtils, profileService } = Orvia.services
  const checked = profileService.getProfile().then(
    (profile) => commonUtils.checkPrivacyPolicyAcceptance(profile, change.to.name, change.toParams), () => {})
  // The Kinfold page accepts an invitation as it opens, so wait for the terms here.
  if (invitationIn(change.to.name, change.toParams)) await checked
}

const knowsRights = () => !!Orvia.services.kinfoldService.getPermissions() || loadKinfoldPermissions()

const visitorPages: Rule = async ({ isByAddress, to, toParams }) => {
  if (!forVisitorsOnly(to.name)) return
  const { appStorage, commonUtils, deviceService } = Orvia.services
  // Members accept the terms on the registration's policy page, so it may open.
  const isOriginal = appStorage.get<UserInfo>('user_info')?.is_original_user
  if (isOriginal && to.name === 'onboarding' && (toParams.registrationPageId || toParams.showPrivacyPage)) return true
  // If the session has ended, the rights can't be fetched. Then `goOnWithoutSession` opens the page.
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
    // The refusal page is open already: keep its way back, which leads past all refused pages.
    if (from.name === 'kinfold_no_access') return open(from.name, fromParams, { reload: true })
    return open('kinfold_no_access', isLedOn ? toParams : withWayBack('kinfold_no_access', toParams, { back: from.name, params: fromParams }))
  }
}

const nextOnboardingStep: Rule = ({ isFirst, to, toParams }) => {
  const staysOpen = [
    ...OV_CONSTANTS.PRE_ONBOARDING_STATES, ...OV_CONSTANTS.ONBOARDING_FLOW_STATES, ...OV_CONSTANTS.POLICY_DOCUMENTS,
  ]
  // During onboarding the app may lead to pages with `memberPermissions`, but no visit can begin with one.
  if ((to.memberPermissions && !isFirst) || staysOpen.includes(to.name) || onboardingComplete()) return
  const [state, params, options] = Orvia.services.commonUtils.getNextOnboardingStateConfig(to.name, toParams)
  if (state && state !== to.name) return open(state, params, options)
}

/** These two rules don't hold up the change: if the settings forbid the page, they move the member on later. */
const memberPermissions: Rule = ({ to }) => { if (to.memberPermissions) openOnlyWith(to.memberPermissions, to) }
const rewards: Rule = (change) => openOnlyWithRewards(change)

// The rules run in this order; the first that decides ends the guard.
const rules: Rule[] = [
  errorPages, cookiePolicy, visitorsLink, personInLink, signInFirst, needsAccount, invitationToOneself, handOver, onboardingIsOver,
  termsAccepted, visitorPages, kinfoldRights, memberPermissions, nextOnboardingStep, rewards,
]

let latest: Transition | undefined

/** Publishes settings and tokens on the message bus, where the views of outside packages read them. */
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

/** Whether another tab has signed somebody in, while this page still holds the data of the last member or a visitor. */
function isOfLastMember() {
  const { appStorage, Divurodarez: { headers } } = Orvia.services
  const token = appStorage.get('auth_token')
  return !!token && !!router.globals.current.name && headers.authorization !== `Token ${token}`
}
export function reloadForNextMember() {
  if (!isOfLastMember()) return false
  if (!isVisitorsPage() && isAtStake()) rememberCutOff()
  location.reload()
  return true
}

async function guardStateChange(transition: Transition) {
  // While the app is frozen, the browser's Back and Forward do nothing.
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

/** After a failed change the member is still on the old page, so that is the wanted page again. */
function changeFailed(transition: Transition) {
  if (transition !== latest) return
  latest = undefined
  setOut(transition.from().name, plainParams(transition.params('from')))
}

/** Cancels a change of page, as the member went back before it had finished. */
export function endChange(transition: Transition) {
  transition.abort()
  changeFailed(transition)
  stopWaiting()
}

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
