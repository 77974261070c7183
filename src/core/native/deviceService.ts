import { Orvia } from '../orvia'

export class DeviceService {
  readonly isMobileApp: boolean = false
  readonly platformId: string = ''
  readonly ready = new Promise<void>(() => {})
}

declare module '../orvia' {
  interface Services { deviceService: DeviceService }
  interface RootScope { isApplePlatform?: boolean }
}
Orvia.service('deviceService', () => new DeviceService())
