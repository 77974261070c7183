import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { afterFirstScreen, arriving } from './arriving'

/** Real-user monitoring: opened screens, and how fast they and their calls are. */
export class Monitoring {
  constructor(private services: Services) {}
  readonly #rum = arriving(() => import('./late/rum'))

  start() {
    if (!configConstant.DD_APPLICATION_ID || !configConstant.DD_CLIENT_TOKEN) return
    afterFirstScreen(() => {
      this.setMonitoringUser(!!this.services.appStorage.get('user_info'))
      Orvia.listen('isLoggedIn', (signedIn) => this.setMonitoringUser(signedIn))
    })
  }

  setMonitoringUser(loggedIn: boolean) {
    const info = this.services.appStorage.get<UserInfo>('user_info')
    this.#rum(({ datadogRum }) => {
      if (loggedIn && info) datadogRum.setUser({ id: info.uuid })
      else datadogRum.clearUser()
    })
  }
}

declare module '../orvia' {
  interface Services { monitoring: Monitoring }
}
Orvia.service('monitoring', (services) => new Monitoring(services))
