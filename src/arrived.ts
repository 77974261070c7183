import { shallowRef } from 'vue'

/** The code that sign-in doesn't need. Undefined until it has loaded. */
export const arrived = shallowRef<typeof import('./areas')>()

export async function fetchAreas() {
  arrived.value = await import('./areas')
  return arrived.value
}
