const KEY = 'analyticsSuperProps'

export type EventProperties = Record<string, unknown>

/** Properties that go with every event, as the last run left them. */
export function storedSuperProperties(): EventProperties {
  try { return JSON.parse(localStorage.getItem(KEY) ?? '{}') as EventProperties } catch { return {} }
}

export const storeSuperProperties = (properties: EventProperties) => {
  localStorage.setItem(KEY, JSON.stringify({ ...storedSuperProperties(), ...properties }))
}
