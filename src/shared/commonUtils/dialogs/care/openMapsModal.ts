/*
 * Sends the member to directions in one of two ways. A browser opens a Google Maps address at
 * once; the mobile app asks which of the installed maps apps to use and starts navigation there.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { openAddress } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import { getCurrentLanguageCode } from '../../language/getCurrentLanguageCode'

const { MAPS_APPS } = OV_CONSTANTS
type MapsApp = typeof MAPS_APPS[keyof typeof MAPS_APPS]

export interface MapsChoice {
  heading: string
  body: string
  apps: { key: MapsApp, id: string, name: string }[]
  open(app: MapsApp): void
}

/**
 * The dialog lists the apps in this order. Each `key` also looks the app up in what the plugin
 * reports as installed.
 */
const APPS: MapsChoice['apps'] = [
  { key: MAPS_APPS.APPLE, id: 'apple-maps', name: 'Apple Maps' },
  { key: MAPS_APPS.GOOGLE, id: 'google-maps', name: 'Google Maps' },
  { key: MAPS_APPS.WAZE, id: 'waze-maps', name: 'Waze' },
]
const directions = new URL('/maps/dir/', OV_CONSTANTS.APIUrls.externalEndPoints.google_maps)
type Coordinate = number | string

/** Opens directions to a place. Resolves with the maps app, and never if the member chooses none. */
export async function openMapsModal(
  latitude: Coordinate, longitude: Coordinate, heading?: string, body?: string, originLatitude?: Coordinate,
  originLongitude?: Coordinate,
): Promise<MapsApp> {
  // A starting point needs both coordinates; with one of them missing it stays empty.
  const origin = originLatitude && originLongitude ? `${originLatitude},${originLongitude}` : ''
  const { deviceService, modalService } = Orvia.services
  if (!deviceService.isMobileApp) {
    // For 40.5 and -74 without an origin, this gives `api=1&origin=&destination=40.5%2C-74`.
    const query = new URLSearchParams({ api: '1', origin, destination: `${latitude},${longitude}` })
    openAddress(`${directions}?${query}`)
    return MAPS_APPS.GOOGLE
  }

  const { launchNavigator } = await deviceService.ready
  const navigate = (app?: MapsApp) =>
    launchNavigator.navigate([Number(latitude), Number(longitude)], { app, start: origin || undefined })
  // A failure here becomes undefined, which below means navigating without naming an app or asking
  // the member.
  const installed = await launchNavigator.availableApps().catch(() => undefined)
  return new Promise((resolve) => {
    if (!installed) return void navigate().catch(() => {})
    const words = OV_CONSTANTS[getCurrentLanguageCode()].DEFAULT_NAVIGATION_MODAL
    const modal = modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.navigationLaunchModal,
      resolve: {
        heading: heading || words.heading, body: body || words.body, apps: APPS.filter(({ key }) => installed[key]),
        // Navigation isn't awaited and its failure is swallowed, so the promise resolves with the
        // chosen app even if that app doesn't start.
        open(app) {
          navigate(app).catch(() => {})
          resolve(app)
          modal.close()
        },
      },
    })
  })
}
