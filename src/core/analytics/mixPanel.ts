import { Orvia } from '../orvia'

/** The product-analytics service itself; screens report through `mixPanelService`. */
export class MixPanel {
  disable() {}
  addSuperProperties(_properties: Record<string, unknown>) {}
  registerBasicSuperProperties() {}
}

declare module '../orvia' {
  interface Services { $mixPanel: MixPanel }
}
Orvia.service('$mixPanel', () => new MixPanel())
