/*
 * Carries out what follows a successful registration. `accountCreated` starts the session first,
 * then copies what is still to be asked into both `stillAsked` and the wizard, uploads a chosen
 * photo and opens the policies. The health journey is created last, without waiting for it.
 * Neither a failed photo nor a failed journey undoes the account: the first leaves a message, the
 * second is swallowed.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { knownPerson } from '@/core/guard/personInLink'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { offeredPortal } from '@/modules/onboarding/introduction/offeredPortal'
import { forgetReading } from '../closing/reading'
import { stillAsked } from '../wizard/stillAsked'
import type { Wizard } from '../wizard/useWizard'

/** The answer to a registration: a session, and what the member is still asked. */
export interface NewAccount extends LoginResponse {
  display_commitment_form?: boolean
  display_share_data_with_client_toggle?: boolean
  is_mychart_integration_enabled?: boolean
  client_mychart_integration_request_url?: string
}

const { BROOKHALE } = OV_CONSTANTS.THEME_NAME
/** `stepId` of the policies, the last step of every flow. */
const POLICIES = 3
const forSession = { expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds' as const }

function startSession(account: NewAccount, isSSOFlow: boolean) {
  const { deviceService, loginFactory, onboardingService, pushNotificationService } = Orvia.services
  // The overrides follow the spread, so the terms count as not accepted whatever the answer says,
  // and a member of the SSO flow counts as a SAML login even if the answer doesn't mention it.
  loginFactory.setCookies({ ...account, accepted_terms: false, is_saml_login: account.is_saml_login || isSSOFlow })
  onboardingService.setCompletedOnboardingStep(OV_CONSTANTS.ONBOARDING_STEPS.NOT_STARTED)
  loginFactory.initMixPanelForUser(account.member_id, () => {})
  if (deviceService.isMobileApp) void pushNotificationService.registerUserDevice()
}

async function uploadPhoto(photo: File) {
  const { profileService } = Orvia.services
  const form = new FormData()
  form.append('profile_photo', photo, photo.name)
  await profileService.updateProfileImage(form)
  // Not awaited, and its failure is dropped, so a photo that was stored isn't reported as failed
  // just because the cache couldn't be refreshed.
  profileService.refreshProfileCache().catch(() => {})
}

/** Has the platform create the health journey while the member reads the policies. */
async function drawUpJourney() {
  const { appStorage, dynamicSettingsService, profileService } = Orvia.services
  // Stores the state for screens that open later, and broadcasts it to those already listening.
  const tell = (isLoading: boolean) => {
    appStorage.set('loadingJourneys', isLoading, forSession)
    Orvia.broadcast('loadingJourneys', isLoading)
  }
  tell(true)
  try {
    const drawn = await profileService.registrationPostProcess<{ health_journey_id?: number } | null>({})
    appStorage.set('my_health_journey_id', drawn?.health_journey_id, forSession)
    dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
  } catch { /* The journey appears later. */ }
  // Also reached after a failure, because the `catch` above swallows it. Otherwise the journeys
  // would still be marked as loading.
  tell(false)
}

export async function accountCreated(wizard: Wizard, account: NewAccount): Promise<void> {
  startSession(account, wizard.isSSOFlow)
  wizard.forms.securityVerificationForm.unsuccessfulAttempts = 0

  const { client_mychart_integration_request_url: portal, is_mychart_integration_enabled: hasPortal } = account
  if (hasPortal && portal) offeredPortal.set(portal)
  forgetReading()
  const asked = {
    display_commitment_form: !!account.display_commitment_form && Orvia.services.commonUtils.getCurrentTheme() === BROOKHALE,
    display_share_data_with_client_toggle: !!account.display_share_data_with_client_toggle, isMyChartEnabled: !!hasPortal,
    isSSOFlow: wizard.isSSOFlow, wanted: wizard.wanted,
  }
  stillAsked.set(asked)
  knownPerson.remove()
  // Set before the upload, since the account exists from here on, even if the photo fails.
  Object.assign(wizard, { hasAccount: true, privacyStep: 1, termsOfServiceForm: {}, email: account.email ?? '', ...asked })

  const { image } = wizard.forms.personalInfoForm
  if (image?.file) {
    // Awaited, so that the message read below is the one the upload left.
    await wizard.ask(() => uploadPhoto(image.file!), undefined,
      () => translate('An error occurred while updating image. Please try again later.'))
  }
  // `open` clears the message that the photo wasn't uploaded, so put it back afterwards.
  const { failure } = wizard.asking
  // Skips the pages that the flow has before the policies.
  wizard.open(wizard.pages.findIndex(({ stepId }) => stepId === POLICIES))
  wizard.asking.failure = failure
  void drawUpJourney()
}

declare module '@/core/orvia' {
  interface AppEvents {
    loadingJourneys: [isLoading: boolean]
  }
}
