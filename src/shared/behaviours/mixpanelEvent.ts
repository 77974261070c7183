import type { ObjectDirective } from 'vue'
import { Orvia } from '@/core/orvia'

interface TrackedClick { name?: string, properties?: Record<string, unknown>, appendInitials?: boolean }

const tracked = new WeakMap<HTMLElement, TrackedClick>()

/** Reports every click on the element under the event's name. */
export const mixpanelEvent: ObjectDirective<HTMLElement, TrackedClick> = {
  created(element, { value }) {
    tracked.set(element, value)
    element.addEventListener('click', ({ target }) => {
      // Clicking a label also clicks its field, and only that click counts.
      const field = (target as Element).closest('label')?.control
      if (field && field !== target && element.contains(field)) return
      const { name, properties = {}, appendInitials } = tracked.get(element)!
      if (name) Orvia.services.mixPanelService.trackEvent(name, properties, appendInitials)
    })
  },
  updated: (element, { value }) => { tracked.set(element, value) },
}
