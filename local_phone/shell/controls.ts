import type { ShellEvents } from '../../src/core/native/bridge'

const PLATFORM = 'local-phone/platform'

type Listeners = { [Name in keyof ShellEvents]?: Set<(...payload: ShellEvents[Name]) => void> }
const listeners: Listeners = {}

function heard<Name extends keyof ShellEvents>(name: Name) {
  return (listeners[name] ??= new Set() as NonNullable<Listeners[Name]>)
}
export function on<Name extends keyof ShellEvents>(name: Name, listener: (...payload: ShellEvents[Name]) => void) {
  heard(name).add(listener)
  return () => { heard(name).delete(listener) }
}
export function emit<Name extends keyof ShellEvents>(name: Name, ...payload: ShellEvents[Name]) {
  for (const listener of heard(name)) listener(...payload)
}

/** What a person does to the phone. The page around it, and tests, reach it as `localPhone`. */
export const controls = {
  platform: localStorage.getItem(PLATFORM) ?? 'ios',
  online: true,
  barColor: '',
  waitsForSensor: false,
  /** "away", on the "campus" of a hospital, or in its "parking" area. */
  place: 'away',
  hasOtherApps: false,
  bluetooth: true,
  /** What the app asked the shell to do, oldest first. */
  asked: [] as string[],
  onChange: undefined as (() => void) | undefined,
  emit,

  choosePlatform(platform: string) {
    localStorage.setItem(PLATFORM, platform)
    location.reload()
  },
  setOnline(online: boolean) {
    change({ online })
    window.dispatchEvent(new Event(online ? 'online' : 'offline'))
  },
  touchSensor: (_isRightFinger: boolean) => {},
  receive: (_title: string, _body: string, _route: string, _tapped: boolean) => {},
}

export function change(values: Partial<typeof controls>) {
  Object.assign(controls, values)
  controls.onChange?.()
}

const fetchOnline = window.fetch
window.fetch = async (...request) => {
  if (!controls.online) throw new TypeError('Failed to fetch')
  return fetchOnline(...request)
}
Object.defineProperty(navigator, 'onLine', { get: () => controls.online })

function note(call: string, given: unknown[]) {
  change({ asked: [...controls.asked, `${call}(${given.map((one) => JSON.stringify(one)).join(', ').slice(0, 200)})`] })
}

/** Wraps facilities of the shell so that each call is first noted in `asked`. */
export function noted<Facilities extends object>(facilities: Facilities): Facilities {
  const withNotes = (name: string, facility: object) => new Proxy(facility, {
    get(target, key) {
      const member: unknown = Reflect.get(target, key)
      if (typeof member !== 'function') return member
      return (...given: unknown[]) => {
        note(`${name}.${String(key)}`, given)
        return Reflect.apply(member, target, given) as unknown
      }
    },
  })
  return Object.fromEntries(
    Object.entries(facilities).map(([name, facility]) => [name, withNotes(name, facility as object)])) as Facilities
}

declare global {
  interface Window { localPhone?: typeof controls }
}
