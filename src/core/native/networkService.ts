import { Orvia } from '../orvia'
import type { Services } from '../orvia'

export class NetworkService {
  constructor(private services: Services) {}
  online = true

  initialize() {
    void this.services.deviceService.ready.then(() => {
      window.addEventListener('offline', () => { this.online = false })
      window.addEventListener('online', () => { this.online = true })
    })
  }
}

declare module '../orvia' {
  interface Services { networkService: NetworkService }
}
Orvia.service('networkService', (services) => new NetworkService(services))
