import { Orvia } from '../orvia'

export class FeatureFlags {
  get fetchedFeatureFlags(): Record<string, boolean | number | string | null> { return {} }
  async init(): Promise<void> {}
}

declare module '../orvia' {
  interface Services { $featureFlags: FeatureFlags }
}
Orvia.service('$featureFlags', () => new FeatureFlags())
