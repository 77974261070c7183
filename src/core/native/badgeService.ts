import { Orvia } from '../orvia'
import type { Services } from '../orvia'

export class BadgeService {
  constructor(private services: Services) {}

  async setCount(count: number) {
    const { deviceService } = this.services
    // In a browser `ready` never resolves, so waiting for it would never end.
    if (!deviceService.isMobileApp) return
    const { localNotifications } = await deviceService.ready
    if (!Orvia.rootScope.isIOS) return
    if (count) localNotifications?.setBadge(count)
    else localNotifications?.clearBadge()
  }
}

declare module '../orvia' {
  interface Services { badgeService: BadgeService }
}
Orvia.service('badgeService', (services) => new BadgeService(services))
