import type { App } from 'vue'
import { fadeIn } from './fadeIn'
import { focus } from './focus'
import { inSight } from './inSight'
import { mixpanelEvent } from './mixpanelEvent'
import { noStickyHover } from './noStickyHover'
import { refuseSecondTap } from './refuseSecondTap'
import { refuseWhileBusy } from './refuseWhileBusy'
import { safeLink } from './safeLink'
import { scrollPastNumbers } from './scrollPastNumbers'
import '../styles/behaviours.css'

/** The build adds all but `v-focus` and `v-in-sight` to the templates: see build/element_behaviours.ts. */
export const behaviours = {
  install(app: App) {
    app.directive('safe-link', safeLink)
    app.directive('no-sticky-hover', noStickyHover)
    app.directive('fade-in', fadeIn)
    app.directive('mixpanel-event', mixpanelEvent)
    app.directive('focus', focus)
    app.directive('in-sight', inSight)
    refuseWhileBusy()
    refuseSecondTap()
    scrollPastNumbers()
  },
}

interface TrackingAttributes {
  'mixpanel-event'?: string
  'mixpanel-properties'?: Record<string, unknown>
  /** Puts the page and section before the event's name. */
  'append-initials'?: boolean | ''
}

declare module 'vue' {
  interface GlobalDirectives { vFocus: typeof focus, vInSight: typeof inSight }
  interface ComponentCustomProps {
    mixpanelEvent?: string
    mixpanelProperties?: Record<string, unknown>
    appendInitials?: boolean
    /** Set on the component's root element: screen readers announce its changes. */
    role?: 'status'
  }
}
declare module '@vue/runtime-dom' {
  interface ReservedProps extends TrackingAttributes {}
  interface ImgHTMLAttributes {
    /** With any text, the picture loads and shows at once. */
    'restrict-lazy'?: string
  }
}
