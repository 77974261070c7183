import { Orvia } from '../orvia'
import type { NativeShell } from './bridge'

/** Access to the phone. Wait for `ready`, which never resolves in a browser. */
export class DeviceService {
  readonly isMobileApp = !!window.OrviaShell
  readonly platformId = window.OrviaShell?.platformId ?? ''
  #ready?: Promise<NativeShell>

  get ready() { return this.#ready ??= this.#start() }

  async #start() {
    const shell = window.OrviaShell
    if (!shell) return new Promise<never>(() => {})
    const { startPhone } = await import('./phone/startPhone')
    await startPhone(shell)
    return shell
  }

  hideKeyboard() {
    const keyboard = window.OrviaShell?.keyboard
    if (keyboard?.isVisible) keyboard.hide()
  }
}

declare module '../orvia' {
  interface Services { deviceService: DeviceService }
}
Orvia.service('deviceService', () => new DeviceService())
