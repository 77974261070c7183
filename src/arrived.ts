import { shallowRef } from 'vue'

/** The code behind sign-in, once it has loaded. */
export const arrived = shallowRef<typeof import('./areas')>()

export async function fetchAreas() {
  arrived.value = await import('./areas')
  return arrived.value
}
