import { inBrowser } from '../storage/stored'

export type EventProperties = Record<string, unknown>

const stored = inBrowser<EventProperties>('analyticsSuperProps', 'device')

/** Properties that go with every event, as the last run left them. */
export const storedSuperProperties = () => stored.get() ?? {}
export const storeSuperProperties = (properties: EventProperties) => stored.set({ ...storedSuperProperties(), ...properties })
