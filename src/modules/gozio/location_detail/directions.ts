/*
 * Finds the way to a place: through the indoor map if the member is on its campus and it has
 * indoor navigation, otherwise through a maps app. The outside way prefers coordinates from the
 * indoor maps over the stored ones, then leaves a reminder whose address brings the member back to
 * the place's page with the arrival dialog.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { latest } from '@/core/latest'
import { reminderRoute } from '@/core/native/pushNotificationService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { buildingMaps, inTime, isSameSite, tellFailure } from '../buildingMaps'
import type { PlaceDetail } from '../placeDetail'

const {
  APP_ROUTES: { GOZIO: STATES }, APP_URLS, NAVIGATOR_MIXPANEL_TEXT, NAVIGATOR_SUB_MIXPANEL, PLACE_LOCATION_TYPE,
} = OV_CONSTANTS
export const PLACE_EVENT = `${NAVIGATOR_MIXPANEL_TEXT} - ${NAVIGATOR_SUB_MIXPANEL.LOCATION_DETAIL} - `
/**
 * Cannot be a real coordinate: latitudes end at 90 degrees and longitudes at 180, so comparing
 * with it rejects no true position.
 */
const UNKNOWN = -200
const NOTIFICATION = 1

/** The location to navigate to: the first one if none is marked as destination. */
export function destinationOf(place: PlaceDetail) {
  const locations = recordsOf(place.locations)
  return locations.find(({ location_type }) =>
    location_type === PLACE_LOCATION_TYPE.DESTINATION || location_type === PLACE_LOCATION_TYPE.BOTH) ?? locations[0]
}

export const isOnSiteOf = ({ parent_site }: PlaceDetail, site?: string | null) => isSameSite(site, parent_site?.place_id)

/** The page's `latest()`: after a second tap or on another page, older answers open nothing. */
type Newest = ReturnType<typeof latest>

/** Opens the indoor map for members on the campus, else a maps app of their choice. */
export async function getDirection(services: Services, place: PlaceDetail, placeId: string, newest: Newest) {
  services.mixPanelService.trackEvent(`${PLACE_EVENT}Clicked Get Directions`)
  try {
    const here = await newest(buildingMaps().then((maps) => inTime(maps?.getLocation())))
    if (here?.isOnSite && isOnSiteOf(place, here.placeId) && place.has_indoor_navigation) {
      return void openPage(STATES.INDOOR_MAP, { placeId })
    }
  } catch (error) {
    // Ends here: a failed look for the member does not fall through to the maps app.
    return tellFailure(error)
  }
  await directOutside(services, place, placeId, newest)
}

async function directOutside(
  { commonUtils, deviceService, mixPanelService }: Services, place: PlaceDetail, placeId: string, newest: Newest,
) {
  const destination = destinationOf(place)
  // The catch sits inside `newest`, so a failed lookup merely falls back to the stored location,
  // while the guard against older answers stays in force.
  const exact = await newest(buildingMaps().then((maps) => inTime(maps?.getGeoLocation({ placeId }))).catch(() => undefined))
  const [lat, lon] = [numberOf(exact?.lat), numberOf(exact?.lon)]
  // Either both numbers are usable or both come from the stored location. With lat 33.7 and lon
  // -200 the whole pair is given up, since mixing two sources would point somewhere else.
  const isKnown = !!lat && !!lon && lat !== UNKNOWN && lon !== UNKNOWN
  const [latitude, longitude] = isKnown ? [lat, lon] : [destination?.latitude, destination?.longitude]
  if (latitude === undefined || longitude === undefined) return

  const { body, heading } = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()].GOZIO_NAVIGATION_MODAL
  const maps_app = await commonUtils.openMapsModal(latitude, longitude, heading, body)
  mixPanelService.trackEvent(NAVIGATOR_MIXPANEL_TEXT, { type: 'Get Directions', place_id: placeId, maps_app })
  const redirectUrl = `${APP_URLS.GOZIO.LOCATION_DETAIL.replace('{placeId}', placeId)}?destinationReached=true`
  // Set before the check for the mobile app, so the route is kept in browsers too; only the
  // notification needs the phone.
  reminderRoute.set(redirectUrl)
  if (!deviceService.isMobileApp) return
  const { localNotifications } = await deviceService.ready
  await localNotifications?.schedule({
    id: NOTIFICATION, title: place.name, data: { redirectUrl }, foreground: true,
    text: translate('Once you\'ve arrived, use this notification to return to [[client]] app'),
  })
}
