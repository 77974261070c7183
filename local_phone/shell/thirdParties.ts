/*
 * Plays the other apps and services that the app hands over to. Calls that would open a foreign
 * screen show a dialog, and where an answer is expected, the pressed button is translated into it.
 * Place, platform and installed apps are read from `controls` at each call, so a change there
 * counts at once.
 */
import type { NativeShell, WayfindingAnswer, WayfindingError, WayfindingOptions } from '../../src/core/native/bridge'
import { controls } from './controls'
import { ask } from './screen'

const tell = (heading: string, text: string) => ask(heading, text, 'OK').then(() => {})

/** A screen of the wayfinding maps. The member's choice there goes to `onAnswer`. */
async function showMaps(
  heading: string, { placeId, title }: WayfindingOptions, onAnswer: (answer: WayfindingAnswer) => void,
) {
  // "Cancel" stands last because Escape gives the last choice, so both end in the same error.
  const choice = await ask(heading, title ?? placeId, 'Show this place', 'Search', 'Save parking spot', 'Back', 'Cancel')
  if (choice === 'Cancel') throw { error: 'Cancelled' } satisfies WayfindingError
  // The keys have to match the button labels above, since the choice is used to look up its
  // answer.
  const answers: Record<string, WayfindingAnswer> = {
    'Show this place': { action: 'showPoi', placeId },
    'Search': { action: 'search' },
    'Save parking spot': { action: 'saveParking', placeId, x: 12.5, y: 7.25, type: 'saveParkingSpot' },
    'Back': { action: 'back', type: heading === 'Parking' ? 'saveParkingSpot' : undefined },
  }
  onAnswer(answers[choice]!)
}

type ThirdParties = 'appLauncher' | 'appRating' | 'crashReports' | 'launchNavigator' | 'patientPortal' | 'wayfinding'

export const thirdParties: Pick<NativeShell, ThirdParties> = {
  appLauncher: {
    canLaunch: async () => controls.hasOtherApps,
    launch: ({ uri, packageName }) => tell('Another app', uri ?? packageName ?? ''),
  },
  launchNavigator: {
    availableApps: async () => ({ apple: controls.platform === 'ios', google: true, waze: true }),
    // Two defaults are needed: the options may be missing altogether, or lack `app`.
    navigate: (destination, { app = 'a maps app' } = {}) =>
      tell('Directions', `${app} shows the way to ${destination.join(', ')}.`),
  },
  crashReports: { isCollectionEnabled: async () => true, setUserId() {}, setCustomKey() {} },
  appRating: {
    initialize() {},
    async requestPrompt({ callbacks, customLocale: texts }) {
      const buttons = [texts.cancelButtonLabel, texts.laterButtonLabel, texts.rateButtonLabel]
      // The button's number counts from 1 in the order above: cancel is 1, later 2 and rate 3.
      callbacks.onButtonClicked(buttons.indexOf(await ask(texts.title, texts.message, ...buttons)) + 1)
    },
    async promptForRating(_appId, title, message, rateLabel, cancelLabel, laterLabel) {
      const choice = await ask(title, message, rateLabel, cancelLabel, laterLabel)
      // Labels are compared as texts. Escape gives the last one, `laterLabel`, and so counts as
      // "later".
      const status = choice === rateLabel ? 'rated' : choice === cancelLabel ? 'no' : 'later'
      return JSON.stringify({ status, type: 'fallback' })
    },
  },
  patientPortal: { showMyChart: ({ myChartTile }) => tell('Patient portal', `The portal shows "${myChartTile}".`) },
  wayfinding: {
    // One value of `place` settles two facts: "parking" is on site and in the parking area, "away"
    // is neither.
    getLocation: async () =>
      ({ isOnSite: controls.place !== 'away', placeId: 'lakeview', isInParkingArea: controls.place === 'parking' }),
    // Made up from the id, so that places differ.
    async getDistance({ placeId }) {
      // "lakeview" has 8 letters: 8 * 137.5 is 1100, and the remainder by 900 is 200. Ids of equal
      // length get equal distances.
      const distance = controls.place === 'away' ? -1 : placeId.length * 137.5 % 900
      return { distance, weightedDistance: distance }
    },
    // Beyond the limits of 90 and 180 degrees, so it can't be mistaken for a real position.
    getGeoLocation: async () => ({ lat: -200, lon: -200 }),
    showMap: (options, onAnswer) => showMaps('Map', options, onAnswer),
    startNavigation: (options, onAnswer) => showMaps('Navigation', options, onAnswer),
    saveParkingSpot: (options, onAnswer) => showMaps('Parking', options, onAnswer),
  },
}
