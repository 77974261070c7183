import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export class OnboardingService {
  getCompletedOnboardingStep = () => localStorage.getItem(OV_CONSTANTS.LOCAL_STORAGE_KEYS.onboardingStepCompleted)
}

declare module '@/core/orvia' {
  interface Services { onboardingService: OnboardingService }
}
Orvia.service('onboardingService', () => new OnboardingService())
