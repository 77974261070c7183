/*
 * Starts a call from a provider's card: it dials when one number is clear and opens a dialog when
 * there is a choice. One `properties` object goes both to the dialog and to tracking. The booking
 * button is tracked here too, with the same distance text.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { SEARCH_SECTION } from '../book_appointment/searchSection'
import { removeButtonFocus } from '../commonUtils/device/removeButtonFocus'
import type { CardLocation, ProviderCardDetails } from './providerCardDetails'

/** Contents of the dialog that `callToBook` opens. */
export interface CallToBook {
  practiceLocations: CardLocation[]
  providerName: string
  providerImage?: string | null
  locationText?: string
  mixpanelData: { properties: Record<string, unknown> }
}

/**
 * A distance of 3 with "Boston" gives "Estimated 3 miles away from Boston."; a missing or zero
 * distance gives an empty text.
 */
export const distanceAway = ({ distance, locationText }: ProviderCardDetails) =>
  distance ? `Estimated ${distance} miles away${locationText ? ` from ${locationText}.` : ''}` : ''

const hasPhone = ({ phone, practice_phone }: CardLocation) => !!(phone || practice_phone)
const hasSchedulingNumber = ({ scheduling_phone_numbers }: CardLocation) => !!scheduling_phone_numbers?.length

const anyCanCall = (practices: CardLocation[]) => practices.some((place) => hasPhone(place) || hasSchedulingNumber(place))
/**
 * An empty list of scheduling numbers doesn't count as a number.
 */
export const canCall = ({ practiceLocations = [], providerPhone }: Pick<ProviderCardDetails, 'practiceLocations' | 'providerPhone'>) =>
  !!providerPhone || anyCanCall(practiceLocations)

/** Dials the only number. If there are several, a dialog offers them. */
export function callToBook(details: ProviderCardDetails, placeInList: Record<string, unknown> = {}) {
  const { mixPanelService, modalService } = Orvia.services
  const { practiceLocations = [], locationText, name, profileImage, providerPhone, bookable } = details
  const properties: Record<string, unknown> = {
    provider_npi: details.npi, provider_speciality: details.speciality,
    next_available_appointment: details.nextAvailableAppointment, distance_away: distanceAway(details),
    ...bookable && { bookable }, ...placeInList,
  }

  const [only, ...others] = practiceLocations
  // Several practices open the dialog if one of them has a number; a single practice needs two
  // scheduling numbers. So one practice with "1" and "2" opens it, and one with "1" alone is
  // dialed. Several practices without numbers fall through to the provider's phone.
  if (others.length ? anyCanCall(practiceLocations) : (only?.scheduling_phone_numbers?.length ?? 0) > 1) {
    modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.callToBookModal, controller: 'callToBookModalCtrl',
      resolve: {
        practiceLocations, providerName: name, providerImage: profileImage, locationText, mixpanelData: { properties },
      },
    })
  } else {
    // Scheduling numbers come first, the provider's own phone last; `||` also passes over empty
    // texts.
    const number = only?.scheduling_phone_numbers?.[0] || only?.practice_phone || only?.phone || providerPhone
    // Must be set before the event below is sent, which reports the dialed number.
    properties.phoneNumber = number
    removeButtonFocus()
    location.href = `tel:${number}`
  }

  const { mixpanelPageName: page, mixpanelSectionName: section = '' } = Orvia.rootScope
  // Primary care clicked outside Find Care and the search sections gets its own event name; other
  // clicks are sent with the search section.
  if (details.isPrimaryCare && page !== 'Find Care' && !['Search Results', SEARCH_SECTION].includes(section)) {
    mixPanelService.trackEvent('Clicked on Call to book', properties)
  } else mixPanelService.trackEvent('Clicked Call to Book', properties, false, undefined, SEARCH_SECTION)
}

/** Tracks a click on the card's booking button: for facilities under the current page's name, otherwise under the search's. */
export function trackBooking(name: string, details: ProviderCardDetails, more: Record<string, unknown>) {
  // `more` comes last, so it can replace the shared properties.
  Orvia.services.mixPanelService.trackEvent(name, {
    next_available_appointment: details.nextAvailableAppointment ?? '', distance_away: distanceAway(details),
    ...details.bookable && { bookable: details.bookable }, ...more,
  }, false, ...details.isFacility ? [] as const : ['Find Care', SEARCH_SECTION] as const)
}
