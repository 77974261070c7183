import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { visitTracker } from '@/shared/forms/visitTracker'

export const trackVisit = visitTracker({
  first_name: ['First Name'], middle_name: ['Middle Initial'], last_name: ['Last Name'],
  phone_number: ['Primary Contact number'], email: ['Email Address'], address_1: ['Home Address'], address_2: ['Suite/Apt/etc'],
  city: ['City', 'Step 3 - Entered'], zip: ['Zip Code'],
})

/** Analytics events that are named differently than in other bookings. */
const EVENTS: Record<string, string> = {
  'Clicked Sex assigned at birth': 'Clicked Sex assigned at Birth',
  'Selected Sex assigned at birth': 'Selected Sex assigned at Birth', 'Selected State': 'States - Clicked State',
}
/** Events about the person, reported in Velmont's edition only, as in other bookings. */
const OF_PERSON = /(Birth|Ethnicity|Race)$/
export function trackChoice(event: string): void {
  // `trackVisit` reports what was entered.
  if (event.startsWith('Entered')) return
  const name = EVENTS[event] ?? event
  if (isVelmont() || !OF_PERSON.test(name)) Orvia.services.mixPanelService.trackEvent(name)
}
