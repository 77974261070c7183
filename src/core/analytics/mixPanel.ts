import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { arriving } from '../reporting/arriving'
import { forgetWithMember } from '../storage/forgetWithMember'
import { storedSuperProperties, storeSuperProperties } from './superProperties'
import type { EventProperties } from './superProperties'

type Library = Awaited<ReturnType<typeof import('./late/mixpanel')['start']>>

/** The product-analytics service itself; screens report through `mixPanelService`. */
export class MixPanel {
  readonly #library = arriving(async () => this.#arrived = (await import('./late/mixpanel')).start(this.#superProperties))
  #arrived?: Library
  #superProperties: EventProperties = {}
  #isDisabled = false

  get isOn() { return !!configConstant.MIXPANEL_KEY && !this.#isDisabled }
  #use(run: (library: Library) => void) {
    if (this.isOn) this.#library((library) => { if (this.isOn) run(library) })
  }

  /** From now on no events are sent, and the library isn't fetched. */
  disable() { this.#isDisabled = true }

  /** Undefined until the library has loaded. */
  get_distinct_id() { return this.#arrived?.get_distinct_id() as string | undefined }
  alias(newId: string, earlierId?: string) { this.#use((library) => library.alias(newId, earlierId)) }
  identify(id?: string | number) { if (id !== undefined) this.#use((library) => library.identify(String(id))) }
  track(name: string, properties?: EventProperties) { this.#use((library) => library.track(name, properties)) }
  register(properties: EventProperties) { this.#use((library) => library.register(properties)) }

  readonly people = {
    /** `done` is called even when analytics is off. */
    set: (name: string, value: unknown, done: () => void = () => {}) => {
      if (this.isOn) this.#use((library) => library.people.set(name, value, done))
      else done()
    },
  }

  /** For views from outside packages. */
  readonly cookie = { clear: () => this.#use((library) => library.reset()) }

  setSuperProperties(properties?: EventProperties) {
    if (!properties) return
    this.#superProperties = { ...properties }
    this.registerBasicSuperProperties()
  }
  /** Stores the properties. The library gets them with the next `registerBasicSuperProperties`. */
  addSuperProperties(properties: EventProperties) {
    Object.assign(this.#superProperties, properties)
    storeSuperProperties(properties)
  }
  registerBasicSuperProperties() { this.register(this.#superProperties) }

  /** After sign-out, events belong to a new identity. */
  reset() {
    const wasKnown = !!storedSuperProperties().distinct_id
    this.addSuperProperties({ guest_user: false, distinct_id: undefined, demo_user: undefined, client: undefined })
    if (wasKnown) this.#use((library) => library.reset())
  }
}

declare module '../orvia' {
  interface Services { $mixPanel: MixPanel }
}
Orvia.service('$mixPanel', () => new MixPanel())
forgetWithMember({ survivesSwitch: true, forget: () => Orvia.services.$mixPanel.reset() })
