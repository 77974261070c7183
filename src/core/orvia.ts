import { getCurrentScope, onScopeDispose, reactive } from 'vue'

/** All services, by name. Each service file adds its own line. */
export interface Services {}
/** App-wide values that templates read. The owner of a value declares it. */
export interface RootScope {}
/** Arguments of the listeners, by event. */
export interface AppEvents {}
export interface Filters {}

type Listener = (...payload: never[]) => void

const factories = new Map<string, (services: Services) => unknown>()
const made = new Map<string, unknown>()
const listeners = new Map<string, Set<Listener>>()

const services = new Proxy({} as Services, {
  get(_, name) {
    if (typeof name !== 'string') return undefined
    if (!made.has(name)) {
      const make = factories.get(name)
      if (!make) throw new Error(`Nothing is registered under the name "${name}".`)
      made.set(name, make(services))
    }
    return made.get(name)
  },
  has: (_, name) => factories.has(name as string),
})

/** The root module, which has every service, filter, event and app-wide value by name. */
class RootModule {
  readonly services = services
  readonly rootScope = reactive({}) as RootScope
  readonly filters = {} as Filters

  /** The service is created on first use. */
  service<Name extends keyof Services>(name: Name, make: (services: Services) => Services[Name]) {
    factories.set(name, make)
    made.delete(name)
  }

  filter<Name extends keyof Filters>(name: Name, filter: Filters[Name]) {
    Orvia.filters[name] = filter
  }

  broadcast<Name extends keyof AppEvents>(name: Name, ...payload: AppEvents[Name] extends unknown[] ? AppEvents[Name] : never) {
    for (const listener of [...(listeners.get(name) ?? [])]) listener(...(payload as never[]))
  }

  /** Listens until the returned function is called, or until the screen that is being set up goes away. */
  listen<Name extends keyof AppEvents>(
    name: Name, listener: (...payload: AppEvents[Name] extends unknown[] ? AppEvents[Name] : never) => void,
  ) {
    const own = listeners.get(name) ?? new Set()
    listeners.set(name, own.add(listener as Listener))
    const stop = () => { own.delete(listener as Listener) }
    if (getCurrentScope()) onScopeDispose(stop)
    return stop
  }
}
export const Orvia = new RootModule()

declare global {
  interface Window { Orvia: RootModule }
}
if (typeof window !== 'undefined') window.Orvia = Orvia
