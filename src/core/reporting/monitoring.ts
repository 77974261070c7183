import { Orvia } from '../orvia'

/** Real-user monitoring. */
export class Monitoring {
  start() {}
}

declare module '../orvia' {
  interface Services { monitoring: Monitoring }
}
Orvia.service('monitoring', () => new Monitoring())
