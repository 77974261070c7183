/*
 * Assembles `window.OrviaShell` from the separate facilities and publishes the controls through
 * which a person or test operates the phone. `noted` wraps the facilities, so their calls are
 * recorded; `on` stays outside it.
 */
import { browsers } from './shell/browsers'
import { controls, emit, noted, on } from './shell/controls'
import { healthData } from './shell/healthData'
import { messages } from './shell/messages'
import { pictures } from './shell/pictures'
import { biometrics, storage } from './shell/storage'
import { system } from './shell/system'
import { thirdParties } from './shell/thirdParties'

const isAndroid = controls.platform === 'android'

/** Plays the phone's shell in a browser. It runs in the app's page, before the app. */
window.OrviaShell = {
  platformId: controls.platform,
  device: isAndroid
    ? { platform: 'Android', model: 'Pixel 9', version: '16', uuid: 'local-android' }
    : { platform: 'iOS', model: 'iPhone17,1', version: '26.1', uuid: 'local-iphone' },
  ready: new Promise((resolve) => { setTimeout(resolve, 100) }),
  on,
  ...noted({
    ...system, ...storage, ...messages, ...pictures, ...browsers, ...thirdParties,
    ...biometrics(isAndroid), ...isAndroid ? {} : { healthData },
  }),
}
window.localPhone = controls

// A page restored from the back/forward cache doesn't run its scripts again, so the app learns of
// its return here.
window.addEventListener('pageshow', ({ persisted }) => { if (persisted) emit('resume', {}) })
