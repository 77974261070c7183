import { Orvia } from '@/core/orvia'

/** Maps of the client's buildings, which know where the phone is. Browsers have none. */
export async function buildingMaps() {
  const { deviceService } = Orvia.services
  return deviceService.isMobileApp ? (await deviceService.ready).wayfinding : undefined
}
