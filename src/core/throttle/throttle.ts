import { Orvia } from '../orvia'

/** Counts answers of an overloaded server and tells overload from a lost connection. */
export class Throttle {
  start() {}
  handleFailedStatus(_status: number, _url: string) {}
  trackEssentialApiStatus(_url: string, _status: number) {}
  isEssentialApiFailing(): boolean { return false }
  async refreshOnlineStatus(): Promise<void> {}
  openNoConnectionModalOnce() {}
  goToNoConnection() {}
}

declare module '../orvia' {
  interface Services { throttle: Throttle }
}
Orvia.service('throttle', () => new Throttle())
