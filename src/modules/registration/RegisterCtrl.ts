import { onScopeDispose } from 'vue'
import { askAtClosing } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { knownPerson } from '@/core/guard/personInLink'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { decodeParams } from '@/core/wayBack'
import { forgetParams } from '@/shared/commonUtils/navigation/forgetParams'
import { checkInvitation } from './checks/submitAccessCode'
import { display_opt_out_screens } from './closing/policies'
import { saveConfirmedRegData, updateFormData } from './identity/identityRecord'
import { applySettings } from './wizard/applySettings'
import { currentPage, steppedBack } from './wizard/currentPage'
import { followBrowserBack } from './wizard/followBrowserBack'
import { placeOf } from './wizard/flows'
import type { RegistrationParams } from './wizard/forms'
import { goBack } from './wizard/goBack'
import { stillAsked } from './wizard/stillAsked'
import { useWizard } from './wizard/useWizard'
import type { VerifiedIdentity, Wizard } from './wizard/useWizard'

const { VERIFY_ID } = OV_CONSTANTS.ROUTE_STATES
const REGISTRATION: (string | undefined)[] = ['onboarding', VERIFY_ID]

/** Whether all terms are accepted. Larkfield's members, and guests, accept the client's terms as well. */
function hasAccepted({ acceptedClientTerms, acceptedTerms, isGuestAccess, isLarkfield }: Wizard) {
  const needsClientTerms = isLarkfield || isGuestAccess
  return !!Orvia.services.appStorage.get('auth_token') && acceptedTerms && (!needsClientTerms || acceptedClientTerms)
}

/** Loads the client's settings, and opens the first page. */
async function start(wizard: Wizard) {
  const { accountsService, dynamicSettingsService, kinfoldFactory, kinfoldService, profileService } = Orvia.services
  wizard.stateOptions = await accountsService.getStateOptions()
  const token = kinfoldFactory.getKinfoldInviteToken(wizard.params)
  const [settings, genderChoices, ageOfConsent, isInvited] = await Promise.all([
    dynamicSettingsService.anonymousDynamicSettings(), profileService.getGenderChoices(), kinfoldService.getAgeOfConsent(),
    token && checkInvitation(wizard, token),
  ])
  if (wizard.isGone) return
  applySettings(wizard, settings, genderChoices, ageOfConsent)
  openFirstPage(wizard, !!isInvited)
  return true
}

/** Takes the identity out of the parameters, as it may hold a social security number. */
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
  if (hasAccepted(wizard)) return display_opt_out_screens(wizard)
  const asked = Number.parseInt(registrationPageId ?? '')
  const first = pages[asked] ? asked : 0
  if (wizard.flow === 'identityAssist') return resumeIdentityFlow(wizard, identity, first)
  wizard.open(showPrivacyPage ? placeOf(pages, 'privacy') : first)
  if (isInvited && wizard.flow === 'accessCode' && !showPrivacyPage) wizard.changePage()
}

/** Continues the identity flow on the remembered page, after the identity check at its own address. */
function resumeIdentityFlow(wizard: Wizard, identity: VerifiedIdentity, first: number) {
  const { acceptedTerms, pages, params: { showPrivacyPage } } = wizard
  const identityPage = placeOf(pages, 'verifyPhoneMC')
  if (router.globals.current.name === VERIFY_ID) return wizard.open(identityPage)

  // The browser's own "Back" leads here without setting `steppedBack`.
  const isBack = steppedBack.get() || Orvia.rootScope.fromState?.name === VERIFY_ID
  steppedBack.remove()
  const remembered = Number(currentPage.get() ?? first) || 0
  // Signed-in members go on at the policies or later. An earlier page may be remembered from another tab or visit.
  if (showPrivacyPage || Orvia.services.appStorage.get('auth_token')) {
    return wizard.open(Math.max(acceptedTerms ? remembered : 0, placeOf(pages, 'privacy')))
  }
  if (Object.keys(identity).length) {
    updateFormData(wizard, identity)
    wizard.openPage('addPersonalInfoFull')
    return saveConfirmedRegData(wizard)
  }
  // After a reload the forms are empty, so no page opens beyond the one with the personal data.
  wizard.cursor = Math.min(remembered, placeOf(pages, 'addPersonalInfoFull'))
  if (isBack && wizard.cursor === identityPage) goBack(wizard)
  else wizard.open(wizard.cursor)
}

export function RegisterCtrl(
  { commonUtils, deviceService, profileService, secureStorageService }: Services, { params }: ScreenInputs,
) {
  const wizard = useWizard({ ...params, ...params.isKnown ? knownPerson.get() : {} } as RegistrationParams)
  onScopeDispose(() => {
    wizard.isGone = true
    if (!REGISTRATION.includes(router.globals.current.name)) currentPage.remove()
  })
  followBrowserBack(wizard)
  askAtClosing(() => !wizard.hasAccount && (wizard.hasTyped || wizard.form.dirty))
  const isDone = hasAccepted(wizard) && !stillAsked.get()
  if (isDone) void leadOn('dashboard')
  else commonUtils.updateMixpanelText('Account Creation', 'Create Your Account')
  const newest = latest()
  // The first page has a language switch, and the platform translates the genders, so fetch them again.
  Orvia.listen('languageChanged', () => {
    if (wizard.cursor) return
    newest(profileService.getGenderChoices()).then((choices) => { wizard.genderChoices = choices }, () => {})
  })
  if (deviceService.isMobileApp) {
    secureStorageService.touchIdAvailable.then(() => { wizard.showTouchIdBtn = true }, () => {})
  }
  return Object.assign(wizard, { opening: isDone ? undefined : loading(() => start(wizard)) })
}
export type RegisterCtrl = ReturnType<typeof RegisterCtrl>
