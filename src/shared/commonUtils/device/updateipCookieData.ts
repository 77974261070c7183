import { Orvia } from '@/core/orvia'

/** Changes one field of a record in the session store. */
export function updateipCookieData(key: string, field: string, value: unknown) {
  const { appStorage } = Orvia.services
  appStorage.set(key, { ...appStorage.get<object>(key), [field]: value })
}
