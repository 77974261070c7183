import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { isBannerWanted } from './smartBanner'

export class StatusBarService {
  constructor(private services: Services) {}

  async setColor() {
    const { statusBar } = await this.services.deviceService.ready
    statusBar.backgroundColor(THEME_CONSTANTS.STATUS_BAR_COLORS.default)
  }

  showSmartBanner() {
    Orvia.rootScope.hasSmartBanner = isBannerWanted()
  }

  /** Redraws Apple's status bar, which looks wrong after the camera or a file choice. */
  resetStatusBar() {
    if (!Orvia.rootScope.isApplePlatform) return
    window.OrviaShell?.statusBar.hide()
    window.OrviaShell?.statusBar.show()
  }

  convert = (path: string) => window.OrviaShell?.webView.convertFileSrc(path) ?? path
}

declare module '../orvia' {
  interface Services { statusBarService: StatusBarService }
  interface RootScope {
    /** Whether the banner for the phone app may show. On some pages `isSmartBannerPublished` hides it. */
    hasSmartBanner?: boolean
  }
}
Orvia.service('statusBarService', (services) => new StatusBarService(services))
