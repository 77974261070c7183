import mixpanel from 'mixpanel-browser/src/loaders/loader-module-core'
import { configConstant } from '../../environment'
import { maskWithin } from '../../reporting/maskAddress'
import type { EventProperties } from '../superProperties'

export function start(superProperties: EventProperties) {
  mixpanel.init(configConstant.MIXPANEL_KEY, {
    track_pageview: false,
    // It would be kept, and sent with the member's record, as it stands.
    save_referrer: false,
    hooks: {
      before_send_events(event) {
        maskWithin(event.properties)
        return event
      },
    },
  })
  mixpanel.register(superProperties)
  return mixpanel
}
