// Services needed before sign-in. Each file registers its service by name when it is imported.
import './core/toasts'
import './core/constants/orvia_values'
import './shared/commonUtils'
import '@/core/modal/modalService'
import '@/modules/my_doctors/find_a_doctor/providerSearchService'
import './modules/kinfold/kinfoldService'
import './modules/nps/npsV2Service'
import './modules/onboarding/onboardingService'
import './modules/settings/profile/profileService'

import.meta.glob([
  './core/{analytics,crypto,flags,graphql,loading,reporting,rest,settings,storage,throttle}/*.ts',
  './core/native/{deviceService,emailStoreService,networkService,secureStorageService,statusBarService}.ts',
  './modules/login/*{Service,Factory}.ts', '!./**/*.test.ts', '!./core/storage/draft.ts',
], { eager: true })
