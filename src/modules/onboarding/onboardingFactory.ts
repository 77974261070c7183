import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { loadScreen } from '@/core/screens'

const VIDEO = {
  templateUrl: OV_CONSTANTS.templateUrls.onboardingVideoModal, controller: 'OnboardingVideoModalCtrl', size: 635,
  windowClass: '', backdrop: 'static',
} as const

/** The video that shows new members around. */
export class OnboardingFactory {
  constructor(private services: Services) {}

  /** Shows the video, then reloads the page below, as the platform now counts the video as seen. */
  async openDemoModal(sourceState: string) {
    const { commonUtils, loginFactory, profileService } = this.services
    const page = router.globals.current.name
    await commonUtils.asyncModal(VIDEO)
      // If the video's files fail to load, it doesn't count as seen.
      .then(() => loadScreen(VIDEO.templateUrl, VIDEO.controller))
      .then(() => profileService.completeDemo()).catch(() => {})
    // Members who have opened another page meanwhile stay there.
    if (router.globals.current.name !== page) return
    if (sourceState === 'dashboard') await loginFactory.getInviteeList('dashboard', {}, 'onboardingVideoModal')
    else await router.stateService.reload()
  }
}

declare module '@/core/orvia' {
  interface Services { onboardingFactory: OnboardingFactory }
}
Orvia.service('onboardingFactory', (services) => new OnboardingFactory(services))
