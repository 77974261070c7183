import { Orvia } from '../orvia'

export class StatusBarService {
  setColor() {}
  showSmartBanner() {}
}

declare module '../orvia' {
  interface Services { statusBarService: StatusBarService }
}
Orvia.service('statusBarService', () => new StatusBarService())
