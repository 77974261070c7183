/*
 * Reads the browser's online state afresh each time; true doesn't prove that a server answers.
 */
import { Orvia } from '../orvia'

export class NetworkService {
  get online() { return navigator.onLine }
}

declare module '../orvia' {
  interface Services { networkService: NetworkService }
}
Orvia.service('networkService', () => new NetworkService())
