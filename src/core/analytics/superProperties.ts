import { inBrowser } from '../storage/stored'

export type EventProperties = Record<string, unknown>

const stored = inBrowser<EventProperties>('analyticsSuperProps', 'device')

/** Properties sent with every event, kept over reloads. */
export const storedSuperProperties = () => stored.get() ?? {}
export const storeSuperProperties = (properties: EventProperties) => stored.set({ ...storedSuperProperties(), ...properties })
