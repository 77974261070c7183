/*
 * Opens the reminder in the mobile app alone, once the device is ready, the Bluetooth plugin is
 * present and it reports that Bluetooth is off.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Navigation inside buildings needs Bluetooth: a reminder when it is off. */
export async function checkBluetoothAndRaiseModal(): Promise<void> {
  const { rootScope, services: { deviceService, modalService } } = Orvia
  if (!deviceService.isMobileApp) return
  const { bluetooth } = await deviceService.ready
  if (!bluetooth) return
  if (!rootScope.bluetoothInitialized) {
    // Set before the await, so that a second call in the meantime doesn't initialize the plugin
    // again.
    rootScope.bluetoothInitialized = true
    await bluetooth.initialize({ request: false, statusReceiver: false, restoreKey: 'orvia' })
  }
  if (await bluetooth.isEnabled()) return
  modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.bluetoothDisabledModal, size: 'SIZE_400' })
}

declare module '@/core/orvia' {
  interface RootScope { bluetoothInitialized?: boolean }
}
