import { Orvia } from '../orvia'

/** Fetches the anonymous settings at start; the screens show once they are there. */
export class AppLoading {
  waiting() { Orvia.rootScope.appLoading = true }
}

declare module '../orvia' {
  interface Services { appLoading: AppLoading }
}
Orvia.service('appLoading', () => new AppLoading())
