import { onScopeDispose } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { decodeParams } from '@/core/wayBack'
import { forgetParams } from '@/shared/commonUtils/navigation/forgetParams'
import { useForm } from '@/shared/forms/useForm'
import { checkInvitation } from './checks/submitAccessCode'
import { saveConfirmedRegData, updateFormData } from './identity/identityRecord'
import { applySettings } from './wizard/applySettings'
import { currentPage, steppedBack } from './wizard/currentPage'
import { followBrowserBack } from './wizard/followBrowserBack'
import { placeOf } from './wizard/flows'
import type { RegistrationParams } from './wizard/forms'
import { goBack } from './wizard/goBack'
import { useWizard } from './wizard/useWizard'
import type { VerifiedIdentity, Wizard } from './wizard/useWizard'

const { HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION, SERVER_ERROR, VERIFY_ID } = OV_CONSTANTS.ROUTE_STATES
const ERROR_PAGES: (string | undefined)[] = [HIGH_VOLUME_REQUESTS_ERROR_PAGE, SERVER_ERROR]
const REGISTRATION: (string | undefined)[] = ['onboarding', VERIFY_ID]

/** An error page took the place of this registration, which goes on where it was once the member is back. */
let interrupted: Wizard | undefined

/** Whoever goes elsewhere from the error page has left the registration, with all that was typed. */
function keepUntilBack(wizard: Wizard) {
  interrupted = wizard
  const stop = router.transitionService.onSuccess({}, (transition) => {
    const next = transition.to().name
    if (ERROR_PAGES.includes(next)) return
    if (!REGISTRATION.includes(next)) interrupted = undefined
    stop()
  })
}

function resume() {
  const wizard = ERROR_PAGES.includes(Orvia.rootScope.fromState?.name) ? interrupted : undefined
  interrupted = undefined
  if (wizard) Object.assign(wizard, { isGone: false, ajaxLoading: false, form: useForm() })
  return wizard
}

/** Larkfield's members and guests have the client's terms to accept as well. */
function isDone({ acceptedClientTerms, acceptedTerms, isGuestAccess, isLarkfield }: Wizard) {
  const needsClientTerms = isLarkfield || isGuestAccess
  return !!Orvia.services.appStorage.get('auth_token') && acceptedTerms && (!needsClientTerms || acceptedClientTerms)
}

async function start(wizard: Wizard) {
  const {
    accountsService, commonUtils, dynamicSettingsService, kinfoldFactory, kinfoldService, profileService,
  } = Orvia.services
  try {
    wizard.stateOptions = await accountsService.getStateOptions()
    const token = kinfoldFactory.getKinfoldInviteToken(wizard.params)
    const invitation = token ? checkInvitation(wizard, token) : undefined
    const [settings, genderChoices, ageOfConsent] = await Promise.all([
      dynamicSettingsService.anonymousDynamicSettings(), profileService.getGenderChoices(),
      kinfoldService.getAgeOfConsent(),
    ])
    const isInvited = await invitation
    if (wizard.isGone) return
    applySettings(wizard, settings, genderChoices, ageOfConsent)
    openFirstPage(wizard, isInvited)
  } catch (error) {
    if (!(error instanceof ApiError)) throw error
    commonUtils.openErrorModal(false, true, false, undefined, true, error.status, 'static')
  } finally {
    wizard.ajaxLoading = false
  }
}

/** It may hold a social security number, which no address and no later screen gets to know. */
function takeIdentity({ params }: Wizard): VerifiedIdentity {
  const { identity, userData } = params
  if (!identity && !userData) return {}
  delete params.identity
  delete params.userData
  forgetParams(['identity', 'userData'])
  return identity ?? decodeParams(userData)
}

function openFirstPage(wizard: Wizard, isInvited?: boolean) {
  const { pages, params: { registrationPageId, showPrivacyPage } } = wizard
  const identity = takeIdentity(wizard)
  if (wizard.flow === 'identityAssist') return resumeIdentityFlow(wizard, identity)
  const asked = Math.min(Number.parseInt(registrationPageId ?? '') || 0, pages.length - 1)
  wizard.open(showPrivacyPage ? placeOf(pages, 'privacy') : asked)
  if (isInvited && wizard.flow === 'accessCode' && !showPrivacyPage) wizard.changePage()
}

/** The identity service is visited on the way, and so this flow remembers its page. */
function resumeIdentityFlow(wizard: Wizard, identity: VerifiedIdentity) {
  const { pages, params: { showPrivacyPage } } = wizard
  const identityPage = placeOf(pages, 'verifyPhoneMC')
  if (router.globals.current.name === VERIFY_ID) return wizard.open(identityPage)

  const isBack = steppedBack.get()
  steppedBack.remove()
  const wanted = currentPage.get() ?? (showPrivacyPage ? placeOf(pages, 'privacy') : 0)
  // What was typed is gone after a reload, so nobody gets past the page that asks for it without an account.
  const last = Orvia.services.appStorage.get('auth_token') ? pages.length - 1 : placeOf(pages, 'addPersonalInfoFull')
  wizard.cursor = Math.min(wanted, last)

  if (wizard.cursor !== identityPage) return wizard.open(wizard.cursor)
  if (Object.keys(identity).length) {
    updateFormData(wizard, identity)
    wizard.changePage()
    saveConfirmedRegData(wizard)
  } else if (isBack) goBack(wizard)
  else wizard.open(identityPage)
}

/** The page for a lost connection ends in a reload, which would lose what was typed. A dialog says it as well. */
function stayWhenOffline(throttle: Services['throttle']) {
  onScopeDispose(router.transitionService.onStart({ to: NO_CONNECTION }, () => {
    throttle.openNoConnectionModalOnce()
    return false
  }, { priority: 200 }) as () => void)
}

/** Makes a new member's account, page by page. */
export function RegisterCtrl(services: Services, { params }: ScreenInputs): Wizard {
  const { deviceService, secureStorageService, throttle } = services
  stayWhenOffline(throttle)
  const before = resume()
  const wizard = before ?? useWizard({ ...params } as RegistrationParams)
  onScopeDispose(() => {
    wizard.isGone = true
    const next = router.globals.current.name
    if (ERROR_PAGES.includes(next)) keepUntilBack(wizard)
    else if (!REGISTRATION.includes(next)) currentPage.remove()
  })
  followBrowserBack(wizard)
  if (before) return wizard
  if (isDone(wizard)) void leadOn('dashboard')
  else void start(wizard)
  if (deviceService.isMobileApp) {
    secureStorageService.touchIdAvailable.then(() => { wizard.showTouchIdBtn = true }, () => {})
  }
  return wizard
}
export type RegisterCtrl = Wizard
