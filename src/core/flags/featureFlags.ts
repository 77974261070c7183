import { THEME_CONSTANTS } from '../edition'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { parsed } from '../storage/appStorage'
import { inBrowser } from '../storage/stored'
import { flags, memberFlags, NAMESPACE } from './flagTable'
import type { FetchedFlags, FlagName, FlagValue } from './flagTable'

const kept = inBrowser<FetchedFlags>('featureFlags', 'device')
/** A value set by hand on this device wins over the flag service. */
const override = (name: string) => inBrowser<unknown>(`flag:${name}`, 'device')
const names = Object.keys(flags) as FlagName[]

/** Switches and variants that the flag service decides for an edition or a member. */
export class FeatureFlags {
  constructor(private services: Services) {}
  #service?: typeof import('./late/rox')
  #isInitialized = false
  /** True if `fetchFeatureFlags` was called before the service was ready, so that `#start` calls it again. */
  #isAwaited = false
  #ready?: Promise<void>

  areFeatureFlagsInitialized = () => this.#isInitialized

  /** The values of the last evaluation, without waiting for the service. */
  get fetchedFeatureFlags(): FetchedFlags { return kept.get() ?? {} }

  init = () => this.#ready = this.#start()

  async #start() {
    if (configConstant.CLOUDBEES_API_KEY) {
      const service = await import('./late/rox')
      await service.setup()
      this.#service = service
    }
    const stop = Orvia.listen('isLoggedIn', (signedIn) => {
      if (signedIn) return
      kept.remove()
      stop()
    })
    this.#isInitialized = true
    if (this.#isAwaited) await this.fetchFeatureFlags()
  }

  /** Evaluates a flag anew and broadcasts its value. */
  fetch(name: string, context: Record<string, unknown> = {}): FlagValue {
    if (!this.#isInitialized && configConstant.APP_ENV !== 'prod') {
      throw new Error('FeatureFlags must be initialized before requesting flag values')
    }
    const value = Object.hasOwn(flags, name)
      ? this.#evaluate(name as FlagName, { appPortal: THEME_CONSTANTS.APP_PORTAL, ...context }) : null
    kept.set({ ...this.fetchedFeatureFlags, [name]: value })
    if (this.#isInitialized) Orvia.broadcast(`flag:${name}`, value)
    return value
  }

  async fetchFeatureFlags(): Promise<FetchedFlags> {
    this.#isAwaited = !this.#isInitialized
    const email = this.services.appStorage.get<UserInfo>('user_info')?.email
    for (const name of Object.keys(memberFlags)) this.fetch(name, { email })
    return this.fetchedFeatureFlags
  }

  /** Replaces all overrides on this device. Keys may be the end of a flag's name. */
  async override(values: Record<string, unknown>) {
    for (const name of names) override(name).remove()
    for (const [end, value] of Object.entries(values)) {
      const name = end && names.find((one) => `${NAMESPACE}.${one}`.endsWith(end))
      if (name) override(name).set(parsed(String(value)))
    }
    await this.#ready?.then(() => this.fetchFeatureFlags(), () => {})
  }

  #evaluate(name: FlagName, context: Record<string, unknown>): FlagValue {
    const [standard] = [flags[name]].flat()
    const value = override(name).get()?.toString()
      || (this.#service ? this.#service.evaluate(name, context) : standard)
    if (typeof standard === 'boolean') return String(value) === 'true'
    if (!value) return null
    if (typeof standard === 'string') return String(value)
    const number = parseInt(String(value))
    return Number.isNaN(number) ? null : number
  }
}

declare module '../orvia' {
  interface Services { $featureFlags: FeatureFlags }
}
Orvia.service('$featureFlags', (services) => new FeatureFlags(services))
