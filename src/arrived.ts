import { shallowRef } from 'vue'

/** What lies behind sign-in, once it is there. */
export const arrived = shallowRef<typeof import('./areas')>()

export async function fetchAreas() {
  arrived.value = await import('./areas')
  return arrived.value
}
