import { Orvia } from '../orvia'

/** Whether the phone has a connection, also when the app starts without one. */
export class NetworkService {
  get online() { return navigator.onLine }
}

declare module '../orvia' {
  interface Services { networkService: NetworkService }
}
Orvia.service('networkService', () => new NetworkService())
