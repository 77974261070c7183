/*
 * Answers for the device itself, from closing the app to Bluetooth. What a person would see on a
 * phone becomes a dialog, while the bar colour and the Bluetooth state go through `controls`.
 * Calls that have nothing to show do nothing.
 */
import type { NativeShell } from '../../src/core/native/bridge'
import { change, controls } from './controls'
import { ask } from './screen'

const tell = (heading: string, text: string) => ask(heading, text, 'OK').then(() => {})
let isClosed = false

type System = 'app' | 'bluetooth' | 'calendar' | 'codeUpdates' | 'geolocation' | 'keyboard' | 'statusBar'

export const system: Pick<NativeShell, System> = {
  app: {
    exit() {
      // Keeps a second call from stacking another dialog. The flag needs no reset, because loading
      // the page anew starts this module afresh.
      if (isClosed) return
      isClosed = true
      void ask('Home', 'Orvia is closed.', 'Open Orvia').then(() => location.replace('/'))
    },
    openSettings: () => tell('Settings', 'Here members find the permissions of Orvia.'),
  },
  codeUpdates: { sync: async () => {}, currentPackage: async () => null },
  statusBar: { backgroundColor: (barColor) => change({ barColor }), styleLightContent() {}, hide() {}, show() {} },
  keyboard: {
    // The keyboard counts as visible while a text field has the focus, so `hide` takes the focus
    // away.
    get isVisible() { return !!document.activeElement?.matches('input, textarea') },
    hide: () => (document.activeElement as HTMLElement | null)?.blur(),
    disableScroll() {},
    hideFormAccessoryBar() {},
  },
  calendar: {
    async createEventInteractively({ title, start, end }) {
      await ask('New Event', `${title}\n${start.toLocaleString()} to ${end.toLocaleTimeString()}`, 'Add', 'Cancel')
    },
  },
  geolocation: {
    getCurrentPosition(onSuccess) {
      // Where most sample members live.
      const coords = { latitude: 33.5112, longitude: -86.8021, accuracy: 20 }
      // The delay makes the callback run after the call has returned, not during it.
      setTimeout(() => onSuccess({ coords, timestamp: Date.now() } as GeolocationPosition), 300)
    },
  },
  bluetooth: { initialize: async () => {}, isEnabled: async () => controls.bluetooth },
}
