import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { invitationIn } from '@/core/guard/invitation'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { encodeParams, encodeWayBack } from '@/core/wayBack'

type OnboardingStateConfig = [state?: string, params?: RouteParams, options?: object]

const behind = (invitation?: RouteParams) => invitation ? { next: 'kinfold', params: encodeParams(invitation) } : {}

/** The next step of onboarding, if any. A wanted invitation opens afterwards; any other wanted page is dropped. */
export function getNextOnboardingStateConfig(wanted?: unknown, wantedParams?: unknown): OnboardingStateConfig {
  const { appStorage, onboardingService } = Orvia.services
  const user = appStorage.get<UserInfo>('user_info')
  const { next, params } = behind(invitationIn(wanted, wantedParams))
  if (user?.is_original_user && (!user.accepted_terms || onboardingService.hasQuestionsLeft())) {
    return ['onboarding', { showPrivacyPage: true, next, next_param: params }, {}]
  }

  const { NOT_STARTED, INTRO_COMPLETED } = OV_CONSTANTS.ONBOARDING_STEPS
  switch (onboardingService.getCompletedOnboardingStep()) {
    case NOT_STARTED: return ['introduction', { next, params }, {}]
    case INTRO_COMPLETED: return ['onboarding_todo_list', { next, params }, {}]
    default: return []
  }
}

/** Opens the terms that the member has to accept, if any. A wanted invitation opens afterwards. */
export function checkPrivacyPolicyAcceptance(profile: MemberProfile, toStateName: string, toParams: RouteParams) {
  const user = Orvia.services.appStorage.get<UserInfo>('user_info')
  if (!user?.is_original_user) return
  // Members may read the documents before they accept them.
  if (OV_CONSTANTS.POLICY_DOCUMENTS.includes(toStateName)) return

  const invitation = invitationIn(toStateName, toParams)
  // If the profile doesn't say, `user_info` decides, as on the onboarding
  // page. Otherwise the two pages would lead to each other forever.
  const hasAccepted = (terms: 'accepted_terms' | 'accepted_client_terms') => profile[terms] ?? user[terms]
  const clientTermsMissing = THEME_CONSTANTS.APP_PORTAL === 'larkfield' && !hasAccepted('accepted_client_terms')
  if (!hasAccepted('accepted_terms') || clientTermsMissing) {
    const { next, params } = behind(invitation)
    void openPage('onboarding', { showPrivacyPage: true, next, next_param: params }, { wayBack: { back: toStateName, params: toParams } })
  }
  const { effective_date: effectiveDate, applicable_new_policy_trigger_id: applicableNewPolicyTriggerId } =
    profile.accept_new_terms ?? {}
  if (!effectiveDate) return
  const params = invitation && encodeWayBack({ back: 'kinfold', params: invitation })
  void leaveFor('documents_update', { effectiveDate, applicableNewPolicyTriggerId, params })
}
