import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { Address } from '@/shared/commonUtils/text/getFullAddress'
import { devicePosition, positionOf, roughly, typedPlace } from '@/shared/filters/location/searchPosition'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type { Choice } from '@/shared/records/choice'
import type { Position } from '@/shared/records/providerRecords'
import type { SearchForm } from './searchForm'

const {
  GEOLOCATION_DENIED_ERROR_CODE, LOCATION_CONSTANTS: { CITY_STATE_ID, HOME_ADDRESS_ID, MY_LOCATION_ID, ZIPCODE_ID },
  NAVIGATION_PERMISSION_DENIED, NAVIGATION_PERMISSION_GRANTED,
} = OV_CONSTANTS

export const hasAddress = ({ address_line_1, city, state, zipcode }: MemberProfile) => !!(address_line_1 && city && state && zipcode)

/** The home address for geocoding: "1200 20th Street South Birmingham, AL 35205". */
const homeText = ({ address_line_1, address_line_2, city, state, zipcode }: Address) =>
  `${toTitleCase([address_line_1, address_line_2, city].filter(Boolean).join(' '))}, ${state!.toUpperCase()} ${zipcode}`

/** From where a search counts its distances. */
export function searchPlace(services: Services, { isGuest }: { isGuest: boolean }) {
  const { accountsService, commonUtils, dynamicSettingsService, googleMapsService, locationFactory, profileService } = services
  const { current_location, home_address, zip_code, city_state } =
    OV_CONSTANTS[commonUtils.getCurrentLanguageCode()].LOCATION_CHOICES
  /** The client's default place, once a search uses it. */
  let clientsPlace: string | undefined
  const place = reactive({
    choices: [current_location, ...isGuest ? [] : [home_address], zip_code, city_state] as Choice[],
    isGranted: false,
    locate, pointOf,
    /** Whether the member chose the place, or it is the device's position. */
    isChosen({ latitude, ...form }: SearchForm): boolean {
      const id = form.locationSelect?.id
      return id === MY_LOCATION_ID ? !!latitude : id !== HOME_ADDRESS_ID && typedPlace(form) !== (clientsPlace ?? '')
    },
    /** Reads the location permission without asking for it. */
    probe: async () => {
      place.isGranted = await locationFactory.checkForLocationPermission() === NAVIGATION_PERMISSION_GRANTED
      if (Orvia.rootScope.locationPermission === NAVIGATION_PERMISSION_DENIED) offer(current_location, false)
    },
  })
  locationFactory.whenAllowed(() => offer(current_location, true))

  const offer = (choice: Choice, isOffered: boolean) => {
    const others = place.choices.filter(({ id }) => id !== choice.id)
    place.choices = isOffered ? [choice, ...others] : others
  }

  async function useDevice(form: SearchForm): Promise<boolean> {
    try {
      Object.assign(form, { locationSelect: current_location, ...await devicePosition(services, true) })
      place.isGranted = true
      offer(current_location, true)
      return true
    } catch (error) {
      place.isGranted = false
      if ((error as { code: number }).code === GEOLOCATION_DENIED_ERROR_CODE) offer(current_location, false)
      return false
    }
  }

  async function useHome(form: SearchForm): Promise<boolean> {
    const profile = isGuest ? {} : await profileService.getProfile()
    const isKnown = hasAddress(profile)
    if (!isKnown) offer(home_address, false)
    if (!isKnown && await useClientsPlace(form)) return true
    // If no place is known, the form shows the home address.
    form.locationSelect = home_address
    return isKnown
  }

  /** For members without an address: uses the client's default place. False if there is none, or its position is unknown. */
  async function useClientsPlace(form: SearchForm): Promise<boolean> {
    const { provider_search } = await dynamicSettingsService.clientFeatures()
    const { arguments: named, distance, enable_state_city, enable_zipcode } = provider_search?.default_search_location ?? {}
    const { city, state, zipcode } = named ?? {}
    if (enable_zipcode) Object.assign(form, { locationSelect: zip_code, zipcode })
    else if (enable_state_city) {
      const states = await accountsService.getStateOptions().catch(() => [])
      const displayText = states.find(({ value }) => value === state)?.displayText ?? state
      Object.assign(form, { locationSelect: city_state, city, state: { value: state, displayText } })
    } else return false
    clientsPlace = typedPlace(form)
    // Searches without a distance, as for the member's own providers, stay without one.
    if (distance && form.distance) form.distance = { id: distance, display_text: translate('[[distance]] Miles', { distance }) }
    return form.locationSelect?.id !== CITY_STATE_ID || useCity(form)
  }

  async function useCity(form: SearchForm): Promise<boolean> {
    const found = await positionOf(services, form).catch(() => undefined)
    Object.assign(form, found ? roughly(found) : { latitude: undefined, longitude: undefined })
    return !!found
  }

  /** Puts the place to search from into the form. False if none was chosen and none is known. */
  async function locate(form: SearchForm): Promise<boolean> {
    const id = form.locationSelect?.id
    if (id === MY_LOCATION_ID) return await useDevice(form) || useHome(form)
    if (id === HOME_ADDRESS_ID) return useHome(form)
    // After a reset, "Zip code" or "City" may be selected without any text.
    if (id && !typedPlace(form)) return useHome(form)
    if (id === CITY_STATE_ID) await useCity(form)
    return true
  }

  async function pointOf(form: SearchForm): Promise<Position | undefined> {
    const { latitude, locationSelect, longitude } = form
    if (locationSelect?.id === MY_LOCATION_ID) return { latitude, longitude }
    if (locationSelect?.id === ZIPCODE_ID || locationSelect?.id === CITY_STATE_ID) return positionOf(services, form)
    const profile = isGuest ? {} : await profileService.getProfile()
    if (!hasAddress(profile)) return undefined
    // The map may lack a new street, so fall back to the zip code.
    return await googleMapsService.geocode(homeText(profile)) ?? googleMapsService.geocode(`${profile.zipcode},US`)
  }

  return place
}
