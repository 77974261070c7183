import { Orvia } from '../orvia'
import type { RouteParams, RouteState } from '../routes'

export class MixPanelService {
  trackEvent(_name: string, _properties: Record<string, unknown> = {}, _withPrefix = false) {}
  trackPageLoad(_state: RouteState, _params: RouteParams) {}
}

declare module '../orvia' {
  interface Services { mixPanelService: MixPanelService }
}
Orvia.service('mixPanelService', () => new MixPanelService())
