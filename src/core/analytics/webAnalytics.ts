import { Orvia } from '../orvia'

export class WebAnalytics {
  pageView(_page: string) {}
}

declare module '../orvia' {
  interface Services { webAnalytics: WebAnalytics }
}
Orvia.service('webAnalytics', () => new WebAnalytics())
