import { getCurrentScope, onScopeDispose } from 'vue'
import { OV_CONSTANTS } from '../constants'
import type { ModalInstance } from '../modal/modalService'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { translate } from '../texts/texts'

const {
  GEOLOCATION_DENIED_ERROR_CODE, GEOLOCATION_QUERY, GEOLOCATION_TIMEOUT, NAVIGATION_PERMISSION_DENIED,
  NAVIGATION_PERMISSION_GRANTED,
} = OV_CONSTANTS

/** Texts for when location services are off, by what the member was looking for (`dataName`). */
const SERVICES_OFF: Record<string, string> = {
  doctors: 'To find [[dataNameVar]] near you, please turn on Location Services for your device.',
  doctores: 'To find [[dataNameVar]] near you, please turn on Location Services for your device.',
  zipcode: 'Please turn on Location Services for your device so we can find providers near you.',
  'código postal': 'Please turn on Location Services for your device so we can find providers near you.',
  'current location': 'Please turn on Location Services for your device to get [[dataNameVar]].',
}

type Refused = Pick<GeolocationPositionError, 'code'>
const TIMED_OUT: GeolocationPositionError['TIMEOUT'] = 3

/** The member's location. Once the member has refused it, requests fail at once until the permission changes. */
export class LocationFactory {
  readonly #openQuestions = new Set<object>()
  readonly #waiting = new Set<() => void>()
  readonly #permission = this.#followPermission()

  constructor(private services: Services) {}

  async #followPermission() {
    // On phones members change the permission in the phone's settings, so forget it when the app resumes.
    if (window.OrviaShell) return void window.OrviaShell.on('resume', () => this.#note(null))
    try {
      const permission = await navigator.permissions.query({ name: GEOLOCATION_QUERY as PermissionName })
      const note = () => this.#note(permission.state === 'prompt' ? null : permission.state)
      permission.addEventListener('change', note)
      note()
    } catch { /* This browser doesn't report the permission. */ }
  }

  #note(permission: string | null) {
    const { rootScope } = Orvia
    const isNews = rootScope.locationPermission !== permission
    rootScope.locationPermission = permission
    // If a request is still open, its screen gets the location from that, so don't run `#waiting`.
    if (!isNews || permission !== NAVIGATION_PERMISSION_GRANTED || this.#openQuestions.size) return
    for (const ask of [...this.#waiting]) ask()
  }

  /** Calls `ask` when the member allows the location later, as long as the screen is open. */
  whenAllowed(ask: () => void) {
    this.#waiting.add(ask)
    onScopeDispose(() => this.#waiting.delete(ask))
  }

  /** `isPatient`: no time limit, as nothing waits for the location. */
  getLocation(
    onSuccess: PositionCallback, onError?: (error: Refused) => void, onUnsupported?: () => void,
    { isPatient, ...options }: PositionOptions & { isPatient?: boolean } = {},
  ) {
    if (Orvia.rootScope.locationPermission === NAVIGATION_PERMISSION_DENIED) {
      return onError?.({ code: GEOLOCATION_DENIED_ERROR_CODE })
    }
    const geolocation = window.OrviaShell?.geolocation ?? navigator.geolocation as Geolocation | undefined
    if (!geolocation) return onUnsupported?.()

    const question = {}
    // A request without a time limit may stay open for ever, so it mustn't hold back `whenAllowed`.
    const questions = isPatient ? new Set<object>() : this.#openQuestions
    const settings = { timeout: GEOLOCATION_TIMEOUT, enableHighAccuracy: true, ...options }
    const isOpen = () => {
      clearTimeout(timer)
      return questions.delete(question)
    }
    const fail = (error: Refused) => { if (isOpen()) onError?.(error) }
    // The browser's own timeout doesn't run while it asks the member for permission, so set one here.
    const timer = isPatient ? undefined : setTimeout(fail, settings.timeout, { code: TIMED_OUT })
    questions.add(question)
    if (getCurrentScope()) onScopeDispose(isOpen)

    geolocation.getCurrentPosition((position) => {
      this.#note(NAVIGATION_PERMISSION_GRANTED)
      if (isOpen()) onSuccess(position)
    }, (error) => {
      if (error.code === GEOLOCATION_DENIED_ERROR_CODE) this.#note(NAVIGATION_PERMISSION_DENIED)
      fail(error)
    }, settings)
  }

  /** An unknown permission counts as denied. */
  async checkForLocationPermission() {
    await this.#permission
    return Orvia.rootScope.locationPermission ?? NAVIGATION_PERMISSION_DENIED
  }

  openLocationServicesTurnedOffModal(onClose: () => void, dataName: string) {
    const text = SERVICES_OFF[dataName]
    const modal: ModalInstance = this.services.modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.genericInfoModal, backdrop: 'static',
      resolve: {
        hideClose: true,
        icon: 'icon-location-locationmarker',
        heading: text && translate(text, { dataNameVar: translate(dataName) }),
        buttons: [{ id: 'close-modal', text: translate('OK'), onClick: () => modal.close() }],
      },
    })
    // Run `onClose` after Escape and the phone's Back, too, as the caller waits for it.
    modal.result.then(onClose, onClose)
  }
}

declare module '../orvia' {
  interface Services { locationFactory: LocationFactory }
  interface RootScope { locationPermission?: string | null }
}
Orvia.service('locationFactory', (services) => new LocationFactory(services))
