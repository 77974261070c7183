import { Orvia } from '@/core/orvia'
import type { RootScope } from '@/core/orvia'
import { isMenuRestrictedPage } from '../commonUtils/navigation/screens'

/** Pages before sign-in, of the onboarding, and those that lead only onwards stand without header, menu and tabs. */
export const standsWithMenu = ({ toParams, toState }: NonNullable<RootScope['latestStateParams']>) =>
  !!Orvia.services.appStorage.get('auth_token') && !toParams.onboardingFlow && !isMenuRestrictedPage(toState.name)
