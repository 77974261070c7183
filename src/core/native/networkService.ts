import { Orvia } from '../orvia'

export class NetworkService {
  online = true
  initialize() {}
}

declare module '../orvia' {
  interface Services { networkService: NetworkService }
}
Orvia.service('networkService', () => new NetworkService())
