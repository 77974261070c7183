import mixpanel from 'mixpanel-browser/src/loaders/loader-module-core'
import type { Config } from 'mixpanel-browser'
import { configConstant } from '../../environment'
import { maskWithin } from '../../reporting/maskAddress'
import type { EventProperties } from '../superProperties'

const CONFIG: Partial<Config> = {
  track_pageview: false,
  // The referrer would be stored and sent with the member's profile, unmasked.
  save_referrer: false,
  hooks: {
    before_send_events(event) {
      maskWithin(event.properties)
      return event
    },
  },
}

export function start(superProperties: EventProperties) {
  mixpanel.init(configConstant.MIXPANEL_KEY, CONFIG)
  mixpanel.register(superProperties)
  return mixpanel
}
/** A second analytics project, which shares no properties with the app's. */
export const startBeside = (name: string, key: string, debug: boolean) => mixpanel.init(key, { ...CONFIG, debug }, name)
