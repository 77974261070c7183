import { Orvia } from '@/core/orvia'
import type { RootScope } from '@/core/orvia'
import { isMenuRestrictedPage } from '../commonUtils/navigation/screens'

/** Whether a page has header, menu and tabs. Pages before sign-in, onboarding pages and pages that only redirect have none. */
export const standsWithMenu = ({ toParams, toState }: NonNullable<RootScope['latestStateParams']>) =>
  !!Orvia.services.appStorage.get('auth_token') && !toParams.onboardingFlow && !isMenuRestrictedPage(toState.name)
